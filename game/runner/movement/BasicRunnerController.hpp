#pragma once

#include "engine/content/Asset.hpp"
#include "game/framework/core/GlobalTypes.hpp"
#include "game/runner/movement/BasicRunnerSettings.hpp"
#include "game/runner/movement/MovementController.hpp"

#include <memory>

class BasicRunnerState;
class BasicRunnerStateMachine;
class GeneralConfigsAsset;
class LevelTrigger;
class Zipline;

// The running, jumping and climbing character of a race, the player's and every bot's. Its states move it; it turns
// gestures and contacts into changes of state. What cannot be served at once waits in a `…RequestPending` flag.
class BasicRunnerController : public MovementController {
public:
  using BasicRunnerSettings = ::BasicRunnerSettings;

  BasicRunnerController();
  ~BasicRunnerController() override;

  const BasicRunnerSettings* Settings = nullptr;  // from its creation on the tuning asset's
  void InitSettings(const BasicRunnerSettings& settings);
  const CurveSettings& GetCurveSettings() const override { return Settings->CurveSettings; }

  engine::Ref<engine::CapsuleCollider> SlideCollider;
  engine::Ref<engine::Transform> GroundCheck;  // where the probe for the ground ends
  float ClimbCheckDistance = 1.5f;             // the length of the probe for walls
  engine::Vector3 GroundCheckDif;
  float LaneWidth = 0;
  std::int32_t characterIndex = 0;  // among the characters of the race
  bool goalReached = false;

  // --- life (BasicRunnerController.cpp)

  void Init(float initDistance) override;
  void InitStates() override;
  void DisableController() override;
  void Pause() override;
  void Resume() override;
  void RunContinued() override;
  void ResumeRun() override;
  // Takes no more swipes and slows down.
  void TargetReached() override;
  // Plays a fidget every few seconds from now on.
  void PlayFidget();

  // --- gestures and requests (BasicRunnerController.cpp)

  void Jump(float swipeDistance) override;
  void Slide(float swipeDistance) override;
  bool Hold() override;
  void Release() override { GlideInProgress = false; }
  // Holds are never switched on from here.
  bool CheckEnableProcessHolds() { return false; }
  // Height and length times the modifier.
  void ForceJump(float jumpModifier);

  void RequestJump();
  void RequestSlide();
  void RequestQuickLandRoll();
  void DoubleJumpRequestOnDropping() { ChangeMovementState(MOVEMENTSTATE::Jumping); }
  void ResetJumpCount() { CurrentJumpIndex = 0; }
  void SetGlidingEnabled(bool enabled) { CanStartGlide = enabled; }
  void StopJump();
  void StopSlide();
  void StopLangeChange();
  void ForceStopAllMovement() override;

  bool IsPlayerJump() const;
  bool IsInAir() const;
  bool CanSlideNow() const;
  // Lifting, and neither rising nor changing lanes.
  bool IsHoveringUnderDrone() const;

  bool JumpRequestPending = false;
  bool SlideRequestPending = false;
  bool LandingRequestPending = false;  // running begins with the animation of a landing
  bool StumbleRequestPending = false;  // the next landing is a stumble; no drop of our tracks asks for one
  bool JumpInProgress = false;
  bool DropInProgress = false;
  bool GlideInProgress = false;
  bool CanStartGlide = true;

  // --- states (RunnerTransitions.cpp)

  MOVEMENTSTATE MovementState() const override;
  void SetMovementState(MOVEMENTSTATE state) override;
  void ChangeMovementState(MOVEMENTSTATE next) override;
  BasicRunnerState& CurrentBasicRunnerState() const;
  // By an obstacle that no one climbs.
  void TriggerKnockdown(engine::Ref<LaneObject> hitObject);

  // A state that has ended calls its own, which chooses the next one.
  void OnSlidingStateExit();
  void OnRollingStateExit();
  void OnQuickLandingStateExit();
  void OnStumbleStateExit();
  void OnJumpStateExit();
  void OnWallRunStateExit();
  void OnWallClimbStateExit();
  void OnZiplineStateExit();
  void OnLiftingStateExit();
  void OnBounceLandStateExit();

  // What the states share.
  float nextJumpModifier = 1;         // of height and length; trampolines set it
  std::int32_t CurrentJumpIndex = 0;  // 0 in a first jump, 1 from the double jump on
  const engine::Curve* jumpCurve = nullptr;
  float jumpHeight = 0;
  float jumpDistance = 0;
  engine::Vector3 jumpStartPos;
  bool jumpIsLanding = false;
  float JumpAngle = 0;  // degrees above the horizon
  bool WallSideJumpInProgress = false;
  bool WallRunBasicJumpInProgress = false;
  bool WallRunSideJumpRequestPending = false;
  float WallSideJumpXMovement = 0;  // metres a second; the drop after a side jump drifts on with it
  bool ClimbingBlocked = false;     // it hangs under a roof
  engine::Ref<Zipline> activeZipline;
  bool inZipline = false;
  bool exitingZipline = false;
  bool ziplineQuickEnter = false;
  bool DropFromRoto = false;       // from the drone's letting go until it lands
  bool dropDownRequested = false;  // there is nothing under its feet, and the lane change must end first

  // --- lanes (RunnerLaneChanges.cpp)

  void MoveRight(float swipeDistance) override;
  void MoveLeft(float swipeDistance) override;
  void ChangeLane(std::int32_t requestedLane);
  // To `RequestedLane`, from the next step on.
  void RequestLaneChange();
  void LaneChangeFinished();
  // Puts it in the middle of the nearest lane at once.
  void CheckLanePosition();
  // These two let it glide there, unless it is changing lanes.
  void WarpToClosestLane();
  void WarpToCurrentLane();
  // This step's share of a side jump off a wall, as far as the outermost lane.
  void DriftSideways();
  bool LaneChangeRequestPending = false;

