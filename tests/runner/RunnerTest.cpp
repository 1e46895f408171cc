/*
 * Checks that speed overrides multiply the speed set first, never the result of an earlier
 * override.
 */
#include "engine/base/Registration.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

TEST(BaseMovementSettings, OverridesStartFromTheFirstSpeed) {
  BasicRunnerController::BasicRunnerSettings settings;
  settings.MovementSpeed = 10;
  settings.OverrideMovementSpeed(2);
  settings.OverrideMovementSpeed(2);
  // Twice 10 both times; compounding would give 40.
  EXPECT_EQ(settings.MovementSpeed, 20);
  settings.OverrideMovementSpeedAbs(7);
  settings.OverrideMovementSpeed(3);
  // 3 * 10, although the absolute override had just made it 7.
  EXPECT_EQ(settings.MovementSpeed, 30);
}
