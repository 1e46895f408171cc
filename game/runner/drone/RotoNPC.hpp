#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>

namespace engine {
class Animator;
}

// The rescue drone; every runner has its own. After a fall it searches a hole to rise through, then it tells the
// lifting state what is in the way, and when it has let go it flies off and hides. A frame costs it a query or two.
class RotoNPC : public engine::Behaviour {
public:
  ENUM_IN_CLASS(BlockedDirection, std::int32_t, None = 0, Up = 2, Front = 4, Down = 8, All = -1)

  engine::Ref<engine::Transform> rotoMasterBoneTransform;  // the runner hangs below it

  void Init();
  void InitSettings(const engine::Vector3& speed) { fadeAwaySpeed = speed; }

  // --- the search

  // When it has found a place, it and the runner stand 20 m below that.
  void ResetRoto(const engine::Vector3& dropPosition, engine::Ref<engine::Transform> runner);
  bool safeSpotFound = false;
  engine::Vector3 rotoCurrentPos;
  // A hole under the open sky.
  static bool CheckHoleSpawn(const engine::Vector3& pos);

  // --- the ride

  engine::Ref<engine::Transform> RotoActivation();
  // From now on it looks around, a ray a frame, and more in long ones.
  void StartAvoidance();
  bool GetBlockedDirection(BlockedDirection direction) const { return ObstacleOnDirection & engine::toInt(direction); }
  void SetBlocked(BlockedDirection direction, bool blocked);
  bool directforwardHit = false;  // something is straight ahead of the runner,
  float frontHitDistance = 15;    // this far away
  // The height that clears what stands ahead; 0 when nothing does.
  float GetForwardHitObstacleHeight();

  void Turn();
  bool RotoTurnAnimFinished() const;
  void PlayLaneChangeAnimation(float direction);

  // --- leaving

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
  float deactivationDistZBehind = 8;  // behind the camera
  bool fadeAway = false;
  bool forwardHit = false;
  std::int32_t ObstacleOnDirection = 0;  // BlockedDirection
  engine::Vector3 avoidanceDeltaPos;
  engine::RoutineHandle ObstacleAvoidanceHandle, SafeSpotFinderHandle;
};
