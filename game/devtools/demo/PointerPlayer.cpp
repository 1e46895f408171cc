/*
 * Turns the first touch of a frame into the callbacks of a pointer. Each frame brings position and
 * hit in `event_` up to date, reports what the pointer enters and leaves, and then acts on the
 * phase of the touch. A press chooses the targets, a move may turn into a drag, and a release ends
 * both and clears the event. `event_` carries the targets from frame to frame, so move and release
 * build on the press before them.
 */
#include "game/devtools/demo/PointerPlayer.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/EventSystem.hpp"
#include "engine/ui/Touches.hpp"

namespace devtools {

using namespace engine;

void PointerPlayer::onFrame() {
  if (touches().empty()) return;
  const TouchEvent& touch = touches().front();
  // Kept before the position is overwritten, because move() needs it for the delta.
  const Vector2 before = event_.position;
  event_.position = touch.position;
  EventSystem::raycastAll(event_, hits_);
  event_.raycast = hits_.empty() ? PointerHit() : hits_.front();
  EventSystem::exitAndEnter(event_, event_.raycast.object);
  switch (touch.phase) {
    case TouchPhase::Began: return press();
    case TouchPhase::Moved: return move(before);
    case TouchPhase::Stationary: return;
    case TouchPhase::Ended: return release(true);
    case TouchPhase::Canceled: return release(false);
  }
}

void PointerPlayer::press() {
  const Ref<SceneObject> target = event_.raycast.object;
  event_.pressPosition = event_.position;
  event_.clickPossible = true;
  event_.rawPressTarget = target;
  event_.pressTarget = EventSystem::executeUp(target, event_, Callback::onPointerDown);
  // If nothing took the press, the object that handles clicks becomes the target, so that
  // release() can still match it.
  if (!event_.pressTarget) event_.pressTarget = EventSystem::handlerOf(target, Callback::onPointerClick);
  event_.dragTarget = EventSystem::handlerOf(target, Callback::onDrag);
  EventSystem::execute(event_.dragTarget, event_, Callback::onInitializePotentialDrag);
}

void PointerPlayer::move(Vector2 from) {
  event_.delta = event_.position - from;
  if (!event_.dragTarget) return;
  const Ref<EventSystem> system = EventSystem::current();
  const auto threshold = static_cast<float>(system ? system->dragThreshold() : 10);
  // Measured from the place of the press, not from the last frame, so slow movement adds up, too.
  if (!event_.dragging && (event_.position - event_.pressPosition).length() > threshold) {
    event_.dragging = true;
    EventSystem::execute(event_.dragTarget, event_, Callback::onBeginDrag);
    if (event_.pressTarget != event_.dragTarget) {  // a drag that began on a button is no click
      EventSystem::execute(event_.pressTarget, event_, Callback::onPointerUp);
      event_.clickPossible = false;
      // This object has had its onPointerUp; release() must not find it as the target again.
      event_.pressTarget = nullptr;
    }
  }
  if (event_.dragging) EventSystem::execute(event_.dragTarget, event_, Callback::onDrag);
}

void PointerPlayer::release(bool clicks) {
  EventSystem::execute(event_.pressTarget, event_, Callback::onPointerUp);
  const Ref<SceneObject> clicked = EventSystem::handlerOf(event_.raycast.object, Callback::onPointerClick);
  // A click needs the finger to end over the same handler that was pressed. A cancelled touch
  // never clicks.
  if (clicks && event_.clickPossible && clicked && clicked == event_.pressTarget)
    EventSystem::execute(clicked, event_, Callback::onPointerClick);
  if (event_.dragging) EventSystem::execute(event_.dragTarget, event_, Callback::onEndDrag);
  EventSystem::exitAndEnter(event_, {});
  // Clears the targets and the drag, so that the next press starts afresh.
  event_ = {};
}

COMPONENT(PointerPlayer, Behaviour);

}  // namespace devtools
