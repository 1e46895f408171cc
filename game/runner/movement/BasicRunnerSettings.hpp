/*
 * Holds the tunable numbers and curves of character movement in three structs, each extending the
 * one before: speeds, then transitions and body tilt, then the values for the single moves. These
 * are plain data with defaults, apart from the speed overrides in the base. An override remembers
 * the speed it found the first time and works from that value afterwards, so the speed in use and
 * the remembered one must be kept apart. Each struct also names its own fields in a FIELDS list,
 * which has to change together with the members.
 */
#pragma once

#include "engine/base/Curve.hpp"
#include "engine/base/Math.hpp"
#include "game/presentation/world/CurveSettings.hpp"

#include <cmath>
#include <cstdint>
#include <limits>

// Holds the two speeds and the state of their overrides. Starting from a speed of 20,
// OverrideMovementSpeed(1.5) keeps 20 as the original and sets 30; a second call with 1.5 gives 30
// again, not 45, and a call with 1 goes back to 20.
struct BaseMovementSettings {
  ::CurveSettings CurveSettings;
  // After the first override, a value written here directly is not taken as the new original: the
  // next multiplier still starts from the remembered one.
  float MovementSpeed = 20;           // metres per second
  // Independent of MovementSpeed: overriding one speed neither changes nor limits the other, so a
  // caller that wants both scaled has to make both calls.
  float MaxMovementSpeed = 40;        // metres per second
  float HitInterruptDuration = 0.1f;  // unread
  FIELDS(CurveSettings, MovementSpeed, MaxMovementSpeed, HitInterruptDuration)

  // The overrides replace the original value, so that repeating one changes nothing.
  void OverrideMovementSpeed(float mult) { MovementSpeed = original(OrigMovementSpeed, MovementSpeed) * mult; }
  // Works like the override of MovementSpeed, but with its own remembered value: 40 with a factor
  // of 1.5 gives 60, however often it is repeated.
  void OverrideMaxMovementSpeed(float mult) {
    MaxMovementSpeed = original(OrigMaxMovementSpeed, MaxMovementSpeed) * mult;
  }
  void OverrideMovementSpeedAbs(float value) {
    // Called only for its side effect. The old speed must be remembered before the next line
    // overwrites it; otherwise a later multiplier would start from the absolute value. With 20 at
    // first, an absolute 35 followed by a factor of 2 gives 40, not 70.
    original(OrigMovementSpeed, MovementSpeed);
    MovementSpeed = value;
  }
  void OverrideMaxMovementSpeedAbs(float value) {
    original(OrigMaxMovementSpeed, MaxMovementSpeed);
    MaxMovementSpeed = value;
  }
  // Returns the present speed divided by the original one.
  float MovementSpeedMult() const { return std::isnan(OrigMovementSpeed) ? 1 : MovementSpeed / OrigMovementSpeed; }

  // The original values; NaN before the first override.
  float OrigMovementSpeed = std::numeric_limits<float>::quiet_NaN();
  // Outside the FIELDS list, like the other remembered speed, because it is state of the overrides
  // and not a setting.
  float OrigMaxMovementSpeed = std::numeric_limits<float>::quiet_NaN();

private:
  // Stores the present speed on the first call and returns the stored one from then on. NaN marks
  // "not stored yet", so that 0 remains a valid original; the test needs isnan because NaN is
  // unequal even to itself.
  static float original(float& kept, float present) {
    if (std::isnan(kept)) kept = present;
    return kept;
  }
};

struct MovementSettings : BaseMovementSettings {
  engine::Curve TransitionJumpCurve;    // unread
  float TransitionJumpCurveHeight = 0;  // unread
  // MovementController reads this through a pointer each time it sets the rotation, so a change
  // shows at the next such call.
  float CharacterForwardRotation = 0;   // degrees about the x axis
  FIELDS_AFTER(BaseMovementSettings, TransitionJumpCurve, TransitionJumpCurveHeight, CharacterForwardRotation)
};

// Shared by the player, bots and ghosts. Distances are in metres, durations in seconds. Fields marked "unread" have no
// effect.
struct BasicRunnerSettings : MovementSettings {
  // Lane change.
  float LaneChangeDuration = 1;
  engine::Curve LaneChangeMovementCurve;

  // Slide.
  float SlideDistance = 5;
  float SlideChangeDistance = 1;  // unread

  // Jumps.
  float JumpDistance = 5;
  engine::Curve JumpCurve;
  float JumpHeight = 1.5f;
  // A length and not a time: at the default 20 m/s, 5 metres pass in 0.25 seconds, at 40 m/s in
  // 0.125.
  float DoubleJumpDistance = 5;
  float DoubleJumpHeight = 1;
  engine::Curve DoubleJumpCurve;

