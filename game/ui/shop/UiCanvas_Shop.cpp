/*
 * Draws the gift tile of the shop, checks once a second whether its button can be used, and pays
 * the gift out. The saved user values hold the state: the index of the waiting item, negative if
 * there is none, and the time when it is due. init builds the tile, onFrame refreshes its button,
 * and a click either claims at once or starts a video, in which case the claim comes through
 * AdWatched. A successful claim clears the index, asks DataHandler about the next item and draws
 * the tile again. The time of special offers is also kept here, apart from the gift.
 */
#include "game/ui/shop/UiCanvas_Shop.hpp"

#include "engine/animation/ClipPlayer.hpp"
#include "engine/base/Registration.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/config/FeatureOnOff.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/RaceUnlocker.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/services/ads/AdToWatch.hpp"
#include "game/ui/events/InputListener.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/shop/ShopTiles.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/Tools.hpp"
#include "game/util/scene/SceneTools.hpp"
#include "game/util/text/NumberText.hpp"
#include "game/util/time/Stamps.hpp"

COMPONENT(UiCanvas_Shop, GUIPanel);
OPERATION(UiCanvas_Shop, FreeItem_Clicked);
OPERATION(UiCanvas_Shop, AdWatched);

namespace {

UserData& shopValues() { return *DataHandler::instance->userData; }
bool showsAds() { return Settings::instance->features()->showAdsEnabled; }

// Returns null if no item was drawn. Also returns null, and logs an error, if the item does not fit a tile.
const GeneralConfigsAsset::ShopItem* waitingFreeItem() {
  const auto& items = ResLoad::instance->GeneralConfigs->shop.PossibleFreeItems;
  const std::int32_t index = shopValues().getInt(IntValues::Shop_FreeItemIndex);
  if (index < 0) return nullptr;
  // Both failures end in the error below. An index past the end becomes -1 first, so the next call
  // finds no item and logs nothing. An item with a wrong number of values or images keeps its
  // index.
  if (index >= std::ssize(items))
    shopValues().setInt(IntValues::Shop_FreeItemIndex, -1);  // the server has sent a shorter list
  else if (items[index].itemValues.size() == 1 && items[index].itemImages.size() == 1)
    return &items[index];
  Log::WriteError("Invalid item values for free shop item: " + std::to_string(index));
  return nullptr;
}

// Zero or less means that the gift is due. With the timer at 4600 and the clock at 1000, the
// result is 3600.
std::int64_t secondsToFreeItem() {
  return Stamps::secondsBetween(Tools::getSecondsSinceEpochNow(), shopValues().getInt(IntValues::Shop_FreeItemTimer));
}

// Limits the waiting time, which gets too long if the player sets the clock back.
void limitWaitFor(const GeneralConfigsAsset::ShopItem& item) {
  // An item of 4 hours may wait 14400 seconds at most. If 20000 seconds remain, the timer is set
  // to 4 hours from now. The product has 64 bits, so that a large number of hours cannot overflow.
  const std::int64_t longest = std::int64_t{item.availabilityInHours} * 3600;
  if (secondsToFreeItem() > longest)
    shopValues().setInt(
        IntValues::Shop_FreeItemTimer, Stamps::hoursAfter(Tools::getSecondsSinceEpochNow(), item.availabilityInHours));
}

}  // namespace

void UiCanvas_Shop::init(const PanelArgs&, const LinkedLoads&) {
  NavigationBar::Change(NavigationBarButtonType::Shops);
  Tools::DestroyChildren(ShopItemsLayout);
  showNote();
  if (DataHandler::instance->checkFreeItemAvailability()) showFreeItem();
}

void UiCanvas_Shop::show() {
  // The visit counts only if the waiting time is over when the screen is shown.
  if (secondsToFreeItem() <= 0) shopValues().modifyInt(IntValues::Hint_Shop_Seen_Count, 1);
}

// If another tab is opening, the home screen must not open.
void UiCanvas_Shop::closing() {
  if (GUIPanels::instance->loadingPanelsCount() == 0) GUIPanels::instance->ShowGuiPanelAsync(GUIPANEL::UiCanvas_Home);
}

void UiCanvas_Shop::onFrame() {
  // Unscaled time keeps the interval at one second even if the game time is slowed or stopped.
  adPollTimer -= MainBase::unscaledDeltaTime;
  if (adPollTimer >= 0) return;
  // Without a gift there is no tile, and CheckAdAvailability uses AdItem without testing it.
  if (AdItem) CheckAdAvailability();
  adPollTimer = 1;
  itemClicked = false;
}

// The second line of the text says that likes unlock races. It is left out once all of them are open.
void UiCanvas_Shop::showNote() {
  const std::string text = Loc::getString(Loc::ID::txt_gift_every_hour);
  const bool isRaceClosed = RaceUnlocker::UnlockedRaceCount() < RaceModule::Instance()->RacesCount();
  // If the text has no line break, find returns npos and substr keeps the whole text.
  note->setText(isRaceClosed ? text : text.substr(0, text.find('\n')));
}

// --- the tile of the free item

