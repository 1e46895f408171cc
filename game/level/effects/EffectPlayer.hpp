#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/ObjectPool.hpp"

#include <cstdint>
#include <vector>

class LaneObject;
namespace engine {
class ParticleSystem;
}

// Part of every effect template. Plays the particles and follows a target. At the end it returns to its pool, or
// destroys its object if it has no pool. `LevelController::PlayEffect` hands out the instances.
class EffectPlayer : public engine::Behaviour {
public:
  std::int32_t PrePlayFrames = 1;  // frames that the particles are advanced before they are first drawn
  engine::Vector3 PositionOffset;  // added to the start position and to the position of the target
  // Added for each m/s of the player's speed while the effect follows its target.
  engine::Vector3 playerMoveSpeedOffset;
  std::vector<engine::Ref<engine::ParticleSystem>> ParticleSystems;  // if empty, all systems on and below the object
  float Duration = 0;       // seconds; at least the duration of the longest particle system
  bool Indefinite = false;  // ends when its target is inactive, not after `Duration`
  bool followOnlyZ = false;

  double TimeEnd = 0;
  engine::Ref<engine::Transform> FollowTarget;
  bool FollowTargetAssigned = false;
  engine::Ref<LaneObject> TargetLaneObject;  // the lane object that the effect belongs to
  ObjectPool::ItemReference MyPoolItem;
  engine::Ref<engine::Transform> MyTransform;

  // Starts the effect, with the size of `followTarget`. A `duration` other than 0 also applies to later plays.
  void Play(engine::Ref<engine::Transform> followTarget,
      engine::Ref<LaneObject> laneObject,
      float duration,
      bool unscaledDeltaTime);
  void Stop();
  // Ignores a null target.
  void SetFollowTarget(engine::Ref<engine::Transform> followTarget);
  float GetDuration() const { return Duration; }

  void onCreate() override;
  void onFrame() override;

  FIELDS(PrePlayFrames, PositionOffset, playerMoveSpeedOffset, ParticleSystems, Duration, Indefinite, followOnlyZ)

private:
  void follow();
};
