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

// On every effect template: plays its particles, follows a target, and ends by going back to its pool, or without one
// by being destroyed. LevelController::PlayEffect hands them out.
class EffectPlayer : public engine::Behaviour {
public:
  std::int32_t PrePlayFrames = 1;         // frames that the particles have run when they are first seen
  engine::Vector3 PositionOffset;         // from where it is played, and from its target
  engine::Vector3 playerMoveSpeedOffset;  // more, for each m/s of the player, while it follows
  std::vector<engine::Ref<engine::ParticleSystem>> ParticleSystems;  // none named: all in and below its object
  float Duration = 0;       // seconds; at least that of its longest particle system
  bool Indefinite = false;  // runs as long as its target is active instead
  bool followOnlyZ = false;

  double TimeEnd = 0;
  engine::Ref<engine::Transform> FollowTarget;
  bool FollowTargetAssigned = false;
  engine::Ref<LaneObject> TargetLaneObject;  // which it belongs to
  ObjectPool::ItemReference MyPoolItem;
  engine::Ref<engine::Transform> MyTransform;

  // A duration other than 0 stays for later plays. It takes the size of its target.
  void Play(engine::Ref<engine::Transform> followTarget,
      engine::Ref<LaneObject> laneObject,
      float duration,
      bool unscaledDeltaTime);
  void Stop();
  // None changes nothing.
  void SetFollowTarget(engine::Ref<engine::Transform> followTarget);
  float GetDuration() const { return Duration; }

  void onCreate() override;
  void onFrame() override;

  FIELDS(PrePlayFrames, PositionOffset, playerMoveSpeedOffset, ParticleSystems, Duration, Indefinite, followOnlyZ)

private:
  void follow();
};
