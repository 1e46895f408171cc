/*
 * Turns the names of animator parameters into integer ids at compile time, so that code driving
 * the animator passes numbers instead of strings. The hashed text has to match the parameter's
 * name in the animator, whereas the constant's own name is free. All ids share one integer type,
 * so the compiler notices neither a misspelt text nor a wrong setter. The caller must pair
 * triggers with `setTrigger`, bools with `setBool` and numbers with a numeric setter such as
 * `setInt`. The members are static, so deriving from the struct adds no data to an object.
 */
#pragma once

#include "engine/base/Hash.hpp"

// The parameters of a runner's animator. Controllers and states derive from this struct, so that they can use the short
// names.
struct RunnerAnimatorIds {
  // Triggers.
  static constexpr std::int32_t ChangeLaneLeftId = engine::hash("ChangeLaneLeft");
  static constexpr std::int32_t ChangeLaneRightId = engine::hash("ChangeLaneRight");
  static constexpr std::int32_t RunId = engine::hash("Run");
  static constexpr std::int32_t SlideId = engine::hash("Slide");
  static constexpr std::int32_t EndSlideId = engine::hash("EndSlide");
  static constexpr std::int32_t JumpId = engine::hash("Jump");
  static constexpr std::int32_t LandId = engine::hash("Land");
  static constexpr std::int32_t LandingId = engine::hash("Landing");
  static constexpr std::int32_t RollId = engine::hash("Roll");
  static constexpr std::int32_t LandQuicklyId = engine::hash("LandQuickly");
  static constexpr std::int32_t DropId = engine::hash("Drop");
  static constexpr std::int32_t GlideID = engine::hash("Glide");
  static constexpr std::int32_t StumbleFallId = engine::hash("StumbleFall");
  // `SideCollision` picks this one when the obstacle's x is smaller than the runner's, and the
  // right one otherwise.
  static constexpr std::int32_t SideCollisionLeftId = engine::hash("SideCollisionLeft");
  static constexpr std::int32_t SideCollisionRightId = engine::hash("SideCollisionRight");
  // The animator knows this parameter as `SideCollisionWallHit`, so search for that text rather
  // than for the constant's name.
  static constexpr std::int32_t sideCollision = engine::hash("SideCollisionWallHit");
  // This trigger is separate from the bools `Climbing` and `ClimbCollide` further down, which keep
  // their value until they are changed.
  static constexpr std::int32_t ClimbTriggerId = engine::hash("Climb");
  static constexpr std::int32_t ZiplineID = engine::hash("Zipline");
  static constexpr std::int32_t BoostCollisionId = engine::hash("BoostCollision");
  // `PerformPunch` hands this id to the cape as well as to the runner's own animator, so a change
  // affects both.
  static constexpr std::int32_t HitID = engine::hash("Hit");
  static constexpr std::int32_t DeathId = engine::hash("Death");
  static constexpr std::int32_t ContinueId = engine::hash("Continue");
  // `RunEnded` sets this trigger and delays the end of the run by the length of the end clip.
  static constexpr std::int32_t EndId = engine::hash("End");
  static constexpr std::int32_t PrepareID = engine::hash("Prepare");
  static constexpr std::int32_t IdleId = engine::hash("Idle");
  static constexpr std::int32_t FidgetId = engine::hash("Fidget");
  static constexpr std::int32_t OutOfStaminaID = engine::hash("OutOfStamina");
  static constexpr std::int32_t OutOfStaminaWallID = engine::hash("OutOfStaminaWall");
  static constexpr std::int32_t CompleteGoalID = engine::hash("Complete_Goal");
  static constexpr std::int32_t FinishInstantId = engine::hash("FinishInstant");
  static constexpr std::int32_t SuperHeroLandId = engine::hash("SuperHeroLand");

  // Bools.
  static constexpr std::int32_t OnGroundId = engine::hash("OnGround");
  // Set at the finish line together with `GoalType`, and cleared by `SetRunningState`.
  static constexpr std::int32_t FinishId = engine::hash("Finish");
  static constexpr std::int32_t HasHighJumpId = engine::hash("HasHighJump");
  static constexpr std::int32_t SuperHeroID = engine::hash("SuperHero");
  static constexpr std::int32_t RemoveEyelidsID = engine::hash("RemoveEyelids");
  static constexpr std::int32_t RemoveEyesID = engine::hash("RemoveEyes");
  static constexpr std::int32_t FreezeEyelidMotionID = engine::hash("FreezeEyelidMotion");
  // Not to be confused with the trigger `StumbleFall`, which is a parameter of its own.
  static constexpr std::int32_t StumbleId = engine::hash("Stumble");
  static constexpr std::int32_t ClimbCollideId = engine::hash("ClimbCollide");
  static constexpr std::int32_t ClimbingId = engine::hash("Climbing");
  static constexpr std::int32_t ClimbStoppedID = engine::hash("WallClimbStopped");
  static constexpr std::int32_t EnterId = engine::hash("EndClimbToEnter");
  // The text ends in `LaneChange`, while the constant says `ChangeLane`. The direction is a
  // separate number, `WallClimbLaneChangeDirection`.
  static constexpr std::int32_t WallClimbChangeLaneId = engine::hash("WallClimbLaneChange");
  static constexpr std::int32_t wallRunID = engine::hash("WallRun");
  static constexpr std::int32_t wallRunJumpID = engine::hash("WallRunJump");
  static constexpr std::int32_t liftingUpID = engine::hash("LiftingUp");
  static constexpr std::int32_t liftFallingID = engine::hash("LiftFalling");
  static constexpr std::int32_t liftBounceID = engine::hash("LiftBounce");

  // Numbers.
  static constexpr std::int32_t RunSpeedId = engine::hash("RunSpeed");
  static constexpr std::int32_t SlideTypeIndexId = engine::hash("SlideTypeIndex");
  static constexpr std::int32_t JumpTypeID = engine::hash("JumpType");
  static constexpr std::int32_t JumpTypeIndexID = engine::hash("JumpTypeIndex");
  static constexpr std::int32_t WallClimbLaneChangeDirectionId = engine::hash("WallClimbLaneChangeDirection");
  static constexpr std::int32_t wallRunDirectionID = engine::hash("WallRunDirection");
  static constexpr std::int32_t FidgetTypeId = engine::hash("FidgetType");
  static constexpr std::int32_t GadgetTypeId = engine::hash("GadgetType");
  static constexpr std::int32_t GadgetTypeClimbId = engine::hash("GadgetType_Climb");
  static constexpr std::int32_t GadgetTypeWallRunId = engine::hash("GadgetType_WallRun");
  // The finish line writes 0 here for a runner that has qualified and 1 for one that has not.
  static constexpr std::int32_t GoalType = engine::hash("GoalType");
  // Holds the number of a `CollisionAnimType`. `PlayDeathAnim` writes it before it sets the
  // `Death` trigger.
  static constexpr std::int32_t DeathAnimTypeId = engine::hash("DeathAnimType");
};
