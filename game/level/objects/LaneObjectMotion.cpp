// Movement and reactions of lane objects. All distances are measured to the player, even if other runners are nearer.

#include "engine/animation/Animator.hpp"
#include "engine/base/Hash.hpp"
#include "engine/physics/Collider.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/blocks/Block.hpp"
#include "game/level/effects/EffectPlayer.hpp"
#include "game/level/objects/LaneObject.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/MovementController.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <cmath>
#include <utility>

namespace {

namespace ObstacleAnimation {
constexpr std::int32_t reset = engine::hash("Reset");
constexpr std::int32_t moving = engine::hash("Moving");
constexpr std::int32_t play = engine::hash("Play");
// Fired for an `Animation` stage that follows another stage of a chain. `Play2` is a different
// trigger and belongs to `InteractAnimation`, so the two names must not be swapped.
constexpr std::int32_t playChained = engine::hash("Play_2");
constexpr std::int32_t playInteraction = engine::hash("Play2");
constexpr std::int32_t stateTime = engine::hash("AnimStateTime");
constexpr std::int32_t loop = engine::hash("Loop");
}  // namespace ObstacleAnimation

MainCharacterController* playerOfLevel() {
  return LevelController::instance ? LevelController::instance->MainCharacterController_.get() : nullptr;
}

// Returns the direction in which an object moves to its rest point.
engine::Vector3 headingOf(MovementDirection direction) {
  switch (direction) {
    case MovementDirection::Towards: return -engine::Vector3::forward;
    case MovementDirection::Right: return engine::Vector3::right;
    case MovementDirection::Left: return -engine::Vector3::right;
    case MovementDirection::Up: return engine::Vector3::up;
    case MovementDirection::Down: return -engine::Vector3::up;
    default: return {};
  }
}

}  // namespace

bool LaneObject::approaches() const {
  return MovementDirection != ::MovementDirection::None && MovementSpeed >= Gval::MinimumMovementSpeed;
}

// --- activation

void LaneObject::Init(bool canMove) {
  if (!MyBlock) return;
  arm(canMove);
  syncInRace();  // the animator has not moved since the set-up
}

void LaneObject::arm(bool canMove) {
  const bool countsLayers = ReactToPlayerDist < 0 && ObstacleEffectType == EffectType::None;
  if (!countsLayers) ReactToPlayerDist = std::max(ReactToPlayerDist, MinimumReactDist);
  m_triggered = false;
  if (EffectAnimator) armAnimator();
  // The first call records the local position as placed. Later calls with `canMove` go back to it,
  // and this must happen before `takeRestPoint` reads the position.
  if (std::exchange(IsFirstInit, false)) {
    InitialLocalPosition = transform().localPosition();
    takeOrigin();
  } else if (canMove) {
    transform().setLocalPosition(InitialLocalPosition);
    if (waitsOnSideRoute) takeOrigin();  // the track has turned since
  }
  waitsOnSideRoute = !canMove;
  if (!canMove && ObstacleEffectType == EffectType::None) return;
  if (!MyBlock->AlternativeRoute) takeRestPoint();
  squeezeForPassing();
}

void LaneObject::takeOrigin() {
  originPos = transform().position();
  originRotation = transform().rotation();
  holderOffsetZ = MyColliderHolder ? MyColliderHolder->position().z - originPos.z : 0;
}

void LaneObject::armAnimator() {
  EffectAnimator->setTrigger(ObstacleAnimation::reset);
  if (MovementDirection == ::MovementDirection::None) {
    if (ObstacleEffectType == EffectType::None) EffectAnimator->setEnabled(false);
  } else if (ObstacleEffectType == EffectType::AnimationIdleAndParticleEffect) {
    EffectAnimator->setTrigger(ObstacleAnimation::moving);
    TriggerEffect(EffectType::ParticleEffect, false);
  } else if (ObstacleEffectType == EffectType::AnimationIdle) {
    EffectAnimator->setBool(ObstacleAnimation::moving, true);
  }
}

