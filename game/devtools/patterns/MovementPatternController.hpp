#pragma once

#include "engine/base/Curve.hpp"
#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

class MovementPattern;

// ConstantSpeedJumping makes its jumps so long that, rests included, it keeps MovementSpeed.
ENUM(MovementStyle, std::int32_t, None, ConstantSpeed, ConstantSpeedJumping, FreeJumping)

struct MovementPatternSettings {
  engine::Asset<::MovementPattern> MovementPattern;
  ::MovementStyle MovementStyle{};
  float MovementSpeed = 1;
  float JumpSpeed = 2;
  float JumpHeight = 10;
  float JumpDistance = 1;  // of FreeJumping
  float JumpInterval = 1;  // seconds of rest
  FIELDS(MovementPattern, MovementStyle, MovementSpeed, JumpSpeed, JumpHeight, JumpDistance, JumpInterval)
};

// Moves its object along a pattern, from wherever it stands. Times are seconds of the scaled clock.
class MovementPatternController : public engine::Behaviour {
public:
  using MovementStyle = ::MovementStyle;

  MovementPatternSettings settings;
  engine::Vector3 ForwadDirection = engine::Vector3::forward;
  engine::Vector3 RightDirection = engine::Vector3::right;
  engine::Vector3 UpDirection = engine::Vector3::up;
  engine::Ref<engine::Transform> JumpObject;  // a child that rises in jumps,
  engine::Curve jumpCurve;                    // by this share of JumpHeight
  bool automatic = false;                     // else its owner asks for the positions
  FIELDS(settings, ForwadDirection, RightDirection, UpDirection, JumpObject, jumpCurve, automatic)

  engine::Vector3 StartingWorldPosition;
  float CurrentProgress = 0;  // along the pattern; in a jump, of the landing

  // Advances, and tells where in the world the object belongs now.
  engine::Vector3 GetNextPosition(float time, float deltaTime);
  bool IsInAir(float time) const { return JumpTime > LandingTime || time < LandingTime; }
  bool CanJump(float time) const { return !IsInAir(time) && time > LandingTime + settings.JumpInterval; }
  void Jump(float time);
  // One step of a jump: where on the path it is then. Raises JumpObject, and lands at the end.
  engine::Vector3 CalculateJumpPosition(float time, float deltaTime);
  // Right becomes left, also for the rest of a jump.
  void ChangeDirection();
  void ReactToCollision() { ChangeDirection(); }

  void onStart() override;
  void onFrame() override;

private:
  engine::Vector3 pointAt(float progress) const;

  float JumpTime = -3;
  float LandingTime = -2;
  // From the start of the pattern.
  engine::Vector3 CurrentPathPosition, JumpPathPosition, LandingPathPosition;
};
