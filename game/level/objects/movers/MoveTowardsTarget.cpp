/*
 * Flies a lane object to its target in a coroutine that advances once per frame. Each `Perform`
 * method can start one of three flights; `link` turns the colliders off, the loop moves the
 * transform, and `finish` snaps it to the target, tries to collect the object and cleans up. A
 * flight can be cut short during any wait, so it tests its transform each time it resumes.
 * `cleaned` lets the cleanup run once per flight, and `start` clears it for the next one.
 */
#include "game/level/objects/movers/MoveTowardsTarget.hpp"

#include "engine/scene/Transform.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/MovementController.hpp"
#include "game/util/gameplay/GameUtil.hpp"
#include "game/util/scene/SceneTools.hpp"
#include "game/util/text/ValueText.hpp"

#include <utility>

namespace {

// Adds the arc of a runner's jump, but higher, to a flight.
class Hop {
public:
  // The modifier scales the whole arc: with a JumpHeight of 2 and a modifier of 1, the curve is
  // multiplied by 3.
  Hop(float heightModifier, float duration)
      : height(1.5f * settings().JumpHeight * heightModifier),
        duration(duration) {}

  static const BasicRunnerSettings& settings() { return ResLoadBase::_instance->GeneralConfigs->BasicRunnerSettings; }

  // Returns the change of height in this step.
  float step(float deltaTime) {
    if (progress >= 1) return 0;
    // Only the difference from the previous height is returned, so the caller can add the hop to a
    // position that other movement changes too. With a height of 3 and curve values of 0, 0.5 and
    // 0.8, the steps are 0, 1.5 and 0.9.
    const float before = std::exchange(reached, height * settings().JumpCurve.evaluate(progress));
    progress += deltaTime / duration;
    return reached - before;
  }

  float progress = 0;

private:
  float height, duration, reached = 0;
};

std::string flightReport(float progress, const engine::Vector3& at, const engine::Vector3& target, float speed) {
  return " progress " + toText(progress) + " myPos " + toText(at) + " targetPos " + toText(target) + " speed " +
         toText(speed);
}

// Logs no error if the player has jumped or teleported ahead or fallen into a hole, because then the object cannot
// reach the player.
void reportLostChase(const std::string& report) {
  const LevelController& level = *LevelController::instance;
  const double sinceSuperHero = engine::Time::time() - level.timeLastInSuperHero;
  const double sinceTeleport = engine::Time::time() - level.timeLastTeleport;
  const auto state = level.MainCharacterController_->MyState;
  const bool fell = state == MainCharacterController::CharacterState::Dead &&
                    level.reasonOfDeath == LevelController::ReasonOfDeath_Hole;
  // A jump or teleport 4 seconds ago suppresses the report, one 12 seconds ago does not.
  if (sinceSuperHero < 10 || sinceTeleport < 10 || fell) return;
  Log::WriteError(report + " sinceSuperHero " + std::to_string(sinceSuperHero) + " sinceTeleport " +
                  std::to_string(sinceTeleport) + " charState " + engine::nameOf(state) + " reasonOfDeath " +
                  level.reasonOfDeath);
}

}  // namespace

void MoveTowardsTarget::PerformMoveTowardsInParabola(
    const engine::Vector3& target, float speed, float arcHeight, engine::Ref<LaneObject> laneObject) {
  if (isMovingTowardsTarget()) return;
  link(laneObject);
  start(parabola(shared_from_this(), target, speed, arcHeight));
}

// The target and the object's own transform must both exist at this point, because they are read
// before the flight makes its first check.
void MoveTowardsTarget::PerformMoveTowardsTarget(engine::Ref<engine::Transform> target, float speed) {
  if (isMovingTowardsTarget()) return;
  if (target->position().z > myTransform->position().z) return HandleDestroyComponent();
  start(chase(shared_from_this(), target, speed));
}

