// Popups, offers and badges: most of them no road leads to.

#include "engine/ui/DeviceInput.hpp"
#include "engine/ui/Image.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "game/ui/events/InputListener.hpp"
#include "game/ui/notifications/NotificationItem.hpp"
#include "game/ui/notifications/NotificationListener.hpp"
#include "game/ui/platform/NativePopup.hpp"
#include "game/ui/platform/OpenURLiOS.hpp"
#include "game/ui/shop/UICanvas_SpecialOffer.hpp"
#include "game/ui/shop/UiCanvas_OfferView.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/Tools.hpp"
#include "game/util/scene/SceneTools.hpp"
#include "tests/support/MenuWorld.hpp"

using Quennet::Input::ID;

namespace {

using Offer = GeneralConfigsAsset::ShopItem;
using OfferLayoutType = GeneralConfigsAsset::OfferLayoutType;
using ResourceNames::Images;

// The popup is only asked for here and opens later. Without the second of waiting, a tap that
// follows could come before its buttons are there.
void openPopup(GameWorld& world, PopupType type) {
  GUIPanels::instance->ShowGUIPopupAsync(type, "Header", "Upper text", "Lower text");
  world.seconds(1);
}

void openScreen(GameWorld& world, GUIPANEL screen, PanelArgs args = {}) {
  GUIPanels::instance->ShowGUIPanel(screen, std::move(args));
  world.seconds(1);
}

// Builds an offer of up to five values. It also writes the saved start time, so a MenuWorld has to
// exist before the call, and each call sets that time anew.
Offer offerOf(OfferLayoutType layout, std::size_t values) {
  Offer offer{.shopID = "test",
      .itemName = Loc::ID::Shop_Offer_1_name,
      .nonConsumableSaveValue = IntValueFlag::No_Ads_Bought,
      .itemValues = {{GLOBALTYPE::Reward_UnlockCharacter, engine::toInt(Character::Tessaline)},
          {GLOBALTYPE::Currency_Likes, 50},
          {GLOBALTYPE::Reward_NoAds, 1},
          {GLOBALTYPE::Reward_IncreaseMaxEnergy, 8},
          {GLOBALTYPE::Reward_FreeRevive, 1}},
      .offerDescription = Loc::ID::Shop_Offer_1_dsc,
      .itemImages = {Images::Character_Mabbet,
          Images::Icon_Parcel,
          Images::Chest_01_Closed,
          Images::Chest_02_Closed,
          Images::Chest_Mystery},
      .showValueStamp = true,
      .valueStampText = Loc::ID::txt_value_arg,
      .valueStampTextArg = "x3",
      .availabilityInHours = 2,
      .availability = 3,
      .availabilityHoursSaveValue = IntValues::NotUsed_37,
      .layoutType = layout};
  // Values and images are cut to the same length so that they still match by index. With 2, the
  // character and the likes are left; more than 5 would append empty ones.
  offer.itemValues.resize(values);
  offer.itemImages.resize(values);
  // Half an hour of the two hours is already gone, which leaves the 1h 30m that the offer view
  // shows.
  MainBase::UserDataInstance()->setInt(IntValues::NotUsed_37, Tools::getSecondsSinceEpochNow() - 1800);
  return offer;
}

void openOffer(GameWorld& world, const Offer& offer) {
  openScreen(world, GUIPANEL::UiCanvas_OfferView, UiCanvas_OfferView::GetArgs(offer, false, GUIPANEL::UiCanvas_Home));
}

void openSpecialOffer(GameWorld& world, const Offer& offer) {
  // Makes this offer the only one, so that index 0 in the arguments means it.
  ResLoad::instance->GeneralConfigs->shop.SpecialOffers = {offer};
  openScreen(world, GUIPANEL::UICanvas_SpecialOffer, UICanvas_SpecialOffer::GetArgs(0, true, GUIPANEL::UiCanvas_Home));
}

// Needs an open offer screen, as it searches below the object named Rewards. The expected lists
// rely on the order in which the labels are found.
std::vector<std::string> tileTexts() {
  std::vector<std::string> texts;
  for (const auto label : engine::Scenes::findByName("Rewards")->getComponentsInChildren<engine::Label>())
    texts.push_back(label->text());
  return texts;
}

}  // namespace

