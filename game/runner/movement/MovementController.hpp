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

// Base class for a character that moves along lanes. It handles the obstacles, ramps, collectables and holes that the
// character touches, and continues and ends runs. The player's swipes arrive here, with their distance.
class MovementController : public MovingObject, public RunnerAnimatorIds {
public:
  using MovementSettings = ::MovementSettings;

  const MovementSettings* TransitionSettings = nullptr;
  void InitSettings(const MovementSettings& settings);
  virtual const CurveSettings& GetCurveSettings() const = 0;

  // Sounds, camera changes, stamina and likes only apply if this is true.
  bool IsPlayerController = true;
  engine::Ref<engine::SphereCollider> StandCollider;
  engine::Ref<engine::BoxCollider> RotoCollider;  // used while the drone carries the runner
  engine::Ref<engine::Animator> MyAnimator;       // the animator of the body, set by `Init`
  engine::Ref<engine::Animator> GetAnimator() const;
  // The rescue drone. A bot creates its own; the player's drone is assigned from outside.
  engine::Ref<engine::Transform> rotoTransform;
  engine::Ref<::RotoNPC> RotoNPC;

  // --- enabling and disabling

  // Places the character on the track, `initDistance` metres ahead of its position.
  virtual void Init(float initDistance);
  void EnableController(float initDistance);
  virtual void DisableController();
  virtual void InitStates() = 0;
  // `Pause` and `Resume` apply to the routines of the character.
  virtual void Pause() = 0;
  virtual void Resume() = 0;

  // --- swipes and holds

  virtual void MoveRight(float swipeDistance) = 0;
  virtual void MoveLeft(float swipeDistance) = 0;
  virtual void Jump(float swipeDistance) = 0;
  virtual void Slide(float swipeDistance) = 0;
  // Returns true if the character has started to glide.
  virtual bool Hold() = 0;
  virtual void Release() = 0;

  // --- states

  virtual MOVEMENTSTATE MovementState() const = 0;
  template <class... States> bool IsIn(States... states) const { return ((MovementState() == states) || ...); }
  // Changes the state according to the transition rules.
  virtual void ChangeMovementState(MOVEMENTSTATE next) = 0;
  // Changes the state without checking any rule.
  virtual void SetMovementState(MOVEMENTSTATE state) = 0;
  virtual void SetDefaultMovementState();
  virtual void ForceStopAllMovement() = 0;
  // Moves the character down to the ground or onto the object below it. Does nothing if it is on the ground.
  virtual void CancelJump(float transitionDuration, bool setDefaultMovementState, bool died);
  virtual void SetHighJumpStatus(bool enabled);
  void SetForwardRotation();
  bool IgnoreHoles = false;

  // --- lanes

  std::int32_t CurrentLane = 0;   // the lane in which it is, or to which it is moving
  std::int32_t PreviousLane = 0;  // the lane before the current change
  std::int32_t RequestedLane = 0;
  LAYER CurrentLayer{};
  bool LaneChangeInProgress = false;
  bool LaneChangeOnRampInProgress = false;
  bool LaneChangeInterruptionPending = false;  // ends the lane change at the current position
  float laneChangeDirection = 0;               // +1 to the right, -1 to the left

  virtual void WarpToLane(std::int32_t targetLane, float transitionDuration);
  virtual void AdjustCameraToLane(std::int32_t lane);
  virtual void AdjustCameraToCurrentLane() { AdjustCameraToLane(CurrentLane); }

  // --- wall runs

  float wallRunDirection = 0;  // +1: the wall is on the right; -1: on the left
  float currentWallRayXPos = 0;
  bool suddenObstacleHit = false;  // a lane change has hit a wall, at `obstacleHitPos`
  engine::Vector3 obstacleHitPos;

  // --- ramps

  bool IsOnRamp = false;
  bool IsRampGoingUp() const { return IsOnRamp && rampDirection.y > 0; }
  float rampHeight = 0;  // y of the top of the ramp
  float rampEnterPosZ = 0;
  engine::Vector3 rampDirection;
  engine::Ref<engine::Collider> rampCollider;

  virtual void EnterRamp(const engine::RayHit& hit);
  virtual void ExitRamp(bool stayAtTop);
  // From now on, the character follows the slope of the ramp that was hit.
  void CheckRampMovement(const engine::RayHit& hit);
  // Turns the forward movement of this step along the slope.
  void CalculateRampMovement();

  // --- obstacles

  virtual void HeadOnCollision(engine::Ref<LaneObject> obstacle) = 0;
  virtual void SideCollision(engine::Ref<LaneObject> obstacle) = 0;
  // Returns true if there is an obstacle above the place to which the character moves.
  bool LinecastUp() const;
  // Returns false if this obstacle cannot be punched.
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
  // Called when the player continues after a death. `ResumeRun` follows one second later.
  virtual void RunContinued();
  virtual void ResumeRun();
  // Plays the last animation. `EndRun` follows it.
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

  // The wall of the last wall run. Whoever hits it again returns to its lane instead of running along it.
  engine::Ref<engine::Collider> lastSideHit;
  bool hasUsedSwipe = false;  // the last swipe to a side has led to a wall run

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

  engine::Vector3 lastCenter;  // centre of the body at the end of the last step
};
