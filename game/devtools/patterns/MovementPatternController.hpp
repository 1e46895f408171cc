#pragma once

#include "engine/base/Curve.hpp"
#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

class MovementPattern;

// With ConstantSpeedJumping, jumps have the length at which the average speed, with the rests, is MovementSpeed.
ENUM(MovementStyle, std::int32_t, None, ConstantSpeed, ConstantSpeedJumping, FreeJumping)

struct MovementPatternSettings {
  engine::Asset<::MovementPattern> MovementPattern;
  ::MovementStyle MovementStyle{};
  float MovementSpeed = 1;
  float JumpSpeed = 2;
  float JumpHeight = 10;
  float JumpDistance = 1;  // only for FreeJumping
  float JumpInterval = 1;  // seconds of rest between two jumps
  FIELDS(MovementPattern, MovementStyle, MovementSpeed, JumpSpeed, JumpHeight, JumpDistance, JumpInterval)
};

// Moves its object along a pattern that begins where the object stands. Times are in seconds of game time, which the
// time scale changes.
class MovementPatternController : public engine::Behaviour {
public:
  using MovementStyle = ::MovementStyle;

  MovementPatternSettings settings;
  engine::Vector3 ForwadDirection = engine::Vector3::forward;
  engine::Vector3 RightDirection = engine::Vector3::right;
  engine::Vector3 UpDirection = engine::Vector3::up;
  engine::Ref<engine::Transform> JumpObject;  // a child that goes up and down in a jump
  engine::Curve jumpCurve;                    // its height during the jump, as a share of JumpHeight
  bool automatic = false;                     // false: the owner calls GetNextPosition
  FIELDS(settings, ForwadDirection, RightDirection, UpDirection, JumpObject, jumpCurve, automatic)

  engine::Vector3 StartingWorldPosition;
  float CurrentProgress = 0;  // distance along the pattern; in a jump, that of the landing point

  // Advances the movement and returns the object's new position in the world.
  engine::Vector3 GetNextPosition(float time, float deltaTime);
  bool IsInAir(float time) const { return JumpTime > LandingTime || time < LandingTime; }
  bool CanJump(float time) const { return !IsInAir(time) && time > LandingTime + settings.JumpInterval; }
  void Jump(float time);
  // Runs one step of a jump and returns the position on the path. Also moves JumpObject, and ends the jump at the
  // landing point.
  engine::Vector3 CalculateJumpPosition(float time, float deltaTime);
  // Swaps right and left, also for the rest of a jump.
  void ChangeDirection();
  void ReactToCollision() { ChangeDirection(); }

  void onStart() override;
  void onFrame() override;

private:
  engine::Vector3 pointAt(float progress) const;

  float JumpTime = -3;
  float LandingTime = -2;
  // Relative to the start of the pattern.
  engine::Vector3 CurrentPathPosition, JumpPathPosition, LandingPathPosition;
};
