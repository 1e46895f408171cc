/*
 * Extends the screen manager with popups and with one background that screens can share. The base
 * class calls the overridden hooks while it opens, shows and closes screens; there the background
 * a screen asks for is compared with currentPanelBackground, which is then kept, replaced or moved
 * between overlay and screen space. Screens opened through the queue get their background from a
 * routine that loads it, screens opened at once get it from a blocking load. A check in each late
 * frame brings up the home screen when the main menu has no screen left.
 */
#include "game/ui/screens/GUIPanels.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/menus/UiCanvas_Popup.hpp"
#include "game/ui/screens/UIBackground.hpp"
#include "game/util/Tools.hpp"
#include "game/util/text/Joined.hpp"

#include <algorithm>

using engine::Ref;
using engine::SceneObject;

COMPONENT(GUIPanels, GUIPanelsBase);

namespace {

// The enumerator's name becomes the file name, so renaming an enumerator also changes which
// template is looked up.
std::string backgroundPath(GUIBACKGROUND background) {
  return joined(ResLoadBase::TemplatesFolder, "Menu/Menu_Backgrounds/", engine::nameOf(background));
}

// Screens that do not derive from GUIPanel count as None. Another result therefore proves that a
// cast to GUIPanel is valid, which LoadAndShowPanelAsync_InstanceCreated relies on.
GUIBACKGROUND backgroundOf(const GUIPanelBase& screen) {
  return screen.isA<GUIPanel>() ? static_cast<const GUIPanel&>(screen).panelBackground : GUIBACKGROUND::None;
}

bool isShowable(PopupType type) {
  if (type != PopupType::None && type < PopupType::COUNT) return true;
  Log::WriteError("ShowGUIPopup invalid popupType " + Tools::numberAndName(type));
  return false;
}

}  // namespace

void GUIPanels::onCreate() {
  GUIPanelsBase::onCreate();
  if (instance) Log::WriteError("multiple instances of GUIPanels");
  instance = this;
}

void GUIPanels::onLateFrame() {
  // Queued and loading requests count too; otherwise the home screen would open while a requested
  // screen is still on its way.
  if (activePanelCount() > 0 || loadingPanelsCount() > 0 || !MainBase::instance) return;
  if (MainBase::instance->gameState() != GAMESTATE::MainMenu || MainBase::instance->menuIsLoading) return;
  Log::WriteDebug("All panels closed. Showing home for safety");
  ShowGUIPanel(GUIPANEL::UiCanvas_Home);
}

// --- popups

std::int32_t GUIPanels::ShowGUIPopupAsync(PopupType popupType,
    std::string header,
    std::string secondHeader,
    std::string lowestText,
    LinkedLoads linkedLoads,
    bool disableExtraSceneObject) {
  if (!isShowable(popupType)) return 0;
  return ShowGuiPanelAsync(GUIPANEL::UiCanvas_Popup,
      UiCanvas_Popup::GetArgs(popupType,
          GetCurrentBackground(),
          std::move(header),
          std::move(secondHeader),
          std::move(lowestText),
          disableExtraSceneObject),
      {},
      std::move(linkedLoads));
}

std::int32_t GUIPanels::ShowGUIPopup(PopupType popupType,
    std::string header,
    std::string secondHeader,
    std::string lowestText,
    bool disableExtraSceneObject,
    std::vector<engine::Asset<engine::Sprite>> images) {
  if (!isShowable(popupType)) return 0;
  // Read before the popup opens, because opening it can replace the background through
  // InstantiateElementTemplate_Instantiated.
  const GUIBACKGROUND background = GetCurrentBackground();
  if (!ShowGUIPanel(GUIPANEL::UiCanvas_Popup)) return 0;
  const auto popup = GetInstance<UiCanvas_Popup>();
  popup->SetupPopup(popupType,
      background,
      {std::move(header), std::move(secondHeader), std::move(lowestText), std::move(images), disableExtraSceneObject});
  return popup->id;
}

// --- the background

void GUIPanels::SetupBackground(GUIBACKGROUND background, Ref<SceneObject> readyInstance) {
  // The old background goes first, so after a failed load the current one is None and not a value
  // without an instance.
  DestroyBackground();
  if (!readyInstance) {
    const auto root =
        ResLoadBase::LoadBundleAsset<engine::Transform>(backgroundPath(background), ResLoadBase::TemplateExtension);
    if (!root) return;
    readyInstance = engine::instantiate(&root->object(), RuntimeUI);
  }
  currentPanelBackground = {background, readyInstance};
}

void GUIPanels::DestroyBackground() {
  engine::destroy(currentPanelBackground.instance);
  currentPanelBackground = {};
}

void GUIPanels::TryChangeBackgroundToOverlayCamera() {
  if (!currentPanelBackground.instance) return;
  if (const auto canvas = currentPanelBackground.instance->getComponent<UIBackground>())
    canvas->ChangeToOverlayCamera();
}

void GUIPanels::TryChangeBackgroundTocreenSpaceCamera() {
  if (!currentPanelBackground.instance) return;
  if (const auto canvas = currentPanelBackground.instance->getComponent<UIBackground>())
    canvas->ChangeToScreenSpaceCamera();
}

