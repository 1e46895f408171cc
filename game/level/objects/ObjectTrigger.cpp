/*
 * Tests each entry of `events` against the offset to the player once per frame and starts a
 * separate `fire` routine for every one whose condition holds. One-shot entries move to
 * `disabledEvents` before their routine starts, and `onEnable` puts them back, so the two lists
 * together hold the authored set.
 */
#include "game/level/objects/ObjectTrigger.hpp"

#include "engine/animation/AnimationSteps.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Routine.hpp"
#include "game/level/LevelController.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/util/collections/ListExtensions.hpp"

#include <cmath>

COMPONENT(ObjectTrigger, engine::Behaviour);
OPERATION(ObjectTrigger, InvokeEvent);

namespace {

bool runGoesOn() { return LevelController::instance && !LevelController::instance->runEndedCalled; }

bool conditionHolds(const ObjectTrigger::EventInfo& event, const engine::Vector3& toPlayer) {
  using Condition = ObjectTrigger::EventCondition;
  switch (event.condition) {
    case Condition::PlayerDistanceSmallerThan: return toPlayer.length() < event.eventParams;
    // Ignores side and height: with a parameter of 20, a player 15 metres before the object
    // counts, and so does one 15 metres behind it.
    case Condition::PlayerDistanceZSmallerThan: return std::abs(toPlayer.z) < event.eventParams;
    case Condition::PlayerDistanceZXSmallerThan: return std::hypot(toPlayer.x, toPlayer.z) < event.eventParams;
    default: return false;
  }
}

}  // namespace

void ObjectTrigger::onEnable() {
  events.insert(events.end(), disabledEvents.begin(), disabledEvents.end());
  disabledEvents.clear();
}

void ObjectTrigger::onFrame() {
  if (!runGoesOn() || !LevelController::instance->MainCharacterController_) return;
  const engine::Vector3 toPlayer =
      LevelController::instance->MainCharacterController_->transform().position() - transform().position();
  // Runs from the back because `erase` shifts only the entries after `i`, which have been tested
  // already.
  for (auto i = std::ssize(events) - 1; i >= 0; --i) {
    if (!conditionHolds(events[i], toPlayer)) continue;
    // A copy, since the erase below would leave a reference pointing at another entry or past the
    // end.
    const EventInfo event = events[i];
    if (event.removeEventOnTrigger) {
      disabledEvents.push_back(event);
      events.erase(events.begin() + i);
    }
    startRoutine(fire(event));
  }
}

engine::Routine ObjectTrigger::fire(EventInfo event) {
  co_await engine::seconds(event.delay);
  // The run may have ended during the delay, so the test made in `onFrame` has to be repeated.
  if (!runGoesOn()) co_return;
  const auto call = [&event] {
    for (const engine::SignalCall& one : event.onTrigger)
      if (one.target) engine::callOperation(*one.target, one.operation, one.number, one.text);
  };
  if (!event.sfxClips.empty()) AudioSystem::instance->playEffectClip(ListExtensions::GetRandom(event.sfxClips), false);
  call();
  for (const Quennet::Input::ID id : event.onTriggerEvents) InvokeEvent(id);
  call();
}

void ObjectTrigger::InvokeEvent(Quennet::Input::ID id) {
  EventHandlerBase::_instance->DefaultBehaviour(id, name(), object());
}
