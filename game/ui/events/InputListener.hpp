#pragma once

#include "engine/ui/RectTransform.hpp"
#include "game/ui/events/InputFlagsUiElement.hpp"
#include "game/ui/events/InputId.hpp"

#include <string>

namespace Quennet::Base {

// On every button: calls an operation when it is clicked, or pressed if its flags say so. As it is made it sends
// `arg2` and `arg1` to the switchboard.
class InputListener : public InputFlagsUiElement {
public:
  engine::Ref<engine::SceneObject> target;         // none: the main behaviour's
  engine::Ref<engine::SceneObject> replaceTarget;  // sent in place of its own object
  std::string componentName = "EventHandler";
  std::string methodName = "eventReceivedTarget";
  std::string arg1;
  Quennet::Input::ID arg2{};
  bool muteClickAudio = false;
  bool isButton = false;  // gives way under the finger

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
  // Calls the target's operation with these. False when there is none, which is logged.
  bool send(Quennet::Input::ID id, const std::string& argument);

private:
  void handlePointer(engine::PointerEvent& event);

  bool buttonPressed = false;    // moves
  bool buttonIsPressed = false;  // lies under a finger
  engine::Vector2 pressedPosition;
  engine::Vector2 defaultPosition;
  engine::Ref<engine::RectTransform> myRectTransform;
};

}  // namespace Quennet::Base

using Quennet::Base::InputListener;