void MoveTowardsTarget::PerformMoveTowardsTarget(const engine::Vector3& target, float speed, float jumpHeightModifier) {
  if (!isMovingTowardsTarget()) start(accelerate(shared_from_this(), target, speed, jumpHeightModifier));
}

void MoveTowardsTarget::start(engine::Routine flight) {
  // Must be cleared before the flight runs: a reused mover still has the flag set from its last
  // cleanup, and `goesOn` would end the new flight at once.
  cleaned = false;
  moveTowards = engine::Scheduler::shared().start(std::move(flight));
}

engine::Routine MoveTowardsTarget::parabola(Self, engine::Vector3 target, float speed, float arcHeight) {
  co_await engine::nextFrame;
  if (!exists()) co_return;
  const engine::Vector3 from = myTransform->position();
  // Based on the straight line, so `arcHeight` does not change the flight time: 30 metres at speed
  // 15 take 2 seconds. If the object is already at the target, the duration is 0 and the loop is
  // skipped, which also avoids dividing by it.
  const float duration = engine::distance(from, target) / speed;
  for (float time = engine::Time::frameTime(); time < duration; time += engine::Time::frameTime()) {
    const float t = time / duration;
    myTransform->setPosition(GameUtil::Parabola(from, target, arcHeight, t));
    if (time >= MaxFlyDuration) {
      Log::WriteError("ParabolaMovement did not reach end " + Tools::getFullPath(myTransform) +
                      flightReport(t, myTransform->position(), target, speed) + " arcHeight " + toText(arcHeight));
      break;
    }
    // Growth starts near 0.3 and is complete at t = 0.7; at t = 0.2 the scale is 0.5. Objects
    // already at full size are left alone.
    if (myTransform->localScale().x < 1) myTransform->setLocalScale(engine::Vector3::one * std::min(t + 0.3f, 1.0f));
    if (hasArrived(target)) break;
    co_await engine::nextFrame;
    // Tests only the transform, so unlike the other two flights this one continues while the
    // object is inactive.
    if (!exists()) co_return;
  }
  finish(target);
}

engine::Routine MoveTowardsTarget::chase(Self, engine::Ref<engine::Transform> target, float speed) {
  engine::Vector3 goal = target->position();
  co_await engine::nextFrame;
  if (!goesOn()) co_return;
  link(myTransform->getComponent<LaneObject>());
  // The hop's length does not depend on how far away the target is: a JumpDistance of 8 gives 0.8
  // seconds.
  Hop hop(1, Hop::settings().JumpDistance / 10);
  // Has no end condition, because a moving target allows no fixed duration. The loop ends on
  // arrival, at the time limit or when `goesOn` fails.
  for (float time = MainBase::deltaTime;; time += MainBase::deltaTime) {
    // Once the target has been destroyed, the flight heads for its last known position.
    if (target) goal = target->position();
    const engine::Vector3 position = myTransform->position() + engine::Vector3(0, hop.step(MainBase::deltaTime), 0);
    if (time >= MaxFlyDuration) {
      reportLostChase("MoveTowards did not reach end " + Tools::getFullPath(myTransform) + " target " +
                      Tools::getFullPath(target) + flightReport(hop.progress, position, goal, speed));
      break;
    }
    myTransform->setPosition(engine::moveTowards(position, goal, speed * MainBase::deltaTime));
    if (hasArrived(goal)) break;
    co_await engine::nextFrame;
    if (!goesOn()) co_return;
  }
  finish(goal);
}

