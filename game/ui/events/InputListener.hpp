#pragma once

#include "engine/ui/RectTransform.hpp"
#include "game/ui/events/InputFlagsUiElement.hpp"
#include "game/ui/events/InputId.hpp"

#include <string>

namespace Quennet::Base {

// On every button: calls an operation of a component when the button is clicked or, depending on `inputFlags`, when it
// is pressed. By default this sends the event `arg2` with the argument `arg1` to EventHandler.
class InputListener : public InputFlagsUiElement {
public:
  engine::Ref<engine::SceneObject> target;         // null: the object of MainBase
  engine::Ref<engine::SceneObject> replaceTarget;  // sent instead of this object
  std::string componentName = "EventHandler";
  std::string methodName = "eventReceivedTarget";
  std::string arg1;
  Quennet::Input::ID arg2{};
  bool muteClickAudio = false;
  bool isButton = false;  // moves down while it is pressed

  void SetArgs(std::string argument, Quennet::Input::ID id);
  void SetArg1(std::string argument) { arg1 = std::move(argument); }
  void SetArg2(Quennet::Input::ID id) { arg2 = id; }

  void onStart() override;
  void onFrame() override;
  void onDisable() override;
  void onPointerDown(engine::PointerEvent& event) override;
  void onPointerUp(engine::PointerEvent& event) override;
  void onPointerClick(engine::PointerEvent& event) override;

  FIELDS(target, replaceTarget, componentName, methodName, arg1, arg2, muteClickAudio, isButton)

protected:
  // Calls the operation of the target with this event. If there is no such operation, logs an error and returns false.
  bool send(Quennet::Input::ID id, const std::string& argument);

private:
  void handlePointer(engine::PointerEvent& event);

  bool buttonPressed = false;    // the button is not in its normal position
  bool buttonIsPressed = false;  // a finger is pressing the button
  engine::Vector2 pressedPosition;
  engine::Vector2 defaultPosition;
  engine::Ref<engine::RectTransform> myRectTransform;
};

}  // namespace Quennet::Base

using Quennet::Base::InputListener;
