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

// The character of a race that runs, jumps and climbs; used by the player and by every bot. The state objects move it.
// This class turns swipes and contacts into changes of state. A request that cannot be carried out at once sets a
// `…RequestPending` flag.
class BasicRunnerController : public MovementController {
public:
  using BasicRunnerSettings = ::BasicRunnerSettings;

  BasicRunnerController();
  ~BasicRunnerController() override;

  const BasicRunnerSettings* Settings = nullptr;  // the settings of the tuning asset
  void InitSettings(const BasicRunnerSettings& settings);
  const CurveSettings& GetCurveSettings() const override { return Settings->CurveSettings; }

  engine::Ref<engine::CapsuleCollider> SlideCollider;
  engine::Ref<engine::Transform> GroundCheck;  // end point of the line cast for the ground
  float ClimbCheckDistance = 1.5f;             // length of the line cast for walls, in metres
  engine::Vector3 GroundCheckDif;
  float LaneWidth = 0;
  std::int32_t characterIndex = 0;  // index among the characters of the race
  bool goalReached = false;

  // --- start, pause and end (BasicRunnerController.cpp)

  void Init(float initDistance) override;
  void InitStates() override;
  void DisableController() override;
  void Pause() override;
  void Resume() override;
  void RunContinued() override;
  void ResumeRun() override;
  // Ignores further swipes and slows down.
  void TargetReached() override;
  // Plays an idle animation every few seconds from now on.
  void PlayFidget();

  // --- swipes and requests (BasicRunnerController.cpp)

  void Jump(float swipeDistance) override;
  void Slide(float swipeDistance) override;
  bool Hold() override;
  void Release() override { GlideInProgress = false; }
  // Always returns false: this class never enables holds.
  bool CheckEnableProcessHolds() { return false; }
  // Jumps with height and length multiplied by `jumpModifier`.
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
  // Returns true while the drone carries the runner and is neither rising from the hole nor changing lane.
  bool IsHoveringUnderDrone() const;

  bool JumpRequestPending = false;
  bool SlideRequestPending = false;
  bool LandingRequestPending = false;  // the next run state starts with the landing animation
  // The next landing is a stumble. At present, no code of the game sets this to true.
  bool StumbleRequestPending = false;
  bool JumpInProgress = false;
  bool DropInProgress = false;
  bool GlideInProgress = false;
  bool CanStartGlide = true;

  // --- states (RunnerTransitions.cpp)

  MOVEMENTSTATE MovementState() const override;
  void SetMovementState(MOVEMENTSTATE state) override;
  void ChangeMovementState(MOVEMENTSTATE next) override;
  BasicRunnerState& CurrentBasicRunnerState() const;
  // Called for an obstacle that knocks the runner down instead of being climbed.
  void TriggerKnockdown();

  // Each of these is called by the state that has ended, and chooses the next state.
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

  // Values shared by the states.
  float nextJumpModifier = 1;         // factor for height and length of the next jump; trampolines set it
  std::int32_t CurrentJumpIndex = 0;  // 0 during a first jump, 1 from the double jump on
  const engine::Curve* jumpCurve = nullptr;
  float jumpHeight = 0;
  float jumpDistance = 0;
  engine::Vector3 jumpStartPos;
  bool jumpIsLanding = false;
  float JumpAngle = 0;  // degrees above the horizontal
  bool WallSideJumpInProgress = false;
  bool WallRunBasicJumpInProgress = false;
  bool WallRunSideJumpRequestPending = false;
  float WallSideJumpXMovement = 0;  // metres per second; also used by the drop after a side jump
  bool ClimbingBlocked = false;     // the runner hangs below a roof and cannot climb further
  engine::Ref<Zipline> activeZipline;
  bool inZipline = false;
  bool exitingZipline = false;
  bool ziplineQuickEnter = false;
  bool DropFromRoto = false;       // true from the release by the drone until the landing
  bool dropDownRequested = false;  // the ground is missing, but a lane change has to end before the fall starts

  // --- lanes (RunnerLaneChanges.cpp)

  void MoveRight(float swipeDistance) override;
  void MoveLeft(float swipeDistance) override;
  void ChangeLane(std::int32_t requestedLane);
  // Starts the change to `RequestedLane` in the next step.
  void RequestLaneChange();
  void LaneChangeFinished();
  // These three move the runner to the middle of a lane, unless it is changing lane: gradually, except for a few
  // centimetres.
  void CheckLanePosition();
  void WarpToClosestLane();
  void WarpToCurrentLane();
  // Moves the runner sideways during a side jump off a wall, at most to the outermost lane.
  void DriftSideways();
  bool LaneChangeRequestPending = false;

  // Returns a wall on this side (+1 right, -1 left) that the runner could run along, or an empty hit.
  engine::RayHit CheckWallLaneChangeHit(float direction) const;
  engine::RayHit FurtherCheckWallLaneChangeHit(float direction, float far) const;
  engine::RayHit CheckWallJumpLaneChangeHit(float direction) const;
  bool CheckWallHitLaneChangeOnRamp(float direction) const;
  bool IsObstacleBefore(const engine::RayHit& wall) const;

  // --- ground and walls (RunnerGroundChecks.cpp)

  bool OnHighGround = false;  // the runner stands on an object
  bool OnWall = false;        // an obstacle is directly ahead
  bool destroyObstaclesOnLanding = false;

  // Returns the centre of the standing body, where most line casts begin.
  engine::Vector3 BodyCenter() const;
  engine::RayHit LinecastGround() const;
  // Returns an obstacle directly ahead, or an empty hit. If there is a ramp, the runner enters it.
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
  // Calls the drone, which searches for a place to rise, starting at `initialPosition`.
  void SetRotoActive(const engine::Vector3& initialPosition);
  // Called when the player has crossed the finish line.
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

  void ForgetSwipeToSide();
  void MoveSideways(std::int32_t direction);
  void StartWallRun(const engine::RayHit& wall, float direction);
  void LaneChangeUpdate();
  // Returns false if no lane change is in progress, or if the fall has already waited for as long as one takes.
  bool PostponeFall();
  void GlideToLane(std::int32_t lane);
  void PerformLaneChange();
  void BeginReturn();
  void BeginNewLaneChange();
  void RecordLaneChange() const;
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

  engine::Asset<GeneralConfigsAsset> tuning;  // keeps `Settings` valid if a message from the server replaces the asset
  std::unique_ptr<BasicRunnerStateMachine> movementSM;
  // A lane change moves from the start progress to the end progress along `LaneChangeMovementCurve`. When the runner
  // returns to its old lane, the end progress is 0.
  float laneChangeStartX = 0, laneChangeEndX = 0;
  float laneChangeStartProgress = 0, laneChangeEndProgress = 1;
  float laneChangeFurthestShare = 1;  // limit for the part of the way covered; a return begins at its own
  float laneChangeDuration = 0;
  double laneChangeRequestTime = 0, laneChangeStartTime = 0;
  bool returnToLane = false;
  float fallDelay = 0;  // seconds for which lane changes have delayed the fall that is due
  engine::Bounds currentHole;
  engine::Ref<engine::Collider> currSlidingObstacle;
  engine::Ref<LaneObject> currKnockdownObstacle;  // knocks the runner down only once
  float lastWallZ = 0;                            // where the last climb began
  engine::RoutineHandle SlowDownHandle, DropToMistHandle, SpeedTriggerHandle, fidgetRoutineHandle;
};