  // Falling and stumbling.
  float DropSpeed = 10;
  float FreeFallingDropSpeed = 15;  // unread
  // A factor, not a speed: 0.5 turns 20 m/s into 10.
  float FreeFallingForwardSpeedMultiplier = 0.5f;
  float StumbleDropDistanceTreshold = 4;
  engine::Curve StumbleSlowDownCurve;
  float StumbleSlowDownDuration = 1;
  float StumbleAccelerationStartTime = 1;  // unread

  // Wall climb.
  float wallClimbSpeed = 0;
  engine::Curve wallClimbEndJumpCurve;
  float wallClimbEndJumpHeight = 1;
  engine::Curve wallClimbEndAccelerationCurve;
  // Separate from LaneChangeDuration and RotoLaneChangeDuration. All three default to 1, but
  // tuning one leaves the others as they are.
  float WallClimbLaneChangeDuration = 1;
  float WallClimbLaneChangeJumpHeight = 1;  // unread
  engine::Curve WallClimbLaneChangeMovementCurve;
  engine::Curve WallClimbLaneChangeJumpCurve;  // unread
  engine::Curve WallClimbSideJumpAccelerationCurve;

  // Wall run.
  float WallRunStartingPhaseDuration = 1;
  float WallRunEndingPhaseDuration = 1;
  float WallRunTopHeight = 2;
  engine::Curve WallRunHeightCurve;  // unread
  // By default equal to the starting and ending phases together, 1 + 1 = 2 seconds. Nothing here
  // keeps the three in step when one is changed.
  float WallRunDuration = 2;
  float WallRunDropSpeed = 10;
  // An integer, as is the distance below: 3.5 would be stored as 3, and dividing one by another
  // integer drops the fraction unless it is converted to float first.
  std::int32_t WallRunSideJumpHeight = 3;
  std::int32_t WallRunSideJumpDistance = 3;
  float WallRunSideJumpSpeed = 3;
  float WallRunSideForwardSpeed = 3;
  engine::Curve WallRunSideJumpCurve;

  // Speeding up after a climb or a drop.
  float climbToRunAccelerationTime = 0;
  engine::Curve climbToRunAccelerationCurve;
  float climbEndMovementSpeedPercentage = 0;
  float climbEndSideJumpMovementSpeedPercentage = 0;
  float droppingToRunAccelerationTime = 0;
  engine::Curve droppingToRunAccelerationCurve;

  // Ramps.
  float rampEnterTargetSpeedMultiplier = 0.9f;
  float rampEnterDecelerationTime = 0;
  engine::Curve rampEnterDecelerationCurve;

  // Quick landing, and the edge that counts as safe.
  float QuickLandingSpeed = 30;
  float QuickLandingRollDistance = 5;
  float SafeEdgeThreshold = 1;  // unread

  // Pogo stick and glide.
  float PogostickJumpDistance = 5;  // unread
  engine::Curve PogostickJumpCurve;
  float PogostickJumpHeight = 1.5f;  // unread
  float GlideSpeed = 2;              // unread

  // Falls and the rescue drone.
  float FallActivationHeight = -2;
  float RotoActivationDuration = 0.5f;
  float LiftHeight = 0;
  float LiftUpSpeed = 0;
  float LiftForwardSpeed = 0;
  float LiftDroppingSpeed = 2;
  float LiftDroppingForwardSpeed = 1;
  // A velocity by axis: nothing sideways, 6 m/s up and 7 m/s forward, which is about 9.2 m/s along
  // the path.
  engine::Vector3 RotoFadeAwaySpeed{0, 6, 7};
  float RotoLaneChangeDuration = 1;

  // Bounce landing, zipline, stamina.
  engine::Curve BounceLandAccelerationCurve;
  engine::Curve ZipBlend;
  engine::Curve ZipSpeedUpCurve;
  float ZipReactDistance = 2.5f;       // unread
  engine::Curve StaminaSlowdownCurve;  // unread

  // Camera.
  float SPCameraDefaultFOV = 65;           // unread
  float MPCameraDefaultFOV = 75;           // unread
  float CameraSpeedUpFOV = 95;             // unread
  float CameraSpeedDownFOV = 55;           // unread
  float CameraDefaultXRotation = 25;       // unread
  float CameraSpeedUpXRotation = 30;       // unread
  float CameraSpeedDownXRotation = 20;     // unread
  float CameraSpeedChangeDuration = 1.5f;  // unread

