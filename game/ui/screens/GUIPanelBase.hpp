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

// What happens to the screens below when a screen opens or closes.
ENUM(
    PanelInteraction, std::int32_t, None, HideOthersWhileVisible, HideOthersAndSwitchToScreenSpace, SwitchToScreenSpace)
// How the screen reacts to a request to close it.
ENUM(GUIPanel_CloseAction, std::uint8_t, Close, DontClose, DontCloseDisableRaycast)
ENUM(GUIPANELUPDATEACTION, std::uint8_t, None, Everything, Currency, OnlineStatus, AdAvailibity, Notification)
ENUM(GuiPanelFlags, std::int32_t, None, HealthCheck_IgnoreBadPanelType, HealthCheck_IgnoreBadPath, Dummy = 1073741824)

// The arguments of a screen. Some screens have a static function GetArgs that creates the list.
using PanelArgs = std::vector<std::any>;
// Returns the argument at `index`, or `missing` if the list is too short or the argument has another type.
template <class T> T panelArg(const PanelArgs& args, std::size_t index, T missing = {}) {
  const T* const value = index < args.size() ? std::any_cast<T>(&args[index]) : nullptr;
  return value ? *value : missing;
}

// Assets that are loaded before the screen opens.
using LinkedLoads = std::vector<std::shared_ptr<AsyncLoad>>;

// The component on the root of every screen's template. GUIPanelsBase opens and closes the screens. Buttons send
// events, and EventTable.cpp calls operations of the screens, which their .cpp files list with OPERATION.
class GUIPanelBase : public engine::Behaviour {
public:
  GUIPANEL panelType{};
  bool dialogPanel = false;  // opens above the other screens instead of replacing them
  GUIPanel_CloseAction CloseAction{};
  engine::Ref<engine::RectTransform> ResizableContent;  // fitted to the aspect ratio and the safe area of the display
  std::vector<engine::Ref<engine::Transform>> ScaleWithScreenSizeChange;  // get smaller together with ResizableContent
  engine::Vector3 startPos;
  bool addPanelCloser = false;  // a tap outside the content acts like the back key
  // The screen closes by itself: the manager neither plays its close animation nor destroys it.
  bool ignoreAnimationHelper = false;
  bool rayCastAlwaysEnabled = false;
  engine::Ref<InputListener> closeButton;
  engine::Ref<engine::Transform> linkedItem;  // the object for which the screen was opened
  PanelInteraction panelInteraction{};
  bool disableInputsWhenOpened = false;  // for a short time, so that nobody presses a button that has just appeared
  engine::Ref<engine::Transform> darkening;
  float overrideInputDisableDelay = -1;  // seconds; below 0: the default time
  GuiPanelFlags guiPanelFlags{};
  std::int32_t id = 0;  // each screen that opens gets the next number
  engine::Ref<engine::Transform> myTransform;
  engine::Ref<engine::GraphicRaycaster> myGraphicRaycaster;

  // Called once, before the screen is shown.
  virtual void init(const PanelArgs& /*args*/, const LinkedLoads& /*linkedLoads*/) {}
  virtual void show() {}
  virtual void updateUI(GUIPANELUPDATEACTION) {}
  // Called before the close animation.
  virtual void closing() {}
  // Not called when the application quits or restarts.
  virtual void destroyed() {}
  virtual void animatorEventFinished() {}
  virtual void closeButton_Clicked() {}
  virtual void close_handleDestroyBackground(bool /*destroyBackground*/) {}

  void Close(bool closeImmediate = false, bool destroyBackground = false);
  // For GUIPanelsBase: closes the screen whatever its CloseAction is.
  void CloseInternal(bool closeImmediate, bool destroyBackground);
  // Call this when the close animation has ended.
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

// The backgrounds of the menu screens. The name is also that of the template.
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

// The base class of all screens. It is also used itself, for screens that have only buttons.
class GUIPanel : public GUIPanelBase {
public:
  GUIBACKGROUND panelBackground{};
  // Keeps the background when the screen closes, unless `destroyBackgroundOnClose` is set.
  bool manualBackgroundClose = false;
  bool destroyBackgroundOnClose = false;  // set by the request to close

  void close_handleDestroyBackground(bool destroyBackground) override { destroyBackgroundOnClose = destroyBackground; }

  FIELDS(panelBackground, manualBackgroundClose, destroyBackgroundOnClose)
};