// Sets the rest point. If the player is already within the reaction distance, the reaction is shown in its final state.
void LaneObject::takeRestPoint() {
  TargetWorldPosition = transform().position();
  if (ObstacleEffectType != EffectType::Animation && ObstacleEffectType != EffectType::AnimationAndInteractAnimation &&
      ObstacleEffectType != EffectType::InteractAnimation)
    return;
  if (playerOfLevel() && distanceToPlayer() <= GetAdjustedReactToPlayerDist(ReactToPlayerDist)) {
    // Set before the call, because the end of a chain clears it again when `TriggeredOnce` is
    // false.
    m_triggered = true;
    TriggerEffect(ObstacleEffectType, true);
  }
  // Overwrites the animation length that `playAnimation` has just added, since a fast-forwarded
  // animation needs no wait.
  m_ReactionSpeed = ReactionSpeed;
}

// Shortens the colliders of an object that moves towards the runner, because the runner passes it in less time.
void LaneObject::squeezeForPassing() {
  // A `StoppingDistance` of zero or more makes `approach` hold the object at its rest point, so
  // the runner passes it while it stands and the colliders keep their length.
  if (!approaches() || motion.StoppingDistance >= 0 || !playerOfLevel()) return;
  const float runnerSpeed = playerOfLevel()->GetDefaultModeBaseMovementSpeed();
  if (runnerSpeed <= 0.01f) return;
  // With a runner at 10 and an object at 5 the scale is 10 / 15, about 0.67. An infinite sum would
  // give 0 and flatten the colliders, so the scale is 1 then.
  const float scale = std::isfinite(runnerSpeed + MovementSpeed) ? runnerSpeed / (runnerSpeed + MovementSpeed) : 1;
  RotateRampToScale(scale);
  if (MovementDirection != ::MovementDirection::Towards || !MyColliderHolder) return;
  const auto sign = [](float value) { return value < 0 ? -1.0f : 1.0f; };
  const engine::Vector3 old = MyColliderHolder->localScale();
  // Takes only the signs of the old scale, so a mirrored holder stays mirrored and a second call
  // does not shrink z again. The scales in x and y become 1 or -1.
  MyColliderHolder->setLocalScale({sign(old.x), sign(old.y), sign(old.z) * scale});
}

void LaneObject::RotateRampToScale(float scale) {
  const auto box = RampCollider ? RampCollider->getComponent<engine::BoxCollider>() : nullptr;
  if (!box || !MyColliderHolder) return;
  engine::Vector3 position = RampCollider->position(), angles = RampCollider->localEulerAngles(), size = box->size();
  GetScaledRampRotation(scale, position, MyColliderHolder->position(), angles, size);
  RampCollider->setPosition(position);
  RampCollider->setLocalEulerAngles(angles);
  box->setSize(size);
}

void LaneObject::GetScaledRampRotation(float scale,
    engine::Vector3& rampPosition,
    const engine::Vector3& frontPosition,
    engine::Vector3& rampAngles,
    engine::Vector3& rampSize) {
  // Keeps the height of the ramp and scales only its run along the track; an x angle of 90 means
  // flat. With an angle of 60, a length of 4 and a scale of 0.5, the rise stays 2 and the run goes
  // from 3.46 to 1.73, so the angle becomes about 40.9 and the length about 2.65.
  const float slope = (90 - rampAngles.x) * engine::degreesToRadians;
  const float rise = rampSize.y * std::sin(slope), run = rampSize.y * std::cos(slope) * scale;
  rampPosition.z = frontPosition.z + std::abs(frontPosition.z - rampPosition.z) * scale;
  rampAngles.x = 90 - std::atan(rise / run) * engine::radiansToDegrees;
  rampSize.y = std::hypot(rise, run);
}

void LaneObject::syncInRace() {
  if (LevelController::instance && LevelController::instance->playMode() == Enums::PLAYMODE::multiplayer)
    SyncObstacleWithTimestamp();
}

void LaneObject::SyncObstacleWithTimestamp() {
  if (EffectAnimator && !CheckFlag(LaneObjectFlags::MultiplayerAnimationNotCycleBased)) SyncObstacleWithTimestampImpl();
}