TEST(Popups, AForcedUpdateCannotBeClosedOrCovered) {
  MenuWorld world;
  // A reference into the shared configuration, so the copy is needed to undo the change further
  // down.
  auto& flags = ResLoad::instance->GeneralConfigs->BooleanFlags;
  const auto shipped = flags;
  // The bits are joined as numbers and cast back, which leaves the other flags as they were.
  flags = static_cast<std::remove_cvref_t<decltype(flags)>>(
      Tools::flagBits(flags) | Tools::flagBits(GeneralConfigsAsset::BOOLEANFLAGS::ForcedUpdate));
  openPopup(world, PopupType::UpdateAvailable);
  // With the flag set there is no Close, the back key does nothing and even OK leaves the popup
  // open.
  EXPECT_FALSE(MenuWorld::isSeen("Close"));
  world.pressBackKey();
  world.tap("OK");
  EXPECT_TRUE(MenuWorld::isOpen(GUIPANEL::UiCanvas_Popup));

  // The same popup is still there. Without the flag it obeys OK again, even though another screen
  // was asked for in between.
  flags = shipped;
  openScreen(world, GUIPANEL::UiCanvas_RateMe);
  world.tap("OK");
  EXPECT_FALSE(MenuWorld::isOpen(GUIPANEL::UiCanvas_Popup));
}

TEST(Popups, OneThatOpensAtOnceShowsItsTextsAndPictures) {
  MenuWorld world;
  GUIPanels& screens = *GUIPanels::instance;
  // COUNT is no kind of popup: the call returns 0 and logs the one error expected at the end.
  EXPECT_EQ(screens.ShowGUIPopup(PopupType::COUNT, "", "", ""), 0);
  const auto picture = ResLoad::GetImage(Images::Chest_Mystery);
  // The id comes back at once, so the instance can be looked up before a frame has run. Reading
  // the texts still needs the second below.
  const std::int32_t id =
      screens.ShowGUIPopup(PopupType::RewardInfo, "Header", "Upper", "Lower", true, {picture, picture});
  EXPECT_EQ(screens.GetInstance(id)->panelType, GUIPANEL::UiCanvas_Popup);
  world.seconds(1);
  EXPECT_EQ(MenuWorld::text("RewardInfo", "Lower"), "Lower");
  const engine::Transform& content = engine::Scenes::findByName("RewardInfo")->transform();
  EXPECT_EQ(content.find("Pictures/Second")->getComponent<engine::Image>()->sprite(), picture);
  // Two pictures were given, so the third place has to be switched off instead of staying empty.
  for (const char* const hidden : {"Pictures/Third", "Glow"}) EXPECT_FALSE(content.find(hidden)->object().activeSelf());
  world.tap("OK");
  EXPECT_EQ(screens.ActivePanelsDebug(), "UiCanvas_Home");
  EXPECT_EQ(world.errors(), std::vector<std::string>{"ShowGUIPopup invalid popupType 18 COUNT"});
}

