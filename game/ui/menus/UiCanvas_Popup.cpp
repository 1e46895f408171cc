/*
 * Fills a common popup frame with a template chosen by the popup type, and decides what its
 * buttons do. init unpacks the arguments, SetupPopup stores the type and starts loadAddon, which
 * creates the template, fills in texts and images and then adapts the frame. The stored type
 * steers everything later: the sounds, the video, and whether the continue screen, the home screen
 * or a new run follows. While an update is forced, neither OK nor the close button closes the
 * popup.
 */
#include "game/ui/menus/UiCanvas_Popup.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/config/FeatureOnOff.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/resources/AsyncLoad.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/services/ads/AdToWatch.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/events/InputListener.hpp"
#include "game/ui/menus/UiCanvas_Home.hpp"
#include "game/ui/race/UiCanvas_ContinueRun.hpp"
#include "game/ui/race/VideoButton.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/screens/UIPanelAnimatorHelper.hpp"
#include "game/util/scene/SceneTools.hpp"

COMPONENT(PopupAddon, engine::Behaviour);
COMPONENT(UiCanvas_Popup, GUIPanel);
OPERATION(UiCanvas_Popup, PopupOkClicked);
OPERATION(UiCanvas_Popup, ClosePopupClicked);
OPERATION(UiCanvas_Popup, WatchAdClicked);
OPERATION(UiCanvas_Popup, AdWatched);

namespace {

AdPlacement videoOf(PopupType type) {
  switch (type) {
    case PopupType::OutOfTokens: return AdPlacement::out_of_tokens;
    case PopupType::SaveBonus: return AdPlacement::save_bonus;
    case PopupType::OutOfCoins: return AdPlacement::out_of_coins;
    // The other types have no video, and WatchAdClicked does nothing for them.
    default: return AdPlacement::None;
  }
}

void tellContinueScreenOfCoins() {
  // The popup can also be open without a continue screen, and then there is nobody to tell.
  if (const auto screen = GUIPanels::instance->GetInstance<UiCanvas_ContinueRun>())
    screen->PopupClosed(GUIPANEL::UiCanvas_Popup, PopupType::OutOfCoins);
}

void runForEnergy() {
  // All panels are closed first, since each branch below leaves the current screen: the main menu
  // starts a run, the mission area returns to the main menu, and any other state loads the game.
  GUIPanels::instance->CloseAllGUIPanels(GUIPANEL::None, false);
  const GAMESTATE state = Main::instance->gameState();
  if (state == GAMESTATE::MainMenu)
    EventHandlerBase::_instance->DefaultBehaviour(Quennet::Input::ID::Button_StartGame, "0");
  else if (state == GAMESTATE::MissionArea)
    Main::instance->loadMenu("17", GAMESTATE::MainMenu);
  else
    Main::instance->loadMenu("0", GAMESTATE::Game);
}

}  // namespace

// --- the content

void PopupAddon::Setup(const Content& content) {
  // A template need not have all of these parts, so missing ones are skipped.
  if (HeaderText) HeaderText->setText(content.header);
  if (UpperText) UpperText->setText(content.upperText);
  if (BottomText) BottomText->setText(content.bottomText);
  const engine::Ref<engine::Image> places[] = {PopupImage, SecondPopupImage, ThirdPopupImage};
  // Stops at the shorter of the two lists. With two images the third place stays as the template
  // has it, and a fourth image would be ignored.
  for (std::size_t i = 0; i < std::size(places) && i < content.images.size(); ++i) {
    if (!places[i]) continue;
    places[i]->setSprite(content.images[i]);
    places[i]->object().setActive(true);
  }
  if (ExtraSceneObject && content.disableExtraSceneObject) ExtraSceneObject->setActive(false);
  // Activated last, so that the content is complete when it appears.
  object().setActive(true);
}