void LaneObject::SyncObstacleWithTimestampImpl() {
  constexpr float cycleMillis = 10000;
  // The phase depends on the run time and the animator's speed, not on the moment the object was
  // armed. At speed 1, 23 seconds are 23000 ms, which leave 3000 of a 10000 cycle, so the loop
  // starts at 0.3.
  const float millis = static_cast<float>(LevelController::instance->runDurationMicros) / 1000;
  EffectAnimator->play(
      ObstacleAnimation::loop, 0, std::fmod(EffectAnimator->speed() * millis, cycleMillis) / cycleMillis);
}

// --- frame update

void LaneObject::UpdateManual(float deltaTime) {
  if (object().layer() == Gval::layer_Collectable && ObjectType != LaneObjectType::Collectable_SuperHero)
    setEnabled(false);
  if (!MyBlock || MyBlock->MyStatus != ObjectStatus::Active || MyBlock->AlternativeRoute) return;
  if (MyParentObject || LevelController::instance->RunEnding) return;
  // The steps below use the player without a test, so they must not run without one. Collectables
  // and objects without a type skip the warning.
  if (!playerOfLevel()) {
    if (ObjectType != LaneObjectType::None && !Gval::IsCollectable(ObjectType))
      Log::WriteWarning("LevelController.instance.MainCharacterController null " + Tools::getFullPath(transform()) +
                        " MovementDirection " + engine::nameOf(MovementDirection) + " ObjectType " +
                        engine::nameOf(ObjectType));
    return;
  }
  // `approach` moves only the graphics. `LoopingObstacleUpdate` then brings the collider holder to
  // the same place, so it must come later in the same frame.
  approach(deltaTime);
  pollReaction(deltaTime);
  LoopingObstacleUpdate(deltaTime);
  RotatingObstacleUpdate(deltaTime);
}

// Calculates the position from the player's distance, so that the object and the player arrive together at any speed.
void LaneObject::approach(float deltaTime) {
  if (!approaches() || !LaneObjectGraphics) return;
  using State = MainCharacterController::CharacterState;
  const MainCharacterController& player = *playerOfLevel();
  const float playerSpeed = player.GetMovementSpeed();
  if (playerSpeed <= 0.01f) return;
  const engine::Vector3 heading = headingOf(MovementDirection), position = LaneObjectGraphics->position();
  if (player.MyState == State::Dead) LaneObjectGraphics->setPosition(position + heading * MovementSpeed * deltaTime);
  if (player.MyState != State::Alive || LevelController::instance->RotatingWithJunction) return;

  // For an object that moves towards the player, the distance is measured from its rest point. Its current position
  // depends on the result.
  const bool fromRest = MovementDirection == ::MovementDirection::Towards || !MyColliderHolder;
  const float front = fromRest ? TargetWorldPosition.z + holderOffsetZ : MyColliderHolder->position().z;
  constexpr float runnerRadius = 0.52f;
  float lead = front - (player.transform().position().z + player.ActiveController->Movement.z + runnerRadius);
  if (heading.x != 0) lead -= LevelController::LaneWidth * 0.4f + motion.StoppingDistance;
  // With a lead of 20, a player speed of 10 and an object speed of 5, the runner needs 2 seconds
  // and the object has 10 to go. If its direction is `Towards` and its rest point is at z 100, it
  // is put at 110.
  float wayLeft = lead / playerSpeed * MovementSpeed;
  // Without this limit the object goes on past its rest point once the lead is negative, which is
  // what happens with a negative `StoppingDistance`.
  if (motion.StoppingDistance >= 0) wayLeft = std::max(wayLeft, 0.0f);
  // Squaring removes the sign and leaves 1 on the axis of movement and 0 on the others, so the
  // position on the other axes is kept.
  const engine::Vector3 axis = heading * heading;
  LaneObjectGraphics->setPosition(
      position * (engine::Vector3::one - axis) + TargetWorldPosition * axis - heading * wayLeft);
}

