/*
 * Opens, tracks and closes the game's screens, with panelsList holding the open ones from the
 * oldest to the newest. Asynchronous requests wait in a queue that one routine works through, one
 * load at a time, while openNow loads and opens within the call. Both ways first make room by
 * closing, hiding or blocking the open screens, then instantiate the template and end in
 * PanelInstantiated, which lists and initializes the screen. Closing takes a screen off the list
 * before anything else happens to it, so later steps see only the screens that remain. Virtual
 * hooks along both paths let a derived class add its own work.
 */
#include "game/ui/screens/GUIPanelsBase.hpp"

#include "engine/base/Registration.hpp"
#include "engine/base/Reversed.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Layout.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/events/InputListener.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/util/Tools.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <algorithm>

using engine::nextFrame;
using engine::Ref;
using engine::SceneObject;
using engine::Transform;

namespace Quennet::Base {

COMPONENT(GUIPanelsBase, engine::Behaviour);

namespace {

// Prevents that presses for the previous screens reach the new ones.
void blockFrameEvents() {
  if (EventHandlerBase::_instance) EventHandlerBase::_instance->BlockFrameEvents();
}

// The enumerator's name is the template's name. SettingsBase::_instance must exist before the
// first screen is loaded.
std::string templatePath(GUIPANEL panel) {
  return SettingsBase::_instance->generalAssetsSettings->ResourcesPathMenuPanels + engine::nameOf(panel);
}

// Returns the screen component of a loaded template. If there is none, logs an error and returns null.
Ref<GUIPanelBase> screenOf(GUIPANEL panel, Ref<Transform> root) {
  const Ref<GUIPanelBase> screen = root ? root->getComponent<GUIPanelBase>() : nullptr;
  // An expected failure is not logged, but the result is still null, so callers have to check it.
  if (!screen && !ResLoadBase::ExpectResourceLoadFail())
    Log::WriteError("Panel load failed " + Tools::numberAndName(panel));
  return screen;
}

AsyncLoadPtr loadTemplateAsync(GUIPANEL panel) {
  return ResLoadBase::LoadBundleAssetAsync<Transform>(templatePath(panel), ResLoadBase::TemplateExtension);
}

Ref<GUIPanelBase> loadTemplate(GUIPANEL panel) {
  return screenOf(panel, ResLoadBase::LoadBundleAsset<Transform>(templatePath(panel), ResLoadBase::TemplateExtension));
}

// Adds an area behind the content that acts like the back key when it is tapped.
void addPanelCloser(Transform& screen, GUIPANEL panel) {
  const Ref<SceneObject> closer = SceneObject::create(engine::nameOf(panel) + "Destroyer", &screen);
  // Behind its siblings, so that the content gets a tap first and only taps beside it reach this
  // area.
  closer->transform().setAsFirstSibling();
  closer->transform().setLocalPosition({});
  closer->transform().setLocalScale({100, 100, 1});
  closer->addComponent<engine::HitArea>();
  closer->addComponent<InputListener>()->SetArgs(std::to_string(engine::toInt(panel)), Quennet::Input::ID::Button_Back);
}

bool matches(const Ref<GUIPanelBase>& screen, GUIPANEL panel) { return screen->panelType == panel; }
bool matches(const Ref<GUIPanelBase>& screen, std::int32_t id) { return screen->id == id; }

// Searches from the newest screen to the oldest. If the same type is open twice, the one opened
// last is found. The type of `key` selects the overload of matches.
template <class Key> Ref<GUIPanelBase> topmost(const std::vector<Ref<GUIPanelBase>>& screens, Key key) {
  for (const Ref<GUIPanelBase>& screen : engine::reversed(screens))
    if (matches(screen, key)) return screen;
  return {};
}

}  // namespace

void GUIPanelsBase::onCreate() {
  _instance = this;
  panelsList.reserve(5);
}

// --- opening

std::int32_t GUIPanelsBase::ShowGuiPanelAsync(
    GUIPANEL panel, PanelArgs args, Ref<Transform> linkedItem, LinkedLoads linkedLoads) {
  blockFrameEvents();
  if (panel == GUIPANEL::None || panel >= GUIPANEL::COUNT) {
    Log::WriteError("ShowGuiPanelAsync invalid panel " + Tools::numberAndName(panel));
    return 0;
  }
  // The id is given out with the request and not when the screen opens, so the caller can already
  // ask isPanelActiveOrLoading about a screen that is still queued.
  const std::int32_t newId = ++panelInstanceIdCounter;
  panelsToLoadQueue.push_back({panel, std::move(args), linkedItem, std::move(linkedLoads), newId});
  // A routine that is already running takes the new request in its own loop. Starting a second one
  // would load two screens at the same time and mix up ongoingPanelLoad.
  if (ongoingPanelLoad == GUIPANEL::None) startRoutine(CheckQueuedPanels());
  return newId;
}

// Runs on this object and not on the shared scheduler, whose routines are ended whenever the menu loads. If this
// routine were ended during a load, no screen could be loaded any more.
engine::Routine GUIPanelsBase::CheckQueuedPanels() {
  // Resets the loading state in its destructor, so this happens after a normal pass, after an
  // exception and also when the routine is ended while it waits. ShowGuiPanelAsync starts a new
  // routine only if that state is None.
  struct Idle {
    GUIPanelsBase& manager;
    ~Idle() {
      manager.ongoingPanelLoad = GUIPANEL::None;
      manager.ongoingPanelLoadId = 0;
    }
  };
  while (!panelsToLoadQueue.empty()) {
    const Idle afterwards{*this};
    QueuedPanel request = std::move(panelsToLoadQueue.front());
    panelsToLoadQueue.pop_front();
    ongoingPanelLoad = request.panel;
    ongoingPanelLoadId = request.id;
    // A request that fails is logged and dropped, and the loop goes on with the next one.
    try {
      engine::Routine load = LoadAndShowPanelAsync(std::move(request));
      co_await std::move(load);
    } catch (const std::exception& exception) {
      Log::WriteException(exception);
    }
  }
}

// Takes the request by value, because its arguments must outlive the waits below. The open screens
// stay untouched until the template and all linked loads are done, so a template that fails to
// load changes nothing on the display.
engine::Routine GUIPanelsBase::LoadAndShowPanelAsync(QueuedPanel request) {
  const GUIPANEL panel = request.panel;
  const AsyncLoadPtr load = loadTemplateAsync(panel);
  // Even a load that is finished at once does not open the screen in the frame of the request.
  co_await nextFrame;
  co_await loaded(load);
  for (const AsyncLoadPtr& linked : request.linkedLoads) co_await loaded(linked);

  const Ref<GUIPanelBase> screenTemplate = screenOf(panel, load->transform());
  if (!screenTemplate) co_return;

  const PanelInteraction interaction = screenTemplate->panelInteraction;
  // A full screen replaces the others. With SwitchToScreenSpace the hook does the closing, so that
  // a derived class can switch its background before the other screens close.
  if (!screenTemplate->dialogPanel) {
    if (interaction == PanelInteraction::SwitchToScreenSpace)
      LoadAndShowPanelAsync_HandlePanelInteraction(*screenTemplate, interaction);
    else
      CloseAllGUIPanels(GUIPANEL::None, false);
  } else if (interaction == PanelInteraction::HideOthersAndSwitchToScreenSpace) {
    // The first call hides the open screens and takes their input. The second one, after the hook,
    // takes only their input again.
    SetGraphicsRaycaster(false, GUIPANEL::None, true);
    LoadAndShowPanelAsync_HandlePanelInteraction(*screenTemplate, interaction);
    SetGraphicsRaycaster(false, GUIPANEL::None, false);
  } else {
    // The other screens lose their input in any case, but they stay visible unless the dialog has
    // HideOthersWhileVisible.
    SetGraphicsRaycaster(false, GUIPANEL::None, interaction == PanelInteraction::HideOthersWhileVisible);
  }

  const Ref<GUIPanelBase> screen =
      engine::instantiate(&screenTemplate->object(), RuntimeUI)->getComponent<GUIPanelBase>();
  screen->linkedItem = request.linkedItem;
  co_await LoadAndShowPanelAsync_InstanceCreated(*screen);
  // The screen is not in panelsList yet and may have been destroyed during the wait, so the Ref is
  // checked before use.
  if (screen) PanelInstantiated(panel, *screen, request.args, request.linkedLoads, request.id);
}

Ref<GUIPanelBase> GUIPanelsBase::ShowGUIPanel(GUIPANEL panel, PanelArgs args) {
  return openNow(panel, std::move(args), {});
}

Ref<GUIPanelBase> GUIPanelsBase::ShowGUIPanel(GUIPANEL panel, Ref<Transform> linkedItem) {
  // The item is passed twice: as argument 0 for init and as linkedItem of the screen.
  return openNow(panel, {linkedItem}, linkedItem);
}

// Only opens the way for a later load and shows nothing. A second call replaces the handle of the
// first.
void GUIPanelsBase::Preload(GUIPANEL panel) { preloaded = loadTemplateAsync(panel); }

// Room is made before the new screen is listed; otherwise closeAll would close it as well.
Ref<GUIPanelBase> GUIPanelsBase::openNow(GUIPANEL panel, PanelArgs args, Ref<Transform> linkedItem) {
  blockFrameEvents();
  const Ref<GUIPanelBase> screenTemplate = loadTemplate(panel);
  if (!screenTemplate) return {};
  makeRoomFor(*screenTemplate, false);

  const Ref<GUIPanelBase> screen = InstantiateElementTemplate(*screenTemplate, linkedItem);
  // Ids come from the counter that the queue uses too. If a queued request got 7, a screen opened
  // at once gets 8 and can enter panelsList before 7, so the order of ids is not the order of the
  // list.
  PanelInstantiated(panel, *screen, args, {}, ++panelInstanceIdCounter);
  return screen;
}

Ref<GUIPanelBase> GUIPanelsBase::InstantiateElementTemplate(GUIPanelBase& screenTemplate, Ref<Transform> linkedItem) {
  const Ref<GUIPanelBase> screen =
      engine::instantiate(&screenTemplate.object(), RuntimeUI)->getComponent<GUIPanelBase>();
  // Set before the hook and before init, so both can read it.
  screen->linkedItem = linkedItem;
  InstantiateElementTemplate_Instantiated(*screen);
  return screen;
}

// The last step of both ways to open a screen. An exception from init or show is logged, but the
// screen stays in panelsList and the code after the try block still runs.
void GUIPanelsBase::PanelInstantiated(
    GUIPANEL panel, GUIPanelBase& screen, const PanelArgs& args, const LinkedLoads& linkedLoads, std::int32_t id) {
  panelsList.push_back(&screen);
  try {
    // Id and type must be set before init, because GetInstance and CloseGUIPanel find screens by
    // them. The type from the request replaces the one stored in the template.
    screen.id = id;
    screen.panelType = panel;
    if (screen.addPanelCloser) addPanelCloser(screen.transform(), panel);
    ResizeToSafeArea(&screen, false);
    screen.init(args, linkedLoads);
    screen.show();
    PanelInstantiated_PanelShown(screen);
  } catch (const std::exception& exception) {
    Log::WriteError(
        "GUIPanels error " + std::string(exception.what()) + "\nStackTrace: " + engine::currentExceptionStack());
  }
  previousPanel = panel;
  if (UIController::instance)
    UIController::instance->UpdateUI(UIController::UIUpdateType::GUIPanelActivation, panel, "");
  // An override of 0 counts as a value and gives no delay; only a negative one, such as the
  // default -1, selects MinimumPanelDisplayTime.
  if (screen.disableInputsWhenOpened && EventHandlerBase::_instance)
    EventHandlerBase::_instance->inputPressDelay =
        screen.overrideInputDisableDelay >= 0
            ? screen.overrideInputDisableDelay
            : ResLoadBase::_instance->GeneralConfigs->uiSettings.MinimumPanelDisplayTime;
}

// Fits the content in two steps: first to the aspect ratio of the root, then to the safe area. The
// nodes in ScaleWithScreenSizeChange follow only the second step.
void GUIPanelsBase::ResizeToSafeArea(Ref<GUIPanelBase> screen, bool /*onlyMaxY*/) {
  const Ref<engine::RectTransform> content = screen->ResizableContent;
  if (!content) return;
  const auto root = screen->getComponent<engine::RectTransform>();
  const auto fitter = content->getComponent<engine::AspectRatioFitter>();
  if (root && fitter) {
    using Mode = engine::AspectRatioFitter::Mode;
    const engine::Vector2 low = content->offsetMin(), high = content->offsetMax();
    // A root of 1080 x 1920 has the ratio 0.5625 and is not wide, so the width determines the
    // height. At 1200 x 1920 the ratio is 0.625, and the height determines the width. The offsets
    // on the determining axis become 0, those on the other axis are kept.
    const bool wide = static_cast<double>(root->width() / root->height()) > 0.563;
    fitter->setMode(wide ? Mode::HeightControlsWidth : Mode::WidthControlsHeight);
    content->setOffsetMin(wide ? engine::Vector2(low.x, 0) : engine::Vector2(0, low.y));
    content->setOffsetMax(wide ? engine::Vector2(high.x, 0) : engine::Vector2(0, high.y));
  }
  // Measured after the fitter's mode is set and before the safe area is applied, so that the
  // quotient below contains only the shrinking for the safe area.
  const float height = content->height();
  Tools::HandleSafeAreaForPanel(content, true);
  if (!root || !fitter || height <= 0) return;
  // If the height goes from 2000 to 1900, a node with scale 1 gets 0.95. The factor multiplies the
  // present scale, so a node that was scaled before keeps that scale in the result.
  for (const Ref<Transform>& node : screen->ScaleWithScreenSizeChange)
    if (node) node->setLocalScale(node->localScale() * (content->height() / height));
}

// --- closing

void GUIPanelsBase::CloseGUIPanel(std::int32_t id, bool closeImmediate, bool destroyBackground) {
  close(topmost(panelsList, id), closeImmediate, destroyBackground);
}

// Closes one screen, the newest of this type; older ones of the same type stay open.
void GUIPanelsBase::CloseGUIPanel(GUIPANEL panel, bool closeImmediate, bool destroyBackground) {
  close(topmost(panelsList, panel), closeImmediate, destroyBackground);
}

void GUIPanelsBase::close(Ref<GUIPanelBase> screen, bool closeImmediate, bool destroyBackground) {
  blockFrameEvents();
  // A null screen means that the id or type is not open, for instance because it was closed
  // before. Such a request has no effect beyond blocking the events of the frame.
  if (!screen || screen->CloseAction == GUIPanel_CloseAction::DontClose) return;
  if (screen->CloseAction == GUIPanel_CloseAction::DontCloseDisableRaycast) {
    screen->SetGraphicRaycasterEnabled(false);
    return;
  }
  // Must come before ClosePanelImpl, which gives input back to the screens in panelsList and takes
  // the last one as the new top.
  std::erase(panelsList, screen);
  ClosePanelImpl(screen, closeImmediate, destroyBackground);
}

void GUIPanelsBase::ClosePanelImpl(Ref<GUIPanelBase> screen, bool closeImmediate, bool destroyBackground) {
  const PanelInteraction interaction = screen->panelInteraction;
  screen->CloseInternal(closeImmediate, destroyBackground);

  const bool othersWereHidden = interaction == PanelInteraction::HideOthersWhileVisible ||
                                interaction == PanelInteraction::HideOthersAndSwitchToScreenSpace;
  // Undoes what opening did. Screens that were hidden all come back with their input. After a
  // dialog with None, only the new top gets input: if C closes above A and B, B reacts again while
  // A stays blocked below it.
  if (othersWereHidden) SetGraphicsRaycaster(true, GUIPANEL::None, true);
  if (interaction == PanelInteraction::None) SetRaycastEnabledForTopPanel(true, false);
  if (interaction == PanelInteraction::HideOthersAndSwitchToScreenSpace ||
      interaction == PanelInteraction::SwitchToScreenSpace)
    ClosePanelImpl_HandlePanelInteraction(*screen);
}

// With None, closes the open screens. Otherwise the template of the asking screen is loaded to
// learn how it opens, and only as much room is made as it needs. The template's object is returned
// for a dialog; a full screen or a failed load gives null.
Ref<SceneObject> GUIPanelsBase::CloseAllGUIPanels(GUIPANEL panelAskingForClose, bool closeImmediate) {
  blockFrameEvents();
  if (panelAskingForClose == GUIPANEL::None) {
    closeAll(closeImmediate);
    return {};
  }
  const Ref<GUIPanelBase> screenTemplate = loadTemplate(panelAskingForClose);
  if (!screenTemplate) return {};
  makeRoomFor(*screenTemplate, closeImmediate);
  return screenTemplate->dialogPanel ? Ref<SceneObject>(screenTemplate->object()) : nullptr;
}

// A full screen closes the others. A dialog leaves them open and, except with SwitchToScreenSpace,
// takes their input; it also hides them unless its interaction is None.
void GUIPanelsBase::makeRoomFor(GUIPanelBase& screenTemplate, bool closeImmediate) {
  if (!screenTemplate.dialogPanel) return closeAll(closeImmediate);
  const PanelInteraction interaction = screenTemplate.panelInteraction;
  if (interaction != PanelInteraction::SwitchToScreenSpace)
    SetGraphicsRaycaster(false, GUIPANEL::None, interaction != PanelInteraction::None);
  if (interaction == PanelInteraction::SwitchToScreenSpace ||
      interaction == PanelInteraction::HideOthersAndSwitchToScreenSpace)
    CloseAllGUIPanels_HandlePanelInteraction(screenTemplate);
}

void GUIPanelsBase::closeAll(bool closeImmediate) {
  // A copy, because a screen that closes may open and close other screens.
  const std::vector<Ref<GUIPanelBase>> screens = panelsList;
  // From the newest to the oldest. Each screen is looked up again by id, so one that was closed
  // meanwhile is skipped, and CloseAction still applies: screens with DontClose stay open.
  for (const Ref<GUIPanelBase>& screen : engine::reversed(screens))
    if (screen) CloseGUIPanel(screen->id, closeImmediate, false);
}

void GUIPanelsBase::DestroyPanel(Ref<GUIPanelBase> screen) {
  if (screen) engine::destroy(&screen->object());
}

// Takes a screen off the list by its address, without regard to CloseAction and without the steps
// of closing.
void GUIPanelsBase::forget(const GUIPanelBase& screen) {
  std::erase_if(panelsList, [&](const Ref<GUIPanelBase>& open) { return open == &screen; });
}

void GUIPanelsBase::LoadAndShowPanelAsync_HandlePanelInteraction(
    GUIPanelBase& screenTemplate, PanelInteraction interaction) {
  if (interaction == PanelInteraction::SwitchToScreenSpace && !screenTemplate.dialogPanel)
    CloseAllGUIPanels(GUIPANEL::None, false);
}

// --- the open screens

void GUIPanelsBase::setTakesInput(GUIPanelBase& screen, bool enable, bool changeVisibility) {
  if (changeVisibility) screen.object().setActive(enable);
  // A screen with rayCastAlwaysEnabled keeps its raycaster as it is, but it is still hidden or
  // shown when changeVisibility is set.
  if (!screen.rayCastAlwaysEnabled) screen.SetGraphicRaycasterEnabled(enable);
}

void GUIPanelsBase::SetGraphicsRaycaster(bool enable, GUIPANEL ignorePanel, bool changeVisibility) {
  if (!enable) blockFrameEvents();
  // Counts with an index and reads the size anew each time, because activating a screen can run
  // code that changes panelsList, which would invalidate iterators. The update loops below do the
  // same.
  for (std::size_t i = 0; i < panelsList.size(); ++i)
    if (panelsList[i]->panelType != ignorePanel) setTakesInput(*panelsList[i], enable, changeVisibility);
}

void GUIPanelsBase::SetRaycastEnabledForTopPanel(bool enable, bool alsoChangeVisibility) {
  if (const auto screen = GetLatestPanel()) setTakesInput(*screen, enable, alsoChangeVisibility);
}

// Reaches all open screens of this type, unlike GetInstance, which returns only the newest.
void GUIPanelsBase::UpdatelGUIPanelData(GUIPANEL panel, GUIPANELUPDATEACTION action) {
  for (std::size_t i = 0; i < panelsList.size(); ++i)
    if (panelsList[i]->panelType == panel) panelsList[i]->updateUI(action);
}

void GUIPanelsBase::UpdateAllGUIPanelsData(GUIPANELUPDATEACTION action) {
  for (std::size_t i = 0; i < panelsList.size(); ++i) panelsList[i]->updateUI(action);
}

Ref<GUIPanelBase> GUIPanelsBase::GetInstance(GUIPANEL panel) const { return topmost(panelsList, panel); }
Ref<GUIPanelBase> GUIPanelsBase::GetInstance(std::int32_t id) const { return topmost(panelsList, id); }

GUIPanelBase* GUIPanelsBase::findByClass(const engine::ClassInfo& type, std::optional<std::int32_t> id) const {
  // Compares the exact class, so a screen of a derived class is not found. Without an id, the
  // newest match is returned.
  for (const Ref<GUIPanelBase>& screen : engine::reversed(panelsList))
    if (&screen->classInfo() == &type && (!id || screen->id == *id)) return screen.get();
  return nullptr;
}

Ref<GUIPanelBase> GUIPanelsBase::GetLatestPanel() const {
  return panelsList.empty() ? Ref<GUIPanelBase>() : panelsList.back();
}

bool GUIPanelsBase::isPanelActiveOrLoading(GUIPANEL panel) const {
  // A request leaves the queue before its load starts and enters panelsList only at the end, so
  // the ongoing load has to be checked separately.
  return isPanelActive(panel) || ongoingPanelLoad == panel ||
         std::ranges::find(panelsToLoadQueue, panel, &QueuedPanel::panel) != panelsToLoadQueue.end();
}

bool GUIPanelsBase::isPanelActiveOrLoading(std::int32_t id) const {
  return isPanelActive(id) || ongoingPanelLoadId == id ||
         std::ranges::find(panelsToLoadQueue, id, &QueuedPanel::id) != panelsToLoadQueue.end();
}

std::int32_t GUIPanelsBase::loadingPanelsCount() const {
  // The comparison adds 1 for the ongoing load: one loading and two queued screens give 3.
  return (ongoingPanelLoad != GUIPANEL::None) + static_cast<std::int32_t>(panelsToLoadQueue.size());
}

// Lists open, loading and queued screens in this order, for example "UiCanvas_Home,
// UiCanvas_Popup(loading)". The text is empty if there are none.
std::string GUIPanelsBase::ActivePanelsDebug() const {
  std::string text;
  const auto add = [&](GUIPANEL panel, std::string_view state) {
    text.append(text.empty() ? "" : ", ").append(engine::nameOf(panel)).append(state);
  };
  for (const Ref<GUIPanelBase>& screen : panelsList) add(screen->panelType, "");
  if (ongoingPanelLoad != GUIPANEL::None) add(ongoingPanelLoad, "(loading)");
  for (const QueuedPanel& queued : panelsToLoadQueue) add(queued.panel, "(queued)");
  return text;
}

}  // namespace Quennet::Base
