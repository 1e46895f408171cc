/*
 * Tells drags from clicks by a flag that onDrag raises and onEndDrag lowers. A click is swallowed
 * only if it arrives before onEndDrag.
 */
#include "game/ui/widgets/DraggableButton.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/PointerEvent.hpp"

COMPONENT(DraggableButton, engine::Button);

void DraggableButton::onPointerClick(engine::PointerEvent& event) {
  if (!isDragged) Button::onPointerClick(event);
}

void DraggableButton::onDrag(engine::PointerEvent& event) {
  isDragged = true;
  OnDragged.send(event.delta);
}

void DraggableButton::onEndDrag(engine::PointerEvent&) {
  isDragged = false;
  OnDragEnded.send();
}