PanelArgs UiCanvas_Popup::GetArgs(PopupType type,
    GUIBACKGROUND previousBackground,
    std::string header,
    std::string secondHeader,
    std::string lowestText,
    bool disableExtraSceneObject) {
  // The order is a contract with init, which reads these values by position, from 0 for the type
  // to 5 for the extra object.
  return {type,
      previousBackground,
      std::move(header),
      std::move(secondHeader),
      std::move(lowestText),
      disableExtraSceneObject};
}

void UiCanvas_Popup::init(const PanelArgs& args, const LinkedLoads& linkedLoads) {
  if (args.empty()) return;
  PopupAddon::Content content{panelArg<std::string>(args, 2),
      panelArg<std::string>(args, 3),
      panelArg<std::string>(args, 4),
      {},
      panelArg<bool>(args, 5)};
  // A load that is null still takes up a position, so that the images after it keep their places.
  for (const AsyncLoadPtr& image : linkedLoads)
    content.images.push_back(image ? image->get<engine::Sprite>() : nullptr);
  SetupPopup(panelArg<PopupType>(args, 0), panelArg<GUIBACKGROUND>(args, 1), std::move(content));
}

void UiCanvas_Popup::SetupPopup(PopupType type, GUIBACKGROUND previousBackground, PopupAddon::Content content) {
  PopupTypeSet = type;
  BackgroundToLoadOnClose = previousBackground;
  LoadAddonHandle = startRoutine(loadAddon(std::move(content)));
}

// Takes the content by value, because the routine is suspended during the load and outlives the
// call that started it.
engine::Routine UiCanvas_Popup::loadAddon(PopupAddon::Content content) {
  const AsyncLoadPtr load = ResLoadBase::LoadBundleAssetAsync<engine::Transform>(
      "Templates/Menu/PopupAddons/" + engine::nameOf(PopupTypeSet), ResLoadBase::TemplateExtension);
  co_await loaded(load);
  if (!load->transform()) {
    // Without a template the frame would stay empty. Going through the close button's method keeps
    // its side effects, such as the message to the continue screen.
    ClosePopupClicked();
    co_return;
  }
  const auto addon = engine::instantiate(&load->transform()->object(), AddonHolder)->getComponent<PopupAddon>();
  if (!addon) co_return;
  addon->Setup(content);
  dressFor(*addon);
  // The button can be greyed out only now, as it belongs to the template that was just created.
  if (addon->OKButton && lacksItsVideo()) VideoButton::setAvailable(*addon->OKButton, false, Grayscale);
}

void UiCanvas_Popup::dressFor(const PopupAddon& addon) {
  // The clip is handed to a helper in a child only if the popup's own object has none.
  if (addon.CutsceneClip && !getComponent<UIPanelAnimatorHelper>())
    if (const auto animation = getComponentInChildren<UIPanelAnimatorHelper>())
      animation->CutsceneClip = addon.CutsceneClip;
  if (addon.DisablePopupDarken) BGDarken->setActive(false);
  if (addon.EnablePopupCanvasCloseButton && !mustUpdate()) {
    if (SafeArea) Tools::HandleSafeAreaForPanel(SafeArea, true);
    closeButton->object().setActive(true);
  }
}

void UiCanvas_Popup::show() {
  using enum AudioEffectClips;
  AudioSystem::instance->playEffectClip(PopupTypeSet == PopupType::ClaimReward           ? SFX_Reward_Shown
                                        : PopupTypeSet == PopupType::ClaimRewardLocation ? SFX_Site_Unlocked
                                                                                         : SFX_Popup_Open,
      false);
}

// The popup about an update stays clickable, whatever opens over it.
void UiCanvas_Popup::onFrame() {
  if (PopupTypeSet == PopupType::UpdateAvailable && !isClosing()) SetGraphicRaycasterEnabled(true);
}

void UiCanvas_Popup::closing() {
  // Otherwise a template that finishes loading late would still be added to the closing popup.
  LoadAddonHandle.kill();
  if (PopupTypeSet == PopupType::ClaimReward)
    AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Reward_Collected, false);
}

