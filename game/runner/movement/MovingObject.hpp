#pragma once

#include "engine/scene/Behaviour.hpp"

#include <limits>

// Whatever moves along the track by its own rules.
class MovingObject : public engine::Behaviour {
public:
  struct BaseMovementSettings {
    float MovementSpeed = 20;     // metres a second
    float MaxMovementSpeed = 40;  // metres a second
    float HitInterruptDuration = 0.1f;
    FIELDS(MovementSpeed, MaxMovementSpeed, HitInterruptDuration)

    // In place of the value that stood there before the first override, so that repeating one changes nothing.
    void OverrideMovementSpeed(float mult) { MovementSpeed = original(OrigMovementSpeed, MovementSpeed) * mult; }
    void OverrideMaxMovementSpeed(float mult) {
      MaxMovementSpeed = original(OrigMaxMovementSpeed, MaxMovementSpeed) * mult;
    }
    void OverrideMovementSpeedAbs(float value) {
      original(OrigMovementSpeed, MovementSpeed);
      MovementSpeed = value;
    }
    void OverrideMaxMovementSpeedAbs(float value) {
      original(OrigMaxMovementSpeed, MaxMovementSpeed);
      MaxMovementSpeed = value;
    }

    // Not a number before the first override.
    float OrigMovementSpeed = std::numeric_limits<float>::quiet_NaN();
    float OrigMaxMovementSpeed = std::numeric_limits<float>::quiet_NaN();

  private:
    static float original(float& kept, float present) {
      if (kept != kept) kept = present;
      return kept;
    }
  };

  // The hit test also takes what the runner already overlaps.
  bool CheckOverlaps = true;
};
