/*
 * Turns the phases of one touch into events for the elements under the finger: press, movement,
 * drag, then click or drop. CheckForGraphicsClick does the raycast and hands each element it
 * reaches to sendPointerEvents, which picks press, move or release by the current phase. A
 * PointerEvent lives on between these calls and holds what is pressed and dragged, so the phases
 * of a touch must come in order. The targets written into TouchInfo tell the rest of the input
 * code which object was involved.
 */
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/ui/EventSystem.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/input/InputActions.hpp"
#include "game/framework/input/InputHandlerBase.hpp"
#include "game/ui/events/InputFlagsUiElement.hpp"
#include "game/util/scene/SceneTools.hpp"

// The part of InputHandlerBase that sends pointer events to the elements of the screens.

using engine::Callback;
using engine::EventSystem;
using engine::PointerEvent;
using engine::Ref;
using engine::SceneObject;
using engine::TouchPhase;
using engine::Transform;

namespace Quennet::Input {
namespace {

Ref<Transform> transformOf(const Ref<SceneObject>& object) {
  return object ? Ref<Transform>(object->transform()) : Ref<Transform>();
}

void press(TouchInfo& touch, PointerEvent& event, const Ref<SceneObject>& target) {
  EventSystem& system = *MainBase::DummyEventSystemInstance;
  event.pointerId = touch.touchId;
  event.position = event.pressPosition = touch.currentPos;
  event.button = PointerEvent::Button::Left;
  event.clickPossible = true;
  // A press takes the selection away, unless the select handler found for it is the selected
  // element itself.
  if (EventSystem::handlerOf(target, Callback::onSelect) != system.selected()) system.setSelected({});
  EventSystem::exitAndEnter(event, target);

  event.rawPressTarget = target;
  // The element that takes onPointerDown becomes the press target. If none does, the one that
  // would take the click is used instead, so a release can still click it; targetBegan is then
  // left as it was.
  event.pressTarget = EventSystem::executeUp(target, event, Callback::onPointerDown);
  if (event.pressTarget)
    touch.targetBegan = transformOf(event.pressTarget);
  else
    event.pressTarget = EventSystem::handlerOf(target, Callback::onPointerClick);
  event.dragTarget = EventSystem::handlerOf(target, Callback::onDrag);
  EventSystem::execute(event.dragTarget, event, Callback::onInitializePotentialDrag);
}

void countClicks(const TouchInfo& touch, PointerEvent& event, const Ref<SceneObject>& target, ObjectDragList& list) {
  constexpr double longestPause = 0.3;
  if (target != list.LastSelectedSceneObject) {
    event.clickCount = 1;
    list.ClickCountLastSelectedSceneObject = 0;
  } else if (touch.timeCurrent - list.TimeLastSelectSceneObject < longestPause) {
    event.clickCount = ++list.ClickCountLastSelectedSceneObject;
  } else {
    list.ClickCountLastSelectedSceneObject = 0;
  }
  list.LastSelectedSceneObject = target;
  list.TimeLastSelectSceneObject = touch.timeCurrent;
}

void beginDrag(PointerEvent& event) {
  EventSystem::execute(event.dragTarget, event, Callback::onBeginDrag);
  event.dragging = true;
  // If another element is dragged than was pressed, the press ends here: it gets onPointerUp and
  // can no longer become a click. An element that takes both keeps its press.
  if (event.pressTarget == event.dragTarget) return;
  EventSystem::execute(event.pressTarget, event, Callback::onPointerUp);
  event.clickPossible = false;
  event.pressTarget = event.rawPressTarget = nullptr;
}

void move(TouchInfo& touch, PointerEvent& event, const Ref<SceneObject>& target) {
  event.position = touch.currentPos;
  event.delta = touch.MovedPixelsLast();
  EventSystem::exitAndEnter(event, target);
  if (event.dragTarget) {
    const auto threshold = static_cast<float>(MainBase::DummyEventSystemInstance->dragThreshold());
    // With a threshold of 10, a finger that has moved 10 pixels does not start a drag, and at 11
    // it does. The same event then already sends the first onDrag.
    if (!event.dragging && touch.MovedPixelsTotal() > threshold) beginDrag(event);
    if (event.dragging) EventSystem::execute(event.dragTarget, event, Callback::onDrag);
  }
  const Ref<SceneObject> selectable = EventSystem::handlerOf(target, Callback::onSelect);
  touch.targetMoved = transformOf(selectable ? selectable : target);
}

// Sends a click only if the finger is released over the element that was pressed, and otherwise a
// drop if a drag is running. One release never sends both.
void clickOrDrop(PointerEvent& event, const Ref<SceneObject>& target) {
  const Ref<SceneObject> clicked = EventSystem::handlerOf(target, Callback::onPointerClick);
  if (clicked && clicked == event.pressTarget && event.clickPossible)
    EventSystem::execute(clicked, event, Callback::onPointerClick);
  else if (event.dragging && event.dragTarget)
    EventSystem::executeUp(target, event, Callback::onDrop);
}

void release(TouchInfo& touch, PointerEvent& event, const Ref<SceneObject>& target) {
  event.position = touch.currentPos;
  if (event.pressTarget) touch.targetEnded = transformOf(event.pressTarget);
  EventSystem::execute(event.pressTarget, event, Callback::onPointerUp);
  // A cancelled touch still sends onPointerUp and onEndDrag, so elements can leave their pressed
  // or dragged state, but neither click nor drop.
  if (touch.currentPhase != TouchPhase::Canceled) clickOrDrop(event, target);
  event.clickPossible = false;
  event.pressTarget = event.rawPressTarget = nullptr;

  // The drop has been sent by now, while dragging and dragTarget were still set; clearing them
  // earlier would lose it.
  if (event.dragging) EventSystem::execute(event.dragTarget, event, Callback::onEndDrag);
  event.dragging = false;
  event.dragTarget = nullptr;
  EventSystem::exitAndEnter(event, {});
  event.reset();
}

}  // namespace

bool InputHandlerBase::CheckInputFlag(Ref<SceneObject> object, InputFlags flag) {
  const Ref<InputFlagsUiElement> element = object ? object->getComponent<InputFlagsUiElement>() : nullptr;
  // All bits of `flag` must be set: with a flag of 6, an element whose flags are 4 fails, since 4
  // & 6 is 4.
  return element && (engine::toInt(element->inputFlags) & engine::toInt(flag)) == engine::toInt(flag);
}

void InputHandlerBase::sendPointerEvents(
    TouchInfo& touch, PointerEvent& event, const engine::PointerHit& first, const Ref<SceneObject>& target) {
  switch (touch.currentPhase) {
    case TouchPhase::Began:
      event.raycast = first;
      if (first) press(touch, event, target);
      return countClicks(touch, event, target, dragList);
    case TouchPhase::Moved:
    case TouchPhase::Stationary: return move(touch, event, target);
    case TouchPhase::Ended:
    case TouchPhase::Canceled: return release(touch, event, target);
  }
}

bool InputHandlerBase::CheckForGraphicsClick(TouchInfo& touch) {
  const InputActionsBase& actions = *InputActions::instance;
  const Ref<EventSystem> system = MainBase::DummyEventSystemInstance;
  if (!system || EventSystem::current() != system || !actions.DoGraphicsRaycastsForInput(touch)) return false;

  if (!touch.pointerEventData) touch.pointerEventData.emplace();
  Tools::GraphicsRaycast(MainBase::ActiveCamera, touch.currentPos);
  std::vector<engine::PointerHit>& hits = Tools::GraphicsRaycast_list;
  const engine::PointerHit first = hits.empty() ? engine::PointerHit() : hits.front();
  if (!actions.DoGraphicsRaycastsCheckBeforeInputPhaseCheck(touch, first.object)) return false;

  // Further elements under the finger get the same press, as long as each element lets it through. `hits` is a shared
  // list: a callback may cause another click, which overwrites it.
  std::vector<PointerEvent>& extraEvents = touch.extraPointerEventDatas;
  Ref<SceneObject> target = first.object;
  sendPointerEvents(touch, *touch.pointerEventData, first, target);
  std::size_t reached = 1;
  // Hits A, B and C, with the flag on A and B only, give A the main event, B extraEvents[0] and C
  // extraEvents[1]. C is the last one, even if more hits follow.
  for (; reached < hits.size() && CheckInputFlag(target, InputFlags::AllowMultipleGraphicsClicks); ++reached) {
    target = hits[reached].object;
    if (extraEvents.size() < reached) extraEvents.emplace_back();
    sendPointerEvents(touch, extraEvents[reached - 1], first, target);
  }
  // Also release elements that the finger has left.
  if (touch.currentPhase == TouchPhase::Ended || touch.currentPhase == TouchPhase::Canceled)
    for (; reached <= extraEvents.size(); ++reached) release(touch, extraEvents[reached - 1], {});
  hits.clear();
  // With the same-object rule, the touch counts as over an element only while the last element
  // reached is the one that the press hit first.
  return first && (!DoGraphicsClicksForSameSceneObjectOnly() || touch.pointerEventData->raycast.object == target);
}

}  // namespace Quennet::Input