  // How a hit character flies.
  float colFlySideDistance = 3;
  float colFlySideHeight = 3;
  float colFlySideDuration = 1.5f;
  float colFlySideBounceReduction = 0.6f;
  // Lower end of a range whose upper end is the next field, so it must not exceed that one. The
  // default range runs from -1 to 0, whereas the x ranges further down are symmetrical about 0.
  float colFlySideMinZOffset = -1;
  float colFlySideMaxZOffset = 0;
  std::int32_t colFlySideMaxBounces = 2;
  float colFlyBackDistance = 7;
  float colFlyBackHeight = 7;
  float colFlyBackDuration = 1.5f;
  float colFlyBackBounceReduction = 0.6f;
  float colFlyBackMinXOffset = -1;
  float colFlyBackMaxXOffset = 1;
  std::int32_t colFlyBackMaxBounces = 2;
  float colFront1DistanceZ = 3;
  float colFront1Duration = 1.5f;
  float colFront1MinXOffset = -1;
  float colFront1MaxXOffset = 1;
  float colFront2DistanceZ = 3;
  float colFront2Duration = 1.5f;
  float colFront2MinXOffset = -1;
  float colFront2MaxXOffset = 1;
  float colBoostBasicDistanceZ = 1;
  float colBoostBasicDuration = 1.5f;

  // Names the members of this struct in the order of their declaration; those of the bases are in
  // their own lists. The fields marked unread are included too, so removing one means removing it
  // here as well.
  FIELDS_AFTER(MovementSettings,
      LaneChangeDuration,
      LaneChangeMovementCurve,
      SlideDistance,
      SlideChangeDistance,
      JumpDistance,
      JumpCurve,
      JumpHeight,
      DoubleJumpDistance,
      DoubleJumpHeight,
      DoubleJumpCurve,
      DropSpeed,
      FreeFallingDropSpeed,
      FreeFallingForwardSpeedMultiplier,
      StumbleDropDistanceTreshold,
      StumbleSlowDownCurve,
      StumbleSlowDownDuration,
      StumbleAccelerationStartTime,
      wallClimbSpeed,
      wallClimbEndJumpCurve,
      wallClimbEndJumpHeight,
      wallClimbEndAccelerationCurve,
      WallClimbLaneChangeDuration,
      WallClimbLaneChangeJumpHeight,
      WallClimbLaneChangeMovementCurve,
      WallClimbLaneChangeJumpCurve,
      WallClimbSideJumpAccelerationCurve,
      WallRunStartingPhaseDuration,
      WallRunEndingPhaseDuration,
      WallRunTopHeight,
      WallRunHeightCurve,
      WallRunDuration,
      WallRunDropSpeed,
      WallRunSideJumpHeight,
      WallRunSideJumpDistance,
      WallRunSideJumpSpeed,
      WallRunSideForwardSpeed,
      WallRunSideJumpCurve,
      climbToRunAccelerationTime,
      climbToRunAccelerationCurve,
      climbEndMovementSpeedPercentage,
      climbEndSideJumpMovementSpeedPercentage,
      droppingToRunAccelerationTime,
      droppingToRunAccelerationCurve,
      rampEnterTargetSpeedMultiplier,
      rampEnterDecelerationTime,
      rampEnterDecelerationCurve,
      QuickLandingSpeed,
      QuickLandingRollDistance,
      SafeEdgeThreshold,
      PogostickJumpDistance,
      PogostickJumpCurve,
      PogostickJumpHeight,
      GlideSpeed,
      FallActivationHeight,
      RotoActivationDuration,
      LiftHeight,
      LiftUpSpeed,
      LiftForwardSpeed,
      LiftDroppingSpeed,
      LiftDroppingForwardSpeed,
      RotoFadeAwaySpeed,
      RotoLaneChangeDuration,
      BounceLandAccelerationCurve,
      ZipBlend,
      ZipSpeedUpCurve,
      ZipReactDistance,
      StaminaSlowdownCurve,
      SPCameraDefaultFOV,
      MPCameraDefaultFOV,
      CameraSpeedUpFOV,
      CameraSpeedDownFOV,
      CameraDefaultXRotation,
      CameraSpeedUpXRotation,
      CameraSpeedDownXRotation,
      CameraSpeedChangeDuration,
      colFlySideDistance,
      colFlySideHeight,
      colFlySideDuration,
      colFlySideBounceReduction,
      colFlySideMinZOffset,
      colFlySideMaxZOffset,
      colFlySideMaxBounces,
      colFlyBackDistance,
      colFlyBackHeight,
      colFlyBackDuration,
      colFlyBackBounceReduction,
      colFlyBackMinXOffset,
      colFlyBackMaxXOffset,
      colFlyBackMaxBounces,
      colFront1DistanceZ,
      colFront1Duration,
      colFront1MinXOffset,
      colFront1MaxXOffset,
      colFront2DistanceZ,
      colFront2Duration,
      colFront2MinXOffset,
      colFront2MaxXOffset,
      colBoostBasicDistanceZ,
      colBoostBasicDuration)
};
