/*
 * Moves an object that stays ahead of the player. In each late frame CalcPosition probes for
 * ground, then either floats towards a target point or follows the ground, and sets the new
 * position. Commands start routines that last several frames, and a flag for each movement keeps
 * it from starting twice. Jumping and following the ground pass their height changes through
 * Movement, which CalcPosition applies and clears. A lane change writes x directly and shares it
 * through targetLaneX.
 */
#include "game/opponents/bots/MissionObject.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Log.hpp"
#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Renderer.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/opponents/JumpLength.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/util/gameplay/GameUtil.hpp"
#include "game/util/gameplay/Gval.hpp"

using engine::Vector3;

COMPONENT(MissionObject, engine::Behaviour);

static const BasicRunnerSettings& runnerTuning() { return ResLoad::instance->GeneralConfigs->BasicRunnerSettings; }

static float chaserSpeed() {
  return LevelController::instance->MainCharacterController_->BasicRunner->TargetMovementSpeed();
}

void MissionObject::onStart() {
  SetActiveCollider(StandCollider);
  InitMissionObj();
}

// Has to run before the first CalcPosition has any effect, because onLateFrame does nothing until
// player is set here.
void MissionObject::InitMissionObj() {
  if (!animator) animator = getComponentInChildren<engine::Animator>();
  player = LevelController::instance->MainCharacterController_->transform();
  distToTravel = distToTravelMax;
  targetLaneX = LevelController::GetLaneXPos(currentLane, 1);
  transform().setPosition({targetLaneX, heightModifier, distFromPlayer});
  callDelayed(
      1, [this] { CheckMissionObject(); }, 1);
}

void MissionObject::CheckMissionObject() {
  if (!isReached && engine::Random::value() >= 0.5f && !animTriggerName.empty()) animator->setTrigger(animTriggerName);
}

void MissionObject::onTrigger(engine::Ref<engine::Collider> other) {
  if (other->object().layer() == Gval::layer_Obstacle) engine::logError("Qfsdfds");
}

// The old collider is switched off before the new one is switched on, so passing the active
// collider again still leaves it enabled. A null collider is ignored and the present one stays
// active.
void MissionObject::SetActiveCollider(engine::Ref<engine::Collider> collider) {
  if (!collider) return;
  if (ActiveCollider) ActiveCollider->setEnabled(false);
  ActiveCollider = collider;
  collider->setEnabled(true);
}

void MissionObject::EnableVisuals(bool enable) {
  for (const auto& renderer : object().getComponentsInChildren<engine::Renderer>()) renderer->setEnabled(enable);
}

// --- position

void MissionObject::onLateFrame() {
  if (player && movementState != MOVEMENTSTATE::Dead) CalcPosition();
}

// The probe starts above and ahead of the object and runs straight down. With heightModifier 0 and
// raycastOffset 2 it starts 2 m up and 4 m ahead and ends 2 m below the object's height.
void MissionObject::CalcPosition() {
  constexpr float endingDistModifier = 20;
  const float h = heightModifier, r = raycastOffset;
  const Vector3 probe = transform().position() + Vector3(0, h + r, h + 2 * r);
  const engine::RayHit ground =
      engine::Physics::lineCast(probe, probe - Vector3::up * (3 * h + 2 * r), Gval::LayerMask_Ground);
  totalDistanceRan += Movement.z;

  const float goalZ = useDistFromPlayer ? player->position().z + distFromPlayer : 0;
  if (floatOverObjects)
    floatTowards(goalZ, ground.collider);
  else
    followGround(ground ? ground.point.y : LevelController::GetLayerYPos(LAYER::Bottom));

  Vector3 position = transform().position();
  if (useDistFromPlayer) position.z = goalZ + fixedDistanceMod;
  // Clearing Movement while applying it makes each height change count once; otherwise the steps
  // of a jump would add up again in every frame.
  transform().setPosition(position + std::exchange(Movement, {}));

  if (distToTravel >= endingDistModifier) return;
  isReached = true;
  heightModifierFromRaycast = 0;
}

// Above a box the extra height is the box's height plus 0.5. Elsewhere it shrinks by a factor per
// frame, with 0.99 from 2 to 1.98, until it is below 0.001, so the object sinks gradually behind
// an obstacle.
void MissionObject::floatTowards(float goalZ, engine::Ref<engine::Collider> below) {
  if (below && below->isA<engine::BoxCollider>())
    heightModifierFromRaycast = GameUtil::GetBoxColliderHeight(below) + 0.5f;
  else if (heightModifierFromRaycast >= 0.001f)
    heightModifierFromRaycast *= fallingSpeed;
  const Vector3 targetPos(
      targetLaneX, heightModifier + heightModifierFromRaycast + LevelController::GetGroundYPos(), goalZ);
  const float speed = runnerTuning().MovementSpeed / 10;
  transform().setPosition(
      engine::lerp(transform().position(), targetPos, (Movement.z + speed) * engine::Time::frameTime()));
}