engine::Routine MoveTowardsTarget::accelerate(Self, engine::Vector3 target, float speed, float jumpHeightModifier) {
  co_await engine::nextFrame;
  if (!goesOn()) co_return;
  link(myTransform->getComponent<LaneObject>());
  Hop hop(jumpHeightModifier, engine::distance(myTransform->position(), target) / speed);
  for (float time = engine::Time::frameTime();; time += engine::Time::frameTime()) {
    const float deltaTime = engine::Time::frameTime();
    const engine::Vector3 position = myTransform->position();
    // After the first quarter of the hop, its height change counts only while the object is at or
    // above the target's height. Below that, the falling part of the arc would pull it further
    // away from the target.
    const bool mayHop = hop.progress < 0.25f || position.y >= target.y;
    // Called even when the result is not used, because the hop's progress must keep up with time
    // and the next step is measured from this one.
    const float rise = hop.step(deltaTime);
    if (time >= MaxFlyDuration) {
      Log::WriteError("MoveTowardsAccel did not reach end " + Tools::getFullPath(myTransform) +
                      flightReport(hop.progress, position, target, speed));
      break;
    }
    myTransform->setPosition(
        engine::moveTowards(position, target, speed * deltaTime) + engine::Vector3(0, mayHop ? rise : 0, 0));
    // Adds 60 per second and then one percent per frame: a speed of 20 with a frame of 0.02
    // seconds becomes (20 + 1.2) * 1.01, about 21.4.
    speed = (speed + 60 * deltaTime) * 1.01f;
    if (hasArrived(target)) break;
    co_await engine::nextFrame;
    if (!goesOn()) co_return;
  }
  finish(target);
}

void MoveTowardsTarget::link(engine::Ref<LaneObject> laneObject) {
  MyLaneObject = laneObject;
  if (laneObject) laneObject->EnableColliders(false);
}

bool MoveTowardsTarget::exists() {
  if (myTransform) return true;
  Log::WriteError("Component transform has been destroyed");
  HandleDestroyComponent();
  return false;
}

bool MoveTowardsTarget::goesOn() {
  if (!exists()) return false;
  if (!myTransform->object().activeInHierarchy()) HandleDestroyComponent();
  // An inactive object has just been cleaned up in the line above, so the flag covers that case as
  // well as a cleanup requested from elsewhere.
  return !cleaned;
}

bool MoveTowardsTarget::hasArrived(const engine::Vector3& target) const {
  return (myTransform->position() - target).lengthSquared() <= minDistSquared;
}

// The snap closes the last gap of up to 0.9 metres, the root of `minDistSquared`, and also brings
// a flight that ran out of time to its target. Collecting must come before the cleanup, which
// empties `MyLaneObject`.
void MoveTowardsTarget::finish(const engine::Vector3& target) {
  myTransform->setPosition(target);
  TryCollectingLaneObject();
  HandleDestroyComponent();
}

void MoveTowardsTarget::HandleDestroyComponent() {
  // The flag is set before anything else happens, so a call that leads back here during the
  // cleanup returns immediately.
  if (std::exchange(cleaned, true)) return;
  // Keeps this object alive: the flight and the lane object may hold the last references.
  const Self self = shared_from_this();
  // A flight that is cut short may have left the object partly grown.
  if (myTransform) myTransform->setLocalScale(engine::Vector3::one);
  moveTowards.kill();
  if (const engine::Ref<LaneObject> laneObject = std::exchange(MyLaneObject, nullptr)) {
    laneObject->EnableColliders(true);
    laneObject->moveTowardsTarget.reset();
  }
}

// Moves a collectable that has arrived to the player's feet, where the runner's own check collects it.
void MoveTowardsTarget::TryCollectingLaneObject() {
  if (!MyLaneObject || !MyLaneObject->activeAndEnabled() || !MyLaneObject->IsCollectable() || !myTransform) return;
  const auto player = LevelController::instance ? LevelController::instance->MainCharacterController_ : nullptr;
  // The flight's target need not be the player, so the distance to the player is tested
  // separately, with the same limit of 0.9 metres.
  if (!player || !hasArrived(player->transform().position())) return;
  if (player->ActiveController && !LevelController::instance->RunEnding) player->ActiveController->setEnabled(true);
  MyLaneObject->transform().setPosition(player->transform().position());
}

std::string MoveTowardsTarget::ToString() const {
  return std::string("MoveTowardsTarget(moving ") + (isMovingTowardsTarget() ? "True" : "False") + ", cleaned " +
         (cleaned ? "1)" : "0)");
}
