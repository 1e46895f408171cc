/*
 * Turns touches on an element into a call by name. A press or click that `inputFlags` lets through
 * goes to `handlePointer`, which drops it if the shared counter in InputHandlerBase is above 0,
 * and otherwise has `send` find the component and operation and call it. Separately, a press
 * starts a small downward movement that `onFrame` continues until release or disabling puts the
 * button back.
 */
#include "game/ui/events/InputListener.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Scenes.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/PointerEvent.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/input/InputHandlerBase.hpp"
#include "game/util/Tools.hpp"
#include "game/util/scene/SceneTools.hpp"

namespace Quennet::Base {

COMPONENT(InputListener, InputFlagsUiElement);

void InputListener::SetArgs(std::string argument, Quennet::Input::ID id) {
  arg1 = std::move(argument);
  arg2 = id;
}

void InputListener::onStart() {
  // A target that is already set is kept. If both lookups fail it stays null, and `send` logs that
  // on use.
  if (!target) target = MainBase::instance ? &MainBase::instance->object() : engine::Scenes::findByTag("Main");
}

// --- the movement of a pressed button

void InputListener::onPointerDown(engine::PointerEvent& event) {
  // While `buttonPressed` is set the button is displaced; saving its position again would make the
  // lowered place the default.
  if (isButton && !buttonPressed) {
    myRectTransform = getComponent<engine::RectTransform>();
    if (myRectTransform) {
      buttonPressed = buttonIsPressed = true;
      defaultPosition = myRectTransform->anchoredPosition();
      // A button 150 high moves down by 10.
      pressedPosition = defaultPosition - engine::Vector2(0, myRectTransform->height() / 15);
    }
  }
  if (Tools::flagCheck(inputFlags, InputFlags::OnPointerDownCallEvent)) handlePointer(event);
}

void InputListener::onPointerUp(engine::PointerEvent&) { buttonIsPressed = false; }

// The button may be hidden while it is pressed. It then gets no onPointerUp.
void InputListener::onDisable() {
  if (buttonPressed) myRectTransform->setAnchoredPosition(defaultPosition);
  buttonPressed = buttonIsPressed = false;
}

void InputListener::onFrame() {
  if (!buttonPressed) return;
  if (buttonIsPressed) {
    // At 60 frames per second this covers a third of the remaining distance. From 0.05 seconds on
    // the clamp gives 1, so a slow frame can't overshoot.
    const float step = engine::clamp01(engine::Time::frameTime() * 20);
    const engine::Vector2 position = myRectTransform->anchoredPosition();
    myRectTransform->setAnchoredPosition(position + (pressedPosition - position) * step);
  } else {
    myRectTransform->setAnchoredPosition(defaultPosition);
    buttonPressed = false;
  }
}

// --- sending the event

void InputListener::onPointerClick(engine::PointerEvent& event) {
  // Flags 0, 1 and 3 send on a click, 2 doesn't. With 3, one tap can send on the press and again
  // on the click.
  const bool onlyDown = Tools::flagCheck(inputFlags, InputFlags::OnPointerDownCallEvent) &&
                        !Tools::flagCheck(inputFlags, InputFlags::OnPointerClickCallEvent);
  if (!onlyDown) handlePointer(event);
}

void InputListener::handlePointer(engine::PointerEvent& event) {
  if (const auto input = InputHandlerBase::instance) {
    if (input->inputUsedForFrame > 0) return;
    ++input->inputUsedForFrame;
  }
  // The counter stays raised even if `send` fails, but the event is marked as used only after a
  // successful call.
  if (send(arg2, arg1)) event.use();
}

bool InputListener::send(Quennet::Input::ID id, const std::string& text) {
  const engine::Ref<engine::SceneObject> self = object();
  if (!target || componentName.empty() || methodName.empty()) {
    Log::WriteError("target, component or method null. '" + componentName + "' method '" + methodName + "' path " +
                    Tools::getFullPath(self));
    return false;
  }
  const engine::ClassInfo* const type = engine::ClassInfo::find(componentName);
  engine::Component* const component = type ? target->findComponent(*type) : nullptr;
  if (!component) {
    Log::WriteError("component " + componentName + " not found");
    return false;
  }
  const engine::Operation* const method = component->classInfo().findOperation(methodName);
  if (!method) {
    Log::WriteError("method is null. " + methodName + " path " + Tools::getFullPath(self));
    return false;
  }

  engine::OperationArgument arguments[engine::Operation::maxParameters];
  for (int i = 0; i < method->parameterCount; ++i) {
    engine::OperationArgument& argument = arguments[i];
    // With `text` "3" and the id Button_Pause, an enumeration parameter gets the integer 4 and any
    // other kind gets 3. Text that is not a number gives 0.
    argument.integer = method->parameters[i] == engine::Operation::Parameter::Enumeration
                           ? engine::toInt(id)
                           : Tools::parseInt(text).value_or(0);
    argument.number = Tools::parseFloat(text).value_or(0);
    argument.text = text;
    argument.object = replaceTarget ? replaceTarget : self;
  }
  method->call(*component, arguments);
  return true;
}

}  // namespace Quennet::Base