// Limits falling to DropSpeed but lifts the object to higher ground at once. At height 3 over
// ground 0, a drop speed of 10 and a frame of 0.02 s give a Movement.y of -0.2. During a jump it
// must not run, since it overwrites the Movement.y that the jump has added to.
void MissionObject::followGround(float groundPosY) {
  if (JumpInProgress) return;
  const Vector3 position = transform().position();
  const float dropped = position.y - std::abs(runnerTuning().DropSpeed) * engine::Time::frameTime();
  Movement.y = std::max(dropped, groundPosY) - position.y;
}

// --- commands

void MissionObject::ChangeLane(std::int32_t lane) {
  if (lane != currentLane && !LaneChangeInProgress) engine::Scheduler::shared().start(changingLane(lane));
}

void MissionObject::Jump(float) {
  if (!SlideInProgress && !JumpInProgress && !OnHighGround) engine::Scheduler::shared().start(jumping());
}

void MissionObject::Slide(float) {
  if (!SlideInProgress && !JumpInProgress) engine::Scheduler::shared().start(sliding());
}

// Clears pending triggers first, so that an older one cannot start its animation after this one.
void MissionObject::play(std::int32_t trigger) {
  animator->resetTriggers();
  animator->setTrigger(trigger);
}

engine::Routine MissionObject::changingLane(std::int32_t lane) {
  LaneChangeInProgress = true;
  co_await engine::nextFrame;
  const float startX = LevelController::GetLaneXPos(currentLane, 1), endX = LevelController::GetLaneXPos(lane, 1);
  animator->setTrigger(endX <= startX ? RunnerAnimatorIds::ChangeLaneLeftId : RunnerAnimatorIds::ChangeLaneRightId);
  const float duration = runnerTuning().LaneChangeDuration * 2;
  // Time advances before it is used, so the last pass has a fraction of at least 1 and does not
  // stop short of endX. A duration of 0.5 s with frames of 0.125 s gives 0.25, 0.5, 0.75 and 1.
  for (float elapsed = 0; elapsed < duration;) {
    elapsed += engine::Time::frameTime();
    targetLaneX = engine::lerp(startX, endX, elapsed / duration);
    const Vector3 position = transform().position();
    transform().setPosition({targetLaneX, position.y, position.z});
    co_await engine::nextFrame;
  }
  // Until this point currentLane is still the lane that the object is leaving.
  currentLane = lane;
  co_await engine::nextFrame;
  LaneChangeInProgress = false;
}

engine::Routine MissionObject::jumping() {
  constexpr float larger = 1.2f;  // factor for height, length and duration, compared with a runner's jump
  JumpInProgress = true;
  co_await engine::nextFrame;
  const float startY = transform().position().y;
  // The factor counts twice, in the length and in the time: a stepped length of 10 m at 20 m/s
  // takes 0.5 s * 1.2 = 0.6 s.
  const float duration = jumpLengthAtThisSpeedStep(runnerTuning().JumpDistance * larger) / chaserSpeed() * larger;
  // Without this lift, an object standing on the bottom layer could meet the groundHit test in the
  // first frame, when the curve has hardly raised it.
  transform().setPosition(transform().position() + Vector3::up * 0.2f);
  play(RunnerAnimatorIds::JumpId);
  SetActiveCollider(StandCollider);

  float height = 0;
  bool groundHit = false;
  for (float progress = 0; progress < 1 && !groundHit; progress += engine::Time::frameTime() / duration) {
    // The curve gives a total height, but Movement needs the change since the last frame: heights
    // of 0, 1 and 1.5 add 0, 1 and 0.5.
    const float previousHeight =
        std::exchange(height, runnerTuning().JumpHeight * larger * runnerTuning().JumpCurve.evaluate(progress));
    Movement.y += height - previousHeight;
    co_await engine::nextFrame;
    groundHit = transform().position().y <= LevelController::GetLayerYPos(LAYER::Bottom);
  }
  // Returns to the starting height, which also takes back the initial lift. JumpInProgress stays
  // set for one more frame, or followGround would overwrite this correction.
  if (!groundHit) Movement.y += startY - transform().position().y;
  co_await engine::nextFrame;
  JumpInProgress = false;
}

engine::Routine MissionObject::sliding() {
  SlideInProgress = true;
  co_await engine::nextFrame;
  play(RunnerAnimatorIds::SlideId);
  SetActiveCollider(SlideCollider);
  co_await engine::seconds(runnerTuning().SlideDistance / chaserSpeed());
  SlideInProgress = false;
  SetActiveCollider(StandCollider);
}