  // A wall at this side (+1 right, -1 left) that it could run along; nothing hit: none.
  engine::RayHit CheckWallLaneChangeHit(float direction) const;
  engine::RayHit FurtherCheckWallLaneChangeHit(float direction, float far) const;
  engine::RayHit CheckWallJumpLaneChangeHit(float direction) const;
  bool CheckWallHitLaneChangeOnRamp(float direction) const;

  // --- ground and walls (RunnerGroundChecks.cpp)

  bool OnHighGround = false;  // it stands on an object
  bool OnWall = false;        // an obstacle is right ahead
  bool destroyObstaclesOnLanding = false;

  // The middle of the standing body, where most probes begin.
  engine::Vector3 BodyCenter() const;
  engine::RayHit LinecastGround() const;
  // An obstacle right ahead. A ramp there is entered instead.
  engine::RayHit LinecastWall();
  engine::RayHit IsSlideUnderObstacle() const;
  engine::RayHit LineCastWallCheckOnObstacle() const;
  bool WallCheckWhileDropping(float holeStartZ) const;
  void LandToPos(float x, float y, float z);
  void DoLanding();
  void EnterRamp(const engine::RayHit& hit) override;
  void ExitRamp(bool stayAtTop) override;

  // --- triggers, hits and falls (RunnerContacts.cpp)

  void OnSpeedTrigger(GLOBALTYPE type);
  void HeadOnCollision(engine::Ref<LaneObject> obstacle) override;
  void SideCollision(engine::Ref<LaneObject> obstacle) override;
  void DropDownIntoAbyss();
  // The drone comes for it, and searches from here for a place to rise.
  void SetRotoActive(const engine::Vector3& initialPosition);
  // The player has crossed the finish line.
  void GameOver();

  void onCreate() override;
  void onEnable() override;
  void onDisable() override { Pause(); }
  void onDestroy() override { Pause(); }

  FIELDS(SlideCollider, GroundCheck, ClimbCheckDistance)

protected:
  void ControllerUpdate() override;
  void CheckWallHit() override;
  void OnEnter(const engine::RayHit& hit) override;
  void CheckHighGround() override;
  void ControllerLateCheck() override;
  void HoleTriggerEvent(const engine::RayHit& hit) override;
  void LiftingStateHit(const engine::RayHit& hit) override;
  void ClimbStateHit(const engine::RayHit& hit) override;

private:
  // A lane change runs from one progress to another along the curve of the settings; a return runs back to 0.
  void ForgetLastRun();
  void KillFallRoutines();
  engine::Routine SlowDown();
  engine::Routine FidgetLoop();

  bool CanJumpNow() const { return !IsOnRamp && !LaneChangeInProgress; }
  MOVEMENTSTATE TargetOf(MOVEMENTSTATE request) const;
  void SetOnGround(bool onGround);
  void ToRunning();
  void ToJumping();
  void ToDropping();
  void ToSliding();
  void ToQuickLanding();
  void ToRolling();
  void ToFreeFalling();
  void ToWallRun();
  void ToWallClimb();
  void ToResuming();
  void ToLifting();
  void ToZipline();
  void ToStumble();
  void ToBounceLand();
  void KnockDownBoosted();
  void ThrowBack();
  void FallDead();
  void SettleInLane();
  MOVEMENTSTATE ChoiceAfterWall() const;

  void MoveSideways(std::int32_t direction);
  void StartWallRun(const engine::RayHit& wall, float direction);
  void LaneChangeUpdate();
  void GlideToLane(std::int32_t lane);
  void PerformLaneChange();
  void BeginReturn();
  void BeginNewLaneChange();
  void LaneChangeProgressCheck();
  void CheckWallSideJumpWallHit();

  bool ShouldKeepToLane() const;
  void CheckSlideUnderObstacle();
  void StandOn(const engine::RayHit& ground);
  void LandOnTouchedObstacles();
  void CheckLostFooting(bool wasHigh);
  bool IsStillOnRamp();
  bool IsObstacleInLane(const engine::RayHit& hit) const;
  void LandAtHeight(float y);
  void ClearObstaclesAhead();

  void HandleTrigger(const engine::RayHit& hit, const LevelTrigger& trigger);
  void HandleTrigger_StartingBlockTrigger(const LevelTrigger& trigger);
  void HandleTrampoline(float modifier, float stamina);
  void HandleLayerChange(const LevelTrigger& trigger);
  void HandleFinishLine();
  void HandleZipline(const LevelTrigger& trigger);
  engine::Routine HandleSpeedTrigger(float change);
  engine::Routine DroppingIntoMist(bool wasLifted);
  float RescueSpotZ(float z) const;

  engine::Asset<GeneralConfigsAsset> tuning;  // keeps `Settings` alive when the server replaces the asset
  std::unique_ptr<BasicRunnerStateMachine> movementSM;
  float laneChangeStartX = 0, laneChangeEndX = 0;
  float laneChangeStartProgress = 0, laneChangeEndProgress = 1;
  float laneChangeFurthestShare = 1;  // of the way; a return begins at its own
  float laneChangeDuration = 0;
  double laneChangeRequestTime = 0, laneChangeStartTime = 0;
  bool returnToLane = false;
  engine::Bounds currentHole;
  engine::Ref<engine::Collider> currSlidingObstacle;
  engine::Ref<LaneObject> currKnockdownObstacle;  // knocks it down only once
  engine::RoutineHandle SlowDownHandle, DropToMistHandle, SpeedTriggerHandle, fidgetRoutineHandle;
};
