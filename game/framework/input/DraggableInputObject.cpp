/*
 * Lets a finger drag an object of the user interface, or a copy of it, and drop it on an
 * InputListener. PointerDown only notes the touch; onFrame then looks it up in the InputHandler,
 * starts the drag at the first movement and follows the finger. Release, loss of the touch, loss
 * of focus and disabling all end in StopDragging, but only a release can lead to a drop. drop
 * sends the event of the listeners found under the finger, or a substitute if there are none.
 */
#include "game/framework/input/DraggableInputObject.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/EventSystem.hpp"
#include "engine/ui/Image.hpp"
#include "game/framework/input/InputHandler.hpp"

COMPONENT(DraggableInputObject, InputListener);

void DraggableInputObject::SetDragStartedArgs(std::string argument, Quennet::Input::ID id) {
  dragStartedArg = std::move(argument);
  dragStartedEvent = id;
}

void DraggableInputObject::SetListenerNotFoundArgs(std::string argument, Quennet::Input::ID id) {
  listenerNotFoundArg = std::move(argument);
  listenerNotFoundEvent = id;
}

void DraggableInputObject::onStart() {
  InputListener::onStart();
  if (!mainImage) mainImage = getComponent<engine::Image>();
  if (!parentGraphicRaycaster) parentGraphicRaycaster = getComponentInParents<engine::GraphicRaycaster>();
  if (useCenteredCopy && parentGraphicRaycaster) makeCenteredCopy();
}

void DraggableInputObject::makeCenteredCopy() {
  const auto copy = engine::SceneObject::create(name() + " copy", parentGraphicRaycaster->transform());
  // Stays hidden until StartDragging shows it.
  copy->setActive(false);
  const auto image = copy->addComponent<engine::Image>();
  // The copy lies under the finger and would otherwise catch the hits meant for the objects below
  // it.
  image->setRaycastTarget(false);
  if (mainImage) {
    image->setSprite(mainImage->sprite());
    image->setColor(mainImage->color());
    image->setPreserveAspect(mainImage->preserveAspect());
  }
  centeredCopy = copy->getComponent<engine::RectTransform>();
  // Size and scale come from the image if there is one, since it can sit on another object than
  // this component.
  const auto shape =
      mainImage ? mainImage->getComponent<engine::RectTransform>() : getComponent<engine::RectTransform>();
  centeredCopy->setSize(shape->size());
  centeredCopy->setLocalScale(shape->localScale());
}

void DraggableInputObject::onDestroy() {
  // The copy is a child of the raycaster's object and not of this one, so it would remain if it
  // were not destroyed here.
  if (centeredCopy) engine::destroy(engine::Ref(&centeredCopy->object()));
}

// --- following the finger

void DraggableInputObject::PointerDown(const engine::PointerEvent& event) {
  pointerDown = true;
  touchID = event.pointerId;
  origPos = transform().position();
}

void DraggableInputObject::onPointerUp(engine::PointerEvent&) {
  const Quennet::Input::TouchInfo* const touch = InputHandler::instance->dragList.FindWithId(touchID);
  // A touch that is cancelled or no longer listed ends the drag without a drop.
  StopDragging(touch && touch->currentPhase != engine::TouchPhase::Canceled);
}

void DraggableInputObject::onPointerClick(engine::PointerEvent& event) {
  if (allowClicks && !followingInput) InputListener::onPointerClick(event);
}

void DraggableInputObject::onDisable() {
  InputListener::onDisable();
  StopDragging(false);
}

void DraggableInputObject::onFocus(bool focused) {
  if (!focused) StopDragging(false);
}

void DraggableInputObject::onFrame() {
  if (!pointerDown) return;
  const Quennet::Input::TouchInfo* const touch = InputHandler::instance->dragList.FindWithId(touchID);
  if (!touch || !allowDrag) return StopDragging(false);
  // Kept in a field because drop needs the position after the finger has left.
  lastDragPos = touch->currentPos;
  // A finger that rests does not start a drag; until it moves, this remains a press.
  if (followingInput)
    (centeredCopy ? *centeredCopy : transform()).setPosition(lastDragPos);
  else if (touch->pointerEventData && touch->pointerEventData->isMoving())
    StartDragging();
}

void DraggableInputObject::StartDragging() {
  followingInput = true;
  if (dragStartedEvent != Quennet::Input::ID::None) send(dragStartedEvent, dragStartedArg);
  if (!centeredCopy) return;
  centeredCopy->setPosition(lastDragPos);
  centeredCopy->object().setActive(true);
}

void DraggableInputObject::StopDragging(bool allowRaycast) {
  // Both flags are cleared before anything else happens. If an event sent by drop disables this
  // object, the call from onDisable finds no drag and returns.
  const bool wasDragged = std::exchange(followingInput, false);
  pointerDown = false;
  if (!wasDragged) return;
  // The object is put back and the copy hidden before drop looks for what lies under the finger.
  if (returnToOriginalPosition) transform().setPosition(origPos);
  if (centeredCopy) centeredCopy->object().setActive(false);
  if (allowRaycast) drop();
}

void DraggableInputObject::drop() {
  engine::PointerEvent event;
  event.position = lastDragPos;
  std::vector<engine::PointerHit> hits;
  // Without a raycaster the list stays empty, which counts as no listener found.
  if (parentGraphicRaycaster) engine::EventSystem::raycast(*parentGraphicRaycaster, event, hits);
  bool found = false;
  for (const engine::PointerHit& hit : hits) {
    const auto listener = hit ? hit.object->getComponent<InputListener>() : nullptr;
    // The target must wait for the event set in listenerTargetEvent; this object itself does not
    // count.
    if (!listener || !listener->enabled() || listener == this || listener->arg2 != listenerTargetEvent) continue;
    // The search goes on after a match, so two suitable listeners on top of each other both have
    // their event sent.
    send(listener->arg2, listener->arg1);
    found = true;
  }
  if (!found && listenerNotFoundEvent != Quennet::Input::ID::None) send(listenerNotFoundEvent, listenerNotFoundArg);
}