void UiCanvas_Shop::showFreeItem() {
  const GeneralConfigsAsset::ShopItem* const item = waitingFreeItem();
  if (!item) {
    Tools::DestroyChildren(ShopItemsLayout);
    // Must be emptied together with the layout, or onFrame would go on refreshing a destroyed
    // tile.
    AdItem = {};
    return;
  }
  limitWaitFor(*item);
  // After a claim the existing tile is filled with the next item, so that there is never a second
  // one beside it.
  if (!AdItem) AdItem = engine::instantiate(ShopTemplate, ShopItemsLayout)->getComponent<ShopItemTemplate>();
  AdItem->freeItem = true;
  showImageWhenLoaded(item->itemImages.front(), *AdItem->Image);
  AdItem->ItemNameText->setText(Loc::getString(item->itemName));
  const std::int32_t amount = item->itemValues.front().Amount;
  AdItem->AmountText->setText(amount > 1 ? "x" + NumberText::grouped(amount) : "");
  AdItem->BuyButton->SetArg2(Quennet::Input::ID::Button_Shop_FreeItemClicked);
  CheckAdAvailability();
}

void UiCanvas_Shop::CheckAdAvailability() {
  const std::int64_t seconds = secondsToFreeItem();
  const bool isDue = seconds <= 0;
  const bool costsVideo = !isDue && !DataHandler::instance->HasNoAds();
  AdItem->BuyButtonText->setText(Loc::getString(costsVideo ? Loc::ID::txt_open_now : Loc::ID::txt_claim));
  AdItem->BuyButtonItemImage->setActive(costsVideo);
  AdItem->ItemTimerLayout->setActive(!isDue);
  if (!isDue)
    AdItem->TimerLayoutText->setText(Tools::StringFormat(Loc::getString(Loc::ID::txt_opens_in),
        {Tools::ReturnTimeInHoursMinutesSecondsFormat(static_cast<std::int32_t>(seconds))}));
  // Before the gift is due, the button works if ads are switched off in the settings, or if the
  // gift costs a video and one is ready. If HasNoAds is true while ads are switched on, the button
  // stays grey until the time is over.
  setButtonEnabled(isDue || !showsAds() || (costsVideo && MainBase::instance->IsAdAvailable()));
}

void UiCanvas_Shop::setButtonEnabled(bool enabled) {
  constexpr engine::Color grey{0.5f, 0.5f, 0.5f};
  AdItem->BuyButton->setEnabled(enabled);
  AdItem->BuyButton->getComponent<engine::Image>()->setSprite(enabled ? GoldenButtonImage : GrayButtonImage);
  AdItem->BuyButtonText->setColor(enabled ? GoldenTextColor : grey);
  engine::ClipPlayer& attention = *AdItem->BuyButtonAnim;
  if (!enabled) {
    attention.stop();
    // Stopping can catch the clip in the middle of a movement, so the normal size is restored by
    // hand.
    attention.transform().setLocalScale(engine::Vector3::one);
  } else if (!attention.isPlaying()) {
    // This method runs every second. Playing only a stopped clip keeps it from starting over each
    // time.
    attention.play();
  }
}

// --- claiming the free item

void UiCanvas_Shop::FreeItem_Clicked(std::string) {
  // onFrame clears the flag when adPollTimer runs out. The timer is set to a full second below,
  // because the rest of the current interval could be much shorter.
  if (itemClicked) return;
  itemClicked = true;
  adPollTimer = 1;
  if (!waitingFreeItem()) return;
  // The same conditions as for the button, tested again because the button's state can be up to a
  // second old. Starting a video gives nothing yet.
  if (secondsToFreeItem() <= 0 || !showsAds())
    ClaimFreeItem();
  else if (MainBase::instance->IsAdAvailable())
    MainBase::instance->WatchAd(AdPlacement::free_shop_item, AdType::video, "", false);
}

void UiCanvas_Shop::ClaimFreeItem() {
  // Does not look at the waiting time, since it also serves AdWatched, where the gift is not due
  // yet. Callers must have checked that the player may claim.
  if (!waitingFreeItem()) return;
  DataHandler& data = *DataHandler::instance;
  // Likes and waiting time are in different files. The likes are stored first, so that a failure or a kill in between
  // leaves the gift in the shop. Then the time is stored at once, or the next start might give the likes again.
  if (!data.HandlePurchase(shopValues().getInt(IntValues::Shop_FreeItemIndex))) return;
  // From here on the old gift cannot be claimed again. showFreeItem reads the index anew, and
  // removes the tile if it is still negative.
  shopValues().setInt(IntValues::Shop_FreeItemIndex, -1);
  data.checkFreeItemAvailability();
  data.savePlayerData();

  showFreeItem();
  showNote();
  UIController::instance->UpdateLikesText();
  UIController::instance->PulseLike();
  AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Reward_Collected, false);
}

bool UiCanvas_Shop::checkSpecialOfferAvailability(std::int32_t offerIndex) {
  const auto& offers = ResLoad::instance->GeneralConfigs->shop.SpecialOffers;
  UserData& values = shopValues();
  // Offers below the stored count are over, so their index is refused before any time is started.
  if (offerIndex < 0 || offerIndex < values.getInt(IntValues::Shop_OffersMissedOrBought) ||
      offerIndex >= std::ssize(offers))
    return false;
  const std::int32_t now = Tools::getSecondsSinceEpochNow();
  // Zero means that no offer is running. The end time is one value for all offers, so only one
  // offer can run at a time.
  if (values.getInt(IntValues::Shop_SpecialOfferEndTime) == 0)
    values.setInt(IntValues::Shop_SpecialOfferEndTime, Stamps::hoursAfter(now, offers[offerIndex].availabilityInHours));
  // An offer of 24 hours, first asked for at time T, is available up to and including T + 86400. A
  // call one second later stores 0 and returns false. Another call with the same index would start
  // a new time, unless the stored count has passed that index by then.
  if (Stamps::secondsBetween(now, values.getInt(IntValues::Shop_SpecialOfferEndTime)) >= 0) return true;
  values.setInt(IntValues::Shop_SpecialOfferEndTime, 0);
  return false;
}