void LaneObject::LoopingObstacleUpdate(float deltaTime) {
  if (!LaneObjectGraphics) return;
  // `elapsedTime` is a phase from 0 to 1, not a time. At a loop speed of 0.5 it rises for 2
  // seconds and falls for 2; the flag keeps the direction until the other end is reached.
  elapsedTime = engine::clamp01(elapsedTime + motion.MovementLoopSpeed * deltaTime * (isEndReached ? -1.0f : 1.0f));
  isEndReached = isEndReached ? elapsedTime > 0 : elapsedTime >= 1;
  engine::Vector3 position = LaneObjectGraphics->position();
  const float way = motion.MovementLoopDistance * elapsedTime;
  // Only the loop's axis is replaced, so the result of `approach` survives on the other two; on
  // the same axis the loop wins.
  if (motion.MovementLoop == MovementLoop::UpDown) position.y = originPos.y + way;
  if (motion.MovementLoop == MovementLoop::LeftRight) position.x = originPos.x + way;
  if (motion.MovementLoop == MovementLoop::BackForth) position.z = originPos.z + way;
  // This also moves the colliders of an object that approaches its rest point. Parts that have not moved are not
  // touched.
  for (const engine::Ref<engine::Transform> part : {LaneObjectGraphics, MyColliderHolder})
    if (part && part->position() != position) part->setPosition(position);
}

void LaneObject::RotatingObstacleUpdate(float deltaTime) {
  if (motion.rotationDirection != RotationDirection::Loop || !LaneObjectGraphics) return;
  const auto step = engine::Quaternion::euler(motion.rotationVector.normalized() * motion.rotationSpeed * deltaTime);
  turnTo((step * LaneObjectGraphics->rotation()).normalized());
}

void LaneObject::RotateObstacleTween() {
  const auto show = [this](float angle) {
    // Starts from the stored rotation and not from the current one, so the swings cannot drift.
    // The vector is not normalized here, so its length multiplies the angle.
    turnTo(originRotation * engine::Quaternion::euler(motion.rotationVector * angle));
  };
  const auto swingBack = [this] {
    // The flag must flip first, because the new tween reads it to choose its start. Each finished
    // swing starts the next one.
    isRotationEndReached = !isRotationEndReached;
    RotateObstacleTween();
  };
  const float from = isRotationEndReached ? motion.maxAngle : 0;
  // The target is the opposite end: with a `maxAngle` of 90 it is 90 from 0 and 0 from 90.
  engine::tweenValue(
      this, from, motion.maxAngle - from, 1, show, {.ease = motion.rotationEaseType, .onDone = swingBack});
}

void LaneObject::turnTo(const engine::Quaternion& rotation) {
  if (LaneObjectGraphics) LaneObjectGraphics->setRotation(rotation);
  if (MyColliderHolder) MyColliderHolder->setRotation(rotation);
}

// --- reactions

float LaneObject::distanceToPlayer() const {
  // Needs a player, which the caller must check. With the rest point at 50, the player at 30 and
  // the holder 2 farther along, the result is 18. It turns negative after the player has passed,
  // which still counts as within reach.
  const float holderAhead = MyColliderHolder ? MyColliderHolder->position().z - transform().position().z : 0;
  return TargetWorldPosition.z - playerOfLevel()->transform().position().z - holderAhead;
}

float LaneObject::GetAdjustedReactToPlayerDist(float distance) {
  const MovementController* const runner = playerOfLevel() ? playerOfLevel()->ActiveController.get() : nullptr;
  if (!runner) return distance;
  // Stretches the distance with the speed gained during the run, so the player keeps the same time
  // to react. When the speed goes from 10 to 15, a distance of 20 becomes 30, which is 2 seconds
  // in both cases.
  const float startingSpeed = runner->BaseMovementSpeed() - runner->SpeedIncreased();
  return startingSpeed > 0 ? distance / startingSpeed * runner->BaseMovementSpeed() : distance;
}