void UiCanvas_Popup::destroyed() {
  if (PopupTypeSet != PopupType::HappyBDay) return;
  if (const auto home = GUIPanels::instance->GetInstance<UiCanvas_Home>()) home->AnniversaryPopupClosed();
}

// --- the buttons

bool UiCanvas_Popup::isOutOfResource() const {
  return PopupTypeSet == PopupType::OutOfCoins || PopupTypeSet == PopupType::OutOfTokens;
}

bool UiCanvas_Popup::lacksItsVideo() const {
  // Players without ads get coins and tokens with no video, so nothing is lacking for them. A save
  // bonus needs its video even then. If ads are switched off, WatchAdClicked grants the reward
  // directly and no video is needed either.
  const bool needsOne = isOutOfResource() ? !DataHandler::instance->HasNoAds() : PopupTypeSet == PopupType::SaveBonus;
  return needsOne && Settings::instance->features()->showAdsEnabled && !MainBase::instance->IsAdAvailable();
}

bool UiCanvas_Popup::mustUpdate() const {
  return PopupTypeSet == PopupType::UpdateAvailable &&
         ResLoad::instance->GeneralConfigs->CheckFlag(GeneralConfigsAsset::BOOLEANFLAGS::ForcedUpdate);
}

void UiCanvas_Popup::PopupOkClicked(bool close) {
  // Tells ClosePopupClicked that a reward has been handled, so that closing does not handle it a
  // second time.
  okHandled = true;
  // Returns at once, because runForEnergy closes all panels itself.
  if (PopupTypeSet == PopupType::OutOfEnergy) return runForEnergy();
  if (PopupTypeSet == PopupType::OutOfCoins) tellContinueScreenOfCoins();
  if (PopupTypeSet == PopupType::UpdateAvailable)
    Main::OpenURL(Settings::instance->generalAssetsSettings->androidStoreUrl, true);
  // A forced update keeps the popup open, so it is still there when the player returns from the
  // store.
  if (close && !mustUpdate()) Close();
  if (PopupTypeSet == PopupType::MultiplayerIntro)
    EventHandlerBase::_instance->DefaultBehaviour(Quennet::Input::ID::Button_Menu_Multiplayer);
}

void UiCanvas_Popup::ClosePopupClicked() {
  if (mustUpdate()) return;
  if (isOutOfResource()) okHandled = true;
  // Closing a reward popup counts as accepting the reward. The argument is false because the popup
  // is closed further down.
  if (PopupTypeSet == PopupType::ClaimReward && !okHandled) PopupOkClicked(false);
  // During a race, closing must also settle what happens to the run. Out of coins and the save
  // bonus hand over to the continue screen, while other types leave for the main menu and skip the
  // Close below.
  if (Main::instance->gameState() == GAMESTATE::Game) {
    if (PopupTypeSet == PopupType::OutOfCoins) {
      tellContinueScreenOfCoins();
    } else if (PopupTypeSet == PopupType::SaveBonus) {
      if (const auto screen = GUIPanels::instance->GetInstance<UiCanvas_ContinueRun>()) screen->CloseClicked();
    } else {
      return Main::instance->loadMenu("", GAMESTATE::MainMenu);
    }
  }
  Close();
}

void UiCanvas_Popup::WatchAdClicked() {
  const AdPlacement placement = videoOf(PopupTypeSet);
  if (placement == AdPlacement::None) return;
  // Players without ads get the effect of OK at once, and with ads switched off the video counts
  // as watched. Otherwise a video starts if one is available; if not, the click has no effect.
  if (isOutOfResource() && DataHandler::instance->HasNoAds())
    PopupOkClicked(true);
  else if (!Settings::instance->features()->showAdsEnabled)
    AdWatched();
  else if (MainBase::instance->IsAdAvailable())
    MainBase::instance->WatchAd(placement, AdType::video, "", false);
}
