#pragma once

#include "game/level/objects/CollisionAnimType.hpp"
#include "game/level/track/Lane.hpp"
#include "game/runner/movement/MovementState.hpp"
#include "game/runner/movement/MovingObject.hpp"
#include "game/runner/movement/RunnerAnimatorIds.hpp"

class LaneObject;
class RotoNPC;
struct CurveSettings;
struct MovementSettings;

namespace engine {
class Animator;
}

// One way in which a character moves along lanes: it sorts what the sweep meets into obstacles, ramps, collectables and
// holes, and ends and continues runs. The gestures of the player arrive here, with the distance of the swipe.
class MovementController : public MovingObject, public RunnerAnimatorIds {
public:
  using MovementSettings = ::MovementSettings;

  const MovementSettings* TransitionSettings = nullptr;
  void InitSettings(const MovementSettings& settings);
  virtual const CurveSettings& GetCurveSettings() const = 0;

  // Sounds, cameras, stamina and likes are the player's alone.
  bool IsPlayerController = true;
  engine::Ref<engine::SphereCollider> StandCollider;
  engine::Ref<engine::BoxCollider> RotoCollider;  // while the drone carries it
  engine::Ref<engine::Animator> MyAnimator;       // the body's, from Init on
  engine::Ref<engine::Animator> GetAnimator() const;
  // The rescue drone. A bot makes its own; the player's is given to it.
  engine::Ref<engine::Transform> rotoTransform;
  engine::Ref<::RotoNPC> RotoNPC;

  // --- switching it on and off

  // Puts it on the track, so many metres ahead of where it is.
  virtual void Init(float initDistance);
  void EnableController(float initDistance);
  virtual void DisableController();
  virtual void InitStates() = 0;
  // Its routines.
  virtual void Pause() = 0;
  virtual void Resume() = 0;

  // --- gestures

  virtual void MoveRight(float swipeDistance) = 0;
  virtual void MoveLeft(float swipeDistance) = 0;
  virtual void Jump(float swipeDistance) = 0;
  virtual void Slide(float swipeDistance) = 0;
  // True when it began to glide.
  virtual bool Hold() = 0;
  virtual void Release() = 0;

  // --- states

  virtual MOVEMENTSTATE MovementState() const = 0;
  template <class... States> bool IsIn(States... states) const { return ((MovementState() == states) || ...); }
  // By the rules of the transitions.
  virtual void ChangeMovementState(MOVEMENTSTATE next) = 0;
  // Past all rules.
  virtual void SetMovementState(MOVEMENTSTATE state) = 0;
  virtual void SetDefaultMovementState();
  virtual void ForceStopAllMovement() = 0;
  // Brings it down to the ground or to what stands below it; nothing when it is there.
  virtual void CancelJump(float transitionDuration, bool setDefaultMovementState, bool died);
  virtual void SetHighJumpStatus(bool enabled);
  void SetForwardRotation();
  bool IgnoreHoles = false;

  // --- lanes

  std::int32_t CurrentLane = 0;   // the one that it is in or moving to
  std::int32_t PreviousLane = 0;  // before this lane change
  std::int32_t RequestedLane = 0;
  LAYER CurrentLayer{};
  bool LaneChangeInProgress = false;
  bool LaneChangeOnRampInProgress = false;
  bool LaneChangeInterruptionPending = false;  // the change ends where it stands
  float laneChangeDirection = 0;               // +1 to the right, -1 to the left

  virtual void WarpToLane(std::int32_t targetLane, float transitionDuration);
  virtual void AdjustCameraToLane(std::int32_t lane);
  virtual void AdjustCameraToCurrentLane() { AdjustCameraToLane(CurrentLane); }

  // --- the wall of a wall run

  float wallRunDirection = 0;  // +1 to its right, -1 to its left
  float currentWallRayXPos = 0;
  bool suddenObstacleHit = false;  // a lane change has run into it, here:
  engine::Vector3 obstacleHitPos;

  // --- ramps

  bool IsOnRamp = false;
  bool IsRampGoingUp() const { return IsOnRamp && rampDirection.y > 0; }
  float rampHeight = 0;  // the y of its top
  float rampEnterPosZ = 0;
  engine::Vector3 rampDirection;
  engine::Ref<engine::Collider> rampCollider;

  virtual void EnterRamp(const engine::RayHit& hit);
  virtual void ExitRamp(bool stayAtTop);
  // Follows the slope of the ramp that was hit from now on.
  void CheckRampMovement(const engine::RayHit& hit);
  // Turns this frame's forward step along the slope.
  void CalculateRampMovement();

  // --- obstacles

  virtual void HeadOnCollision(engine::Ref<LaneObject> obstacle) = 0;
  virtual void SideCollision(engine::Ref<LaneObject> obstacle) = 0;
  // Something hangs over the place that it is moving to.
  bool LinecastUp() const;
  // False when this obstacle cannot be punched.
  virtual bool PerformPunch(engine::Ref<LaneObject> obstacle);

  // --- the start and the end of a run

  void SetRunningState();
  void SetResumingState(std::int32_t animationId);
  void SetDroppingState();
  void Continue();
  void CheckStartingBlockSpeedup();
  bool IsDead() const;
  virtual void PlayDeathAnim(CollisionAnimType type);
  bool CheckCollisionEnergyDeath(CollisionAnimType type);
  virtual void TargetReached() = 0;
  // The player goes on after a death; ResumeRun follows a second later.
  virtual void RunContinued();
  virtual void ResumeRun();
  // The last animation plays; EndRun follows it.
  virtual void RunEnded();
  virtual void EndRun();

  std::string GetStateDebug(std::string text = {}) const override;

  void onCreate() override;
  void onStart() override;

  FIELDS(StandCollider, RotoCollider, rotoTransform, IsPlayerController)

protected:
  void CheckRamp(const engine::RayHit& hit) override;
  bool InterceptHit(const engine::RayHit& hit) override;
  void OnEnter(const engine::RayHit& hit) override;
  void OnStay(const engine::RayHit& hit) override;
  void CheckRampMovementAndExit() override;
  void LeaveSolids() override;

  virtual void HoleTriggerEvent(const engine::RayHit&) {}
  virtual void LiftingStateHit(const engine::RayHit&) {}
  virtual void ClimbStateHit(const engine::RayHit&) {}

private:
  void CheckCollisionHit(const engine::RayHit& hit);
  void CheckRampSideHit(const engine::RayHit& hit);
  void CheckSideHit(const engine::RayHit& hit, const LaneObject& obstacle);
  engine::Vector3 TouchedPoint(const engine::RayHit& hit) const;
  void StartSuddenWallRun(const engine::Collider& wall);
  void CheckCollectableHit(const engine::RayHit& hit);
  void CheckHoleHitOnStay(const engine::RayHit& hit);
  void CheckRampHit(const engine::RayHit& hit);
  void CheckObstacleBesideRamp(const engine::RayHit& rampHit);
  bool IsWithinRamp() const;
  void LeaveSolid(const engine::Collider& solid, const engine::Bounds& space, const engine::Vector3& before);

  engine::Vector3 lastCenter;                 // of the body, at the end of the last step
  engine::Ref<engine::Collider> lastSideHit;  // none is run along twice
};
