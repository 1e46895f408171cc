#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/ui/screens/GUIPANEL.hpp"

#include <any>
#include <memory>
#include <string>
#include <vector>

class AsyncLoad;

namespace engine {
class GraphicRaycaster;
}

namespace Quennet::Base {

class InputListener;

// What opening or closing a screen does to the screens below it.
ENUM(
    PanelInteraction, std::int32_t, None, HideOthersWhileVisible, HideOthersAndSwitchToScreenSpace, SwitchToScreenSpace)
// What a request to close does to the screen.
ENUM(GUIPanel_CloseAction, std::uint8_t, Close, DontClose, DontCloseDisableRaycast)
ENUM(GUIPANELUPDATEACTION, std::uint8_t, None, Everything, Currency, OnlineStatus, AdAvailibity, Notification)
ENUM(GuiPanelFlags, std::int32_t, None, HealthCheck_IgnoreBadPanelType, HealthCheck_IgnoreBadPath, Dummy = 1073741824)

// What a screen is opened with. Each screen says which values it takes, in a static GetArgs that makes the list.
using PanelArgs = std::vector<std::any>;
// `missing` when the list is shorter or holds something else there.
template <class T> T panelArg(const PanelArgs& args, std::size_t index, T missing = {}) {
  const T* const value = index < args.size() ? std::any_cast<T>(&args[index]) : nullptr;
  return value ? *value : missing;
}

// Assets that are there before the screen opens.
using LinkedLoads = std::vector<std::shared_ptr<AsyncLoad>>;

// On the root of every screen's template. The screen manager opens and closes it; see GUIPanelsBase. Buttons reach a
// screen through the switchboard, which calls what the screen's .cpp lists with OPERATION.
class GUIPanelBase : public engine::Behaviour {
public:
  GUIPANEL panelType{};
  bool dialogPanel = false;  // opens over the others instead of replacing them
  GUIPanel_CloseAction CloseAction{};
  engine::Ref<engine::RectTransform> ResizableContent;  // fitted to the screen's proportions and safe area
  std::vector<engine::Ref<engine::Transform>> ScaleWithScreenSizeChange;  // shrink with it
  engine::Vector3 startPos;
  bool addPanelCloser = false;         // a tap beside the content is the back key
  bool ignoreAnimationHelper = false;  // ends itself: the manager neither plays its close animation nor destroys it
  bool rayCastAlwaysEnabled = false;
  engine::Ref<InputListener> closeButton;
  engine::Ref<engine::Transform> linkedItem;  // what it was opened for
  PanelInteraction panelInteraction{};
  bool disableInputsWhenOpened = false;  // for a moment, so that nobody presses what has just appeared
  engine::Ref<engine::Transform> darkening;
  float overrideInputDisableDelay = -1;  // seconds; below 0 the usual ones
  GuiPanelFlags guiPanelFlags{};
  std::int32_t id = 0;  // counts up with every screen that is opened
  engine::Ref<engine::Transform> myTransform;
  engine::Ref<engine::GraphicRaycaster> myGraphicRaycaster;

  // Once, before it shows.
  virtual void init(const PanelArgs& /*args*/, const LinkedLoads& /*linkedLoads*/) {}
  virtual void show() {}
  virtual void updateUI(GUIPANELUPDATEACTION) {}
  // Its close animation is about to begin.
  virtual void closing() {}
  // Not when the application quits or restarts.
  virtual void destroyed() {}
  virtual void animatorEventFinished() {}
  virtual void closeButton_Clicked() {}
  virtual void close_handleDestroyBackground(bool /*destroyBackground*/) {}

  void Close(bool closeImmediate = false, bool destroyBackground = false);
  // For the manager: closes it whatever its CloseAction.
  void CloseInternal(bool closeImmediate, bool destroyBackground);
  // The close animation has ended.
  void AnimatorEventCall();
  bool isClosing() const { return closingBegan; }
  GUIPanel_CloseAction GetCloseAction() const { return CloseAction; }
  void SetCloseAction(GUIPanel_CloseAction action) { CloseAction = action; }
  void SetGraphicRaycasterEnabled(bool enabled);
  bool CheckFlag(std::int32_t flag) const { return (engine::toInt(guiPanelFlags) & flag) == flag; }

  void onCreate() override;
  void onDestroy() override;

  FIELDS(panelType,
      dialogPanel,
      CloseAction,
      ResizableContent,
      ScaleWithScreenSizeChange,
      startPos,
      addPanelCloser,
      ignoreAnimationHelper,
      rayCastAlwaysEnabled,
      closeButton,
      panelInteraction,
      disableInputsWhenOpened,
      darkening,
      overrideInputDisableDelay,
      guiPanelFlags)

private:
  bool closingBegan = false;
};

}  // namespace Quennet::Base

namespace Enums {

// What fills the menu behind the screens. The name is also the name of its template.
ENUM(GUIBACKGROUND,
    std::uint8_t,
    None,
    UIBackground_Default,
    UIBackground_BlueTint,
    UIBackground_SolidLightBlue,
    UIBackground_PurpleTint,
    UIBackground_GreenTint,
    UIBackground_BlueGlow,
    UIBackground_Animate)

}  // namespace Enums

using Enums::GUIBACKGROUND;
using Quennet::Base::GUIPanel_CloseAction;
using Quennet::Base::GUIPanelBase;
using Quennet::Base::GuiPanelFlags;
using Quennet::Base::GUIPANELUPDATEACTION;
using Quennet::Base::LinkedLoads;
using Quennet::Base::panelArg;
using Quennet::Base::PanelArgs;
using Quennet::Base::PanelInteraction;

// The base of every screen of the game; by itself a screen that only has buttons.
class GUIPanel : public GUIPanelBase {
public:
  GUIBACKGROUND panelBackground{};
  bool manualBackgroundClose = false;     // its background stays when it closes, unless the close asks for more
  bool destroyBackgroundOnClose = false;  // the close has asked

  void close_handleDestroyBackground(bool destroyBackground) override { destroyBackgroundOnClose = destroyBackground; }

  FIELDS(panelBackground, manualBackgroundClose, destroyBackgroundOnClose)
};
