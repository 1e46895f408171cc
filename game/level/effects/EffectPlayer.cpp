/*
 * Runs one effect instance from its start to its end. `Play` stores the target and the end time
 * and restarts the particles, `onFrame` moves the effect and checks whether it is over, and `Stop`
 * forgets the target, so the next play of a pooled instance does not follow the old one.
 * `MyPoolItem` must be set before the effect ends, as it decides what `Stop` does with the object.
 */
#include "game/level/effects/EffectPlayer.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/ParticleSystem.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/time/Time.hpp"
#include "game/level/LevelController.hpp"
#include "game/runner/character/MainCharacterController.hpp"

#include <algorithm>

COMPONENT(EffectPlayer, engine::Behaviour);

void EffectPlayer::onCreate() {
  MyTransform = &transform();
  if (ParticleSystems.empty()) ParticleSystems = object().getComponentsInChildren<engine::ParticleSystem>(true);
  // A configured duration counts only if it is the longest: 2 s with systems of 1 s and 3 s gives
  // 3 s.
  for (const engine::Ref<engine::ParticleSystem> system : ParticleSystems)
    Duration = std::max(Duration, system->duration);
}

void EffectPlayer::Play(engine::Ref<engine::Transform> followTarget,
    engine::Ref<LaneObject> laneObject,
    float duration,
    bool unscaledDeltaTime) {
  if (duration != 0) Duration = duration;
  SetFollowTarget(followTarget);
  if (followTarget) transform().setLocalScale(followTarget->localScale());
  TargetLaneObject = laneObject;
  // Comes after the new `Duration` is stored, because the end is computed from it.
  TimeEnd = engine::Time::time() + static_cast<double>(Duration);

  const float step = unscaledDeltaTime ? engine::Time::unscaledFrameTime() : engine::Time::frameTime();
  for (const engine::Ref<engine::ParticleSystem> system : ParticleSystems) {
    // Restarts the particles from the beginning, even if they are still playing.
    system->stop(false);
    system->clear(false);
    if (unscaledDeltaTime) system->useUnscaledTime = true;
    system->play(false);
    for (std::int32_t frame = 0; frame < PrePlayFrames; ++frame) system->advance(step, false);
  }
}

void EffectPlayer::SetFollowTarget(engine::Ref<engine::Transform> followTarget) {
  if (!followTarget) return;
  FollowTarget = followTarget;
  FollowTargetAssigned = true;
}

// `FollowTargetAssigned` tells a target that has gone from one that was never given. The first
// ends the effect; without a target it plays on in place until its time is over.
void EffectPlayer::onFrame() {
  if (FollowTarget)
    follow();
  else if (FollowTargetAssigned)
    return Stop();
  // An indefinite effect without a target ends in its first frame.
  const bool over =
      Indefinite ? !FollowTarget || !FollowTarget->object().activeInHierarchy() : engine::Time::time() > TimeEnd;
  if (over) Stop();
}

void EffectPlayer::follow() {
  const LevelController* const level = LevelController::instance.get();
  const float speed =
      level && level->MainCharacterController_ ? level->MainCharacterController_->GetMovementSpeed() : 0;
  // An offset of 0.1 along z puts the effect 1 m further ahead at a speed of 10 m/s. Without a
  // level or player the speed counts as 0.
  const engine::Vector3 target = FollowTarget->position() + PositionOffset + playerMoveSpeedOffset * speed;
  transform().setPosition(followOnlyZ ? engine::Vector3(transform().position().xy(), target.z) : target);
}

void EffectPlayer::Stop() {
  FollowTarget = {};
  FollowTargetAssigned = false;
  // A reference that is still valid but yields no item leaves the object alone; only one without a
  // valid reference is destroyed.
  if (const ObjectPool::ItemPtr item = MyPoolItem.Item())
    item->ReturnToPool(true);
  else if (!MyPoolItem.IsValid())
    engine::destroy(&object());
}