void GUIPanels::TryChangeBackgroundSortingOrder(std::int32_t order) {
  if (!currentPanelBackground.instance) return;
  if (const auto canvas = currentPanelBackground.instance->getComponent<engine::Canvas>())
    canvas->setSortingOrder(order);
}

engine::Routine GUIPanels::CreateBackgroundForPanel(Ref<GUIPanel> screen) {
  DestroyBackground();
  const GUIBACKGROUND background = screen->panelBackground;
  const AsyncLoadPtr load =
      ResLoadBase::LoadBundleAssetAsync<engine::Transform>(backgroundPath(background), ResLoadBase::TemplateExtension);
  co_await loaded(load);
  // The screen may have been destroyed or have begun to close during the load. It then gets no
  // background.
  if (!screen || screen->isClosing()) co_return;
  const auto root = load->transform();
  if (!root) {
    Log::WriteError("Failed to load panel background for " + engine::nameOf(screen->panelType));
    co_return;
  }
  SetupBackground(background, engine::instantiate(&root->object(), RuntimeUI));
  // This instance is new, so a switch made earlier by LoadAndShowPanelAsync_HandlePanelInteraction
  // does not apply to it.
  const PanelInteraction interaction = screen->panelInteraction;
  if (interaction == PanelInteraction::HideOthersAndSwitchToScreenSpace ||
      (interaction == PanelInteraction::SwitchToScreenSpace && !screen->dialogPanel))
    TryChangeBackgroundTocreenSpaceCamera();
}

// --- changes of the background when screens open and close

void GUIPanels::LoadAndShowPanelAsync_HandlePanelInteraction(
    GUIPanelBase& screenTemplate, PanelInteraction interaction) {
  // Dialogs ask for the switch with a different value than full screens. Only a background that
  // the new screen shares is switched here; CreateBackgroundForPanel switches a different one
  // after loading it.
  const PanelInteraction switching = screenTemplate.dialogPanel ? PanelInteraction::HideOthersAndSwitchToScreenSpace
                                                                : PanelInteraction::SwitchToScreenSpace;
  if (interaction == switching && GetCurrentBackground() == backgroundOf(screenTemplate))
    TryChangeBackgroundTocreenSpaceCamera();
  GUIPanelsBase::LoadAndShowPanelAsync_HandlePanelInteraction(screenTemplate, interaction);
}

// The base class waits for the returned routine before it calls init and show. An empty handle
// means that there is nothing to load.
engine::RoutineHandle GUIPanels::LoadAndShowPanelAsync_InstanceCreated(GUIPanelBase& screen) {
  const GUIBACKGROUND background = backgroundOf(screen);
  if (background == GUIBACKGROUND::None || background == GetCurrentBackground()) return {};
  return startRoutine(CreateBackgroundForPanel(static_cast<GUIPanel&>(screen)));
}

// The counterpart for screens that open at once: without a ready instance, SetupBackground loads
// the template before it returns, so no routine is needed.
void GUIPanels::InstantiateElementTemplate_Instantiated(GUIPanelBase& screen) {
  const GUIBACKGROUND background = backgroundOf(screen);
  if (background != GUIBACKGROUND::None && background != GetCurrentBackground()) SetupBackground(background);
}

void GUIPanels::PanelInstantiated_PanelShown(GUIPanelBase& screen) {
  // previousPanel still names the screen opened before this one, because PanelInstantiated updates
  // it only after this hook.
  if (Analytics::Instance) Analytics::Instance->ScreenShown(screen.panelType, previousPanel, screen, PopupType::None);
}

void GUIPanels::ClosePanelImpl_HandlePanelInteraction(GUIPanelBase& screen) {
  if (!currentPanelBackground.instance) return;
  if (screen.panelInteraction == PanelInteraction::SwitchToScreenSpace) {
    TryChangeBackgroundToOverlayCamera();
  } else if (const auto top = GetLatestPanel()) {
    // The closing screen has already left panelsList, so `top` is the screen below it. If a dialog
    // with UIBackground_BlueTint closes above a screen with UIBackground_Default, the default
    // background is set up again; a top screen with None leaves the background as it is.
    const GUIBACKGROUND wanted = backgroundOf(*top);
    if (wanted == backgroundOf(screen))
      TryChangeBackgroundToOverlayCamera();
    else if (wanted != GUIBACKGROUND::None)
      SetupBackground(wanted);
  }
}

void GUIPanels::CloseAllGUIPanels_HandlePanelInteraction(GUIPanelBase&) { TryChangeBackgroundToOverlayCamera(); }

void GUIPanels::DestroyPanel(Ref<GUIPanelBase> screen) {
  GUIPanelsBase::DestroyPanel(screen);
  const auto* const own = screen && screen->isA<GUIPanel>() ? static_cast<const GUIPanel*>(screen.get()) : nullptr;
  if (own && own->manualBackgroundClose && !own->destroyBackgroundOnClose) return;
  // Keep the background while other open screens use it.
  const auto wantsIt = [this](
                           const Ref<GUIPanelBase>& other) { return backgroundOf(*other) == GetCurrentBackground(); };
  // none_of is also true for an empty list, so the background goes away with the last screen.
  if (std::ranges::none_of(panelsList, wantsIt)) DestroyBackground();
}
