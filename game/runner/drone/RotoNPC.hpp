#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>

namespace engine {
class Animator;
}

// The rescue drone. Every runner has its own. After a fall it searches for a hole to rise through. While it carries the
// runner, it tells the lifting state which directions are blocked. After it has released the runner, it flies away and
// is deactivated. It needs only one or two physics queries in a normal frame.
class RotoNPC : public engine::Behaviour {
public:
  ENUM_IN_CLASS(BlockedDirection, std::int32_t, None = 0, Up = 2, Front = 4, Down = 8, All = -1)

  engine::Ref<engine::Transform> rotoMasterBoneTransform;  // the runner hangs below this bone

  void Init();
  void InitSettings(const engine::Vector3& speed) { fadeAwaySpeed = speed; }

  // --- searching for a place

  // Starts the search for a place. When it is found, `safeSpotFound` is true, and the drone and the runner are 20 m
  // below it.
  void ResetRoto(const engine::Vector3& dropPosition, engine::Ref<engine::Transform> runner);
  bool safeSpotFound = false;
  engine::Vector3 rotoCurrentPos;
  // Returns true if there is a hole at `pos` with nothing above it.
  static bool CheckHoleSpawn(const engine::Vector3& pos);

  // --- carrying the runner

  engine::Ref<engine::Transform> RotoActivation();
  // Starts to check the surroundings, with one ray in each frame and more in long frames.
  void StartAvoidance();
  bool GetBlockedDirection(BlockedDirection direction) const { return ObstacleOnDirection & engine::toInt(direction); }
  void SetBlocked(BlockedDirection direction, bool blocked);
  bool directforwardHit = false;  // an obstacle is straight ahead of the runner
  float frontHitDistance = 15;    // metres to that obstacle
  // Returns the height needed to clear the obstacle ahead, or 0 if there is none.
  float GetForwardHitObstacleHeight();

  void Turn();
  bool RotoTurnAnimFinished() const;
  void PlayLaneChangeAnimation(float direction);

  // --- flying away

  void DropAndFadeAway();
  engine::Vector3 fadeAwaySpeed;
  void DeactivateRoto();

  void onFrame() override;

  FIELDS(rotoMasterBoneTransform, deactivationDistZBehind)

private:
  engine::Routine FindSafeSpot(engine::Vector3 liftingSpot);
  void SafeLiftingPositionFound(const engine::Vector3& pos);
  engine::Routine AvoidObstacles();
  void ProbeAhead();
  void FlyOff();

  engine::Ref<engine::Animator> rotoAnimator;
  engine::Ref<engine::Transform> playerTransform;
  float deactivationDistZBehind = 8;  // metres behind the camera
  bool fadeAway = false;
  bool forwardHit = false;
  std::int32_t ObstacleOnDirection = 0;  // `BlockedDirection` flags
  engine::Vector3 avoidanceDeltaPos;
  engine::RoutineHandle ObstacleAvoidanceHandle, SafeSpotFinderHandle;
};