void LaneObject::pollReaction(float deltaTime) {
  // An object that breaks is not polled, because only a hit may break it. Polling would mark it as broken for all
  // runners behind the player.
  if (ObstacleEffectType == EffectType::None || ObstacleEffectType == EffectType::AnimationIdle ||
      ObstacleEffectType == EffectType::BreakMarkedSceneObject || EffectTriggeredByCol)
    return;
  // `ReactionSpeed` is a waiting time despite its name: the distance is tested only when this
  // countdown has run out.
  m_ReactionSpeed -= deltaTime;
  if (m_ReactionSpeed > 0) return;
  if (m_nextEffectType != EffectType::None) {
    if (distanceToPlayer() <= GetAdjustedReactToPlayerDist(ReactToPlayerDist - DistanceBetweenEffects))
      TriggerEffect(m_nextEffectType, false);
  } else if (!m_triggered) {
    if (distanceToPlayer() <= GetAdjustedReactToPlayerDist(ReactToPlayerDist)) {
      m_triggered = true;
      TriggerEffect(ObstacleEffectType, false);
    }
    // Also replaces the length that the first stage has just added, so the second stage of a chain
    // is tested after `ReactionSpeed`. In the branch above, the added length stays.
    m_ReactionSpeed = ReactionSpeed;
  }
}

// Plays one stage and stores the next in `m_nextEffectType`, which `pollReaction` picks up later.
// `AnimationParticleAnimation` thus runs as animation, particles and second animation, over three
// calls.
void LaneObject::TriggerEffect(EffectType effectType, bool fastforwrdEffect) {
  const auto endChain = [this] {
    m_nextEffectType = EffectType::None;
    if (!TriggeredOnce) m_triggered = false;
  };
  if (effectType == EffectType::ParticleEffect) {
    playParticles(true);
    return endChain();
  }
  if (effectType == EffectType::ParticleEffectAndAnimation) {
    playParticles(false);
    m_nextEffectType = EffectType::Animation;
    return;
  }
  // The particle stages are handled above, so they also work without an animator.
  if (!EffectAnimator) return;
  switch (effectType) {
    case EffectType::Animation: {
      const bool chained = m_nextEffectType != EffectType::None;
      playAnimation(chained ? ObstacleAnimation::playChained : ObstacleAnimation::play, fastforwrdEffect);
      if (!chained && !fastforwrdEffect && SoundEffectOnReact != AudioEffectClips::None && AudioSystem::instance)
        AudioSystem::instance->playEffectClip(SoundEffectOnReact, true);
      return endChain();
    }
    case EffectType::AnimationAndParticleEffect:
      playAnimation(ObstacleAnimation::play, false);
      m_nextEffectType = EffectType::ParticleEffect;
      return;
    case EffectType::AnimationParticleAnimation:
      playAnimation(ObstacleAnimation::play, false);
      m_nextEffectType = EffectType::ParticleEffectAndAnimation;
      return;
    case EffectType::AnimationAndInteractAnimation:
      playAnimation(ObstacleAnimation::play, fastforwrdEffect);
      ReactToPlayerDist = InteractDistance + (MyColliderHolder ? std::abs(MyColliderHolder->localPosition().z) : 0);
      m_nextEffectType = EffectType::InteractAnimation;
      return;
    case EffectType::InteractAnimation:
      playAnimation(ObstacleAnimation::playInteraction, fastforwrdEffect);
      // `endChain` is not called here: `m_triggered` stays set, so the interaction does not repeat
      // until the object is armed again, even if `TriggeredOnce` is false.
      m_nextEffectType = EffectType::None;
      return;
    default: return;
  }
}

void LaneObject::playParticles(bool follow) {
  const engine::Vector3 position = transform().position();
  const auto effect = LevelController::instance->PlayEffect(
      ParticleEffect, position, follow ? LaneObjectGraphics : nullptr, this, 0, true);
  if (!effect) return;
  effect->transform().setPosition(position);
  effect->transform().setRotation(transform().localRotation());
  m_ReactionSpeed += effect->Duration;
}

void LaneObject::playAnimation(std::int32_t trigger, bool fastForward) {
  EffectAnimator->setTrigger(trigger);
  const float length = EffectAnimator->currentState().length;
  m_ReactionSpeed += length;
  if (!fastForward) return;
  EffectAnimator->setFloat(ObstacleAnimation::stateTime, 1);
  // Steps the animator by hand, so that the final state is reached within this call and not in
  // later frames.
  for (int i = 0; i < 3; ++i) EffectAnimator->step(length);
}