TEST(Popups, AVideoIsOfferedWhereThereIsOne) {
  MenuWorld world;
  ASSERT_TRUE(world.until([] { return MainBase::instance->IsAdAvailable(); }));
  openPopup(world, PopupType::OutOfCoins);
  // OK starts the video, and the popup stays until it is over: still open after one second, gone
  // after eight.
  world.tap("OK");
  world.seconds(1);
  EXPECT_TRUE(MenuWorld::isOpen(GUIPANEL::UiCanvas_Popup)) << "while it runs";
  world.seconds(7);
  EXPECT_FALSE(MenuWorld::isOpen(GUIPANEL::UiCanvas_Popup));

  openPopup(world, PopupType::OutOfTokens);
  // The popup opens again soon after a video, but its OK takes no taps, so Close is the way out.
  EXPECT_FALSE(engine::Scenes::findByName("OK")->getComponent<InputListener>()->enabled()) << "too soon after the last";
  world.tap("Close");
  world.seconds(1);

  // With ads bought off, OK closes the popup at once. No time passes between the tap and the
  // check, so no video can have run.
  MainBase::UserDataInstance()->setIntFlag(IntValueFlag::No_Ads_Bought, true);
  openPopup(world, PopupType::OutOfTokens);
  world.tap("OK");
  EXPECT_FALSE(MenuWorld::isOpen(GUIPANEL::UiCanvas_Popup)) << "without a video";
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

TEST(Popups, OutOfEnergyStartsARunAndOnlyThoseAboutGoingOnDoNotEndIt) {
  MenuWorld world;
  openPopup(world, PopupType::OutOfEnergy);
  world.tap("OK");
  ASSERT_TRUE(world.until([] { return MenuWorld::isOpen(GUIPANEL::UiCanvas_GamePlay); }));
  world.seconds(1);
  // The order matters. The state is checked before each popup, so closing the first two must leave
  // the run going, while RewardInfo comes last because closing it leads back to the menu.
  for (const PopupType type : {PopupType::OutOfCoins, PopupType::SaveBonus, PopupType::RewardInfo}) {
    EXPECT_TRUE(GameWorld::isState(GAMESTATE::Game));
    openPopup(world, type);
    world.tap("Close");
    world.seconds(0.5f);
  }
  EXPECT_TRUE(world.until(GameWorld::inMenu));
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

TEST(RateMe, AsksOnlyWhereThereIsAStoreAndRemembersOnlyAYes) {
  MenuWorld world;
  world.tap("Gear");
  EXPECT_FALSE(MenuWorld::isSeen("Rate"));
  world.seconds(1);
  world.pressBackKey();
  world.seconds(1);
  // Set while the settings are closed. They showed no Rate before and must show it when opened
  // again.
  Settings::instance->generalAssetsSettings->androidStoreUrl = "https://example.com/store";
  world.tap("Gear");
  // No comes before yes, because once a yes has set the flag it could not be seen that a no leaves
  // it alone.
  for (const bool yes : {false, true}) {
    world.seconds(1);
    world.tap("Rate");
    world.seconds(1);
    // The back key counts as a no. Either answer closes only the question and returns to the
    // settings.
    yes ? world.tap("Yes") : world.pressBackKey();
    EXPECT_EQ(GUIPanels::instance->ActivePanelsDebug(), "UiCanvas_Settings");
    EXPECT_EQ(MainBase::UserDataInstance()->getIntFlag(IntValueFlag::RateMeYesClicked), yes);
  }
}

TEST(Offers, ShowTheirRewardsAsTheLayoutAsks) {
  using Texts = std::vector<std::string>;
  const std::string noAds = "All ads removed from the game";
  // The values follow the order in offerOf(): character, likes, no ads, energy, revive. In a
  // Bundle of three the character gets no text, and AllButTheFirst with five values starts its
  // tiles at the third.
  const struct {
    OfferLayoutType layout;
    std::size_t values;
    Texts tiles;
  } cases[] = {
      {OfferLayoutType::Bundle, 2, {"+", "x50"}},
      {OfferLayoutType::Bundle, 3, {"x50", noAds}},
      {OfferLayoutType::OneReward, 3, {"x50"}},
      {OfferLayoutType::AllButTheFirst, 5, {noAds, "+8 max. energy", "One free revive"}},
      {OfferLayoutType::SixRewards, 3, {"x50", noAds}},
  };
  MenuWorld world;
  for (const auto& one : cases) {
    openOffer(world, offerOf(one.layout, one.values));
    EXPECT_EQ(tileTexts(), one.tiles);
    EXPECT_EQ(MenuWorld::text("Time", "Text"), "1h 30m");
    // Closed before the next round, or tileTexts() might find the Rewards of the earlier offer.
    world.pressBackKey();
    world.seconds(1);
  }
  EXPECT_EQ(world.errors(), Texts());

  // Three calls that cannot show an offer, each with an error of its own: no arguments, an offer
  // without values, and a Bundle of four, which this layout does not take.
  openScreen(world, GUIPANEL::UiCanvas_OfferView);
  openOffer(world, {});
  EXPECT_FALSE(MenuWorld::isOpen(GUIPANEL::UiCanvas_OfferView));
  openOffer(world, offerOf(OfferLayoutType::Bundle, 4));
  EXPECT_EQ(world.errors(),
      (Texts{"Invalid arguments for Offer panel. Closing. null True len -1",
          "Empty offer. Closing.",
          "Invalid values for this type of layout"}));
}

TEST(Offers, ASpecialOneLastsItsHoursFromTheFirstSight) {
  MenuWorld world;
  // Closes the panel after looking, so that the next call cannot take this one for its own.
  const auto shows = [&](const Offer& offer) {
    openSpecialOffer(world, offer);
    const bool shown = MenuWorld::isOpen(GUIPANEL::UICanvas_SpecialOffer);
    GUIPanels::instance->CloseGUIPanel(GUIPANEL::UICanvas_SpecialOffer);
    return shown;
  };
  // Built once and used again, because another offerOf() would write the saved time anew.
  Offer offer = offerOf(OfferLayoutType::Bundle, 2);
  EXPECT_TRUE(shows(offer));
  // Two hours are 7200 seconds: 7000 after the first sight the offer is still there, 7300 after it
  // is gone. The half hour that offerOf() had already taken off does not count, as 8800 would have
  // been too much.
  MenuWorld::pass(7000);
  EXPECT_TRUE(shows(offer));
  MenuWorld::pass(300);
  EXPECT_FALSE(shows(offer));
  for (const std::int32_t character : {0, 54, 257, std::int32_t{engine::toInt(Character::Mabbet)}}) {
    offer.itemValues.front().Amount = character;
    EXPECT_FALSE(shows(offer)) << character;
  }
  EXPECT_EQ(world.errors(), std::vector<std::string>());
  // The offer view shows a Bundle of three, but as a special offer it is refused. The logged
  // number is 0 because openSpecialOffer() leaves just one in the list.
  EXPECT_FALSE(shows(offerOf(OfferLayoutType::Bundle, 3)));
  EXPECT_TRUE(world.logged("Data mismatch for shop offer 0"));
}

TEST(Badges, ReachTheirControlsNowOrLater) {
  MenuWorld world;
  NotificationSystem& system = *NotificationSystem::instance;
  const auto listenOn = [&](std::string_view control) {
    const auto object = engine::Scenes::findByName(control);
    // Switched off while the listener is added, so that it does not start to listen before its
    // event and type are set.
    object->setActive(false);
    const auto listener = object->addComponent<NotificationListener>();
    listener->notificationEventToListen = ID::Button_Settings;
    listener->notificationType = NOTIFICATION_TYPE::AVAILABLE_COUNT;
    listener->destroyNotificationOnClick = true;
    object->setActive(true);
    world.frames();
    return listener;
  };
  // Runs a frame first, so that events raised just before can arrive. The answer is "none" where
  // the listener has no badge object.
  const auto badge = [&](engine::Ref<NotificationListener> listener) -> std::string {
    world.frames();
    const auto shown = listener->transform().find("NotificationObject/Text");
    return shown ? shown->getComponent<engine::Label>()->text() : "none";
  };
  const auto raise = [&](std::string text, bool forAll) {
    system.registerNotificationEvent(ID::Button_Settings, forAll, "", text, true);
  };

  // Both are raised before there is a listener, so they have to wait, and the later replaces the
  // earlier. Not being meant for all, the 2 is used up by the first listener and the second gets
  // nothing.
  raise("1", false);
  raise("2", false);
  const auto first = listenOn("Gear"), second = listenOn("Play");
  EXPECT_EQ(badge(first) + badge(second), "2none");
  // Meant for all, it replaces the 2 on the first and also reaches the second, and nothing is left
  // waiting.
  raise("!", true);
  EXPECT_EQ(badge(first) + badge(second), "!!");
  EXPECT_TRUE(system.notificationList.empty());

  // After this event the second shows neither the 0 nor its earlier exclamation mark.
  first->setEnabled(false);
  raise("0", false);
  EXPECT_EQ(badge(second), "none") << "the first is still listed once, but takes nothing";
  EXPECT_FALSE(second->showedNotification);
  system.destroyNotificationObjectWithEvent(ID::Button_Settings, "", true, true);
  EXPECT_EQ(badge(first), "none");

  const auto item = engine::Scenes::findByName("Next")->addComponent<NotificationItem>();
  item->show(NotificationItem::NOTIFICATIONITEMSHOWTYPE::MOVEITEM, first->transform());
  // A Ref to a destroyed object turns false, so this waits, two seconds at most, until the item
  // has removed itself.
  EXPECT_TRUE(world.until([&] { return !item; }, 2));
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

TEST(PlatformDialogs, TakeOnlyProperAnswersAndGoByThemselves) {
  MenuWorld world;
  std::vector<NativePopup::Response> answers;
  NativePopup::onDialogPopupComplete = [&](NativePopup::Response answer) { answers.push_back(answer); };
  const auto popup = engine::SceneObject::create("NativePopup")->addComponent<NativePopup>();
  // 2 is a number but no answer, and yes is no number: both log an error and the popup goes on
  // waiting. 1 is the first proper answer and settles it, so the 0 behind it must not be reported.
  for (const char* const text : {"2", "yes", "1", "0"}) popup->NativePopupClosed(text);
  const auto page = engine::SceneObject::create("Page")->addComponent<OpenURLiOS>();
  page->SetPageToLoad("page");
  world.frames(2);
  EXPECT_EQ(answers, std::vector{NativePopup::Response::accepted});
  EXPECT_FALSE(popup || page);
  EXPECT_EQ(world.errors(), (std::vector<std::string>{"Invalid response: 2", "Int.TryParse failed: yes"}));
}

// In English on the usual screen, in German on a tall one with a notch. PICTURES=folder keeps a picture of each.
class Looks : public testing::TestWithParam<bool> {};

TEST_P(Looks, NoTextShowsItsIdOrLeavesTheScreen) {
  const bool tall = GetParam();
  const char* const folder = std::getenv("PICTURES");
  MenuWorld world([&](engine::ApplicationSettings& settings) {
    // Comes first, because the lines below override some of its settings.
    MenuWorld::prepare(settings);
    if (folder) settings.display = engine::ApplicationSettings::Display::Offscreen;
    if (!tall) return;
    settings.language = "de";
    settings.screenHeight = 1170;
    // The screen is 1170 high and the safe area ends at 1110, which leaves 60 for the notch.
    // look() holds the labels to the same 1110.
    engine::device::setSafeArea(engine::Rect(0, 0, 540, 1110));
  });
  const auto look = [&](const std::string& name) {
    const auto screen = GUIPanels::instance->GetLatestPanel();
    // Where a screen failed to open, the home screen is the latest one, and its texts would be
    // judged instead. The assertion leaves only this lambda; the test goes on with the next
    // screen.
    ASSERT_NE(screen->panelType, GUIPANEL::UiCanvas_Home) << name;
    for (const auto label : screen->object().getComponentsInChildren<engine::Label>()) {
      const std::string where = name + Tools::getFullPath(&label->object());
      // A text without a translation shows its id, such as Shop_Offer_1_name, and one whose
      // argument was not filled in shows a brace. So neither character may appear in a proper
      // text.
      EXPECT_EQ(label->text().find_first_of("_{"), std::string::npos) << where;
      for (const engine::Vector3& corner : label->rectTransform()->worldCorners())
        EXPECT_TRUE(corner.x >= 0 && corner.x <= 540 && corner.y >= 0 && corner.y <= (tall ? 1110 : 960)) << where;
    }
    if (folder) world.application.writePicture(std::filesystem::path(folder) / (name + (tall ? "-de.png" : "-en.png")));
    if (screen->dialogPanel) engine::destroy(&screen->object());  // without what its closing starts
    world.frames();
  };

  for (const GUIPANEL screen : {GUIPANEL::UiCanvas_Settings,
           GUIPANEL::UiCanvas_Skins,
           GUIPANEL::UiCanvas_Events,
           GUIPANEL::UiCanvas_RateMe,
           GUIPANEL::UiCanvas_PlayerNameSetter,
           GUIPANEL::UiCanvas_Shop}) {
    openScreen(world, screen);
    look(engine::nameOf(screen));
  }
  world.reopenHome();
  for (const auto& [event, arg] : {std::pair{ID::Button_SelectSkin, "8"},
           {ID::Button_Unlock_Cape, ""},
           {ID::Button_ShowFreeMysteryChestPopup, ""}}) {
    EventHandlerBase::_instance->DefaultBehaviour(event, arg);
    world.seconds(1);
    look(engine::nameOf(event));
  }
  // Counting up to COUNT takes in a new kind without a change here. COUNT is 18, so these are 1 to
  // 17 without 14.
  for (std::uint8_t kind = 1; kind < engine::toInt(PopupType::COUNT); ++kind) {
    if (kind == 14) continue;  // there is no such kind
    openPopup(world, PopupType{kind});
    look("Popup_" + engine::nameOf(PopupType{kind}));
  }
  for (std::int32_t layout = 0; layout <= engine::toInt(OfferLayoutType::SixRewards); ++layout) {
    // The number of values has to suit the layout. Otherwise the offer view closes with an error,
    // and look() would meet the home screen.
    openOffer(world, offerOf(OfferLayoutType{layout}, layout == 0 ? 2 : 5));
    look("Offer_" + engine::nameOf(OfferLayoutType{layout}));
  }
  openSpecialOffer(world, offerOf(OfferLayoutType::Bundle, 2));
  look("Offer_Special");
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

// Bool() runs the test once with false and once with true. The picture names end in the language,
// so the two runs do not overwrite each other's files.
INSTANTIATE_TEST_SUITE_P(Screens, Looks, testing::Bool());
