#include "engine/base/Registration.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "tests/engine/TestWorld.hpp"

#include <gtest/gtest.h>

TEST(BaseMovementSettings, OverridesStartFromTheFirstSpeed) {
  BasicRunnerController::BasicRunnerSettings settings;
  settings.MovementSpeed = 10;
  settings.OverrideMovementSpeed(2);
  settings.OverrideMovementSpeed(2);
  EXPECT_EQ(settings.MovementSpeed, 20);
  settings.OverrideMovementSpeedAbs(7);
  settings.OverrideMovementSpeed(3);
  EXPECT_EQ(settings.MovementSpeed, 30);
}

namespace {

struct MovementRecorder : BasicRunnerController {
  std::string calls;
  void onCreate() override {}
  void onEnable() override {}
  void MoveRight(float distance) override { record("right", distance); }
  void MoveLeft(float distance) override { record("left", distance); }
  void Jump(float distance) override { record("jump", distance); }
  void Slide(float distance) override { record("slide", distance); }
  bool Hold() override {
    calls += "hold ";
    return true;
  }
  void Release() override { calls += "release "; }
  void record(const char* what, float distance) { calls += what + std::to_string(static_cast<int>(distance)) + " "; }
};
COMPONENT(MovementRecorder, BasicRunnerController);

}  // namespace

TEST(MainCharacterController, HandsGesturesToItsController) {
  const TestWorld world;
  const auto character = engine::SceneObject::create("character")->addComponent<MainCharacterController>();
  const auto movement = character->object().addComponent<MovementRecorder>();
  character->ActiveController = movement;
  EXPECT_EQ(character->HandleSwipeInput(5, 0), SWIPETYPE::None) << "not the player";

  character->characterType = CharacterType::Player;
  const struct {
    float x, y;
    SWIPETYPE result;
    const char* call;
  } cases[] = {{5, 5, SWIPETYPE::Right, "right5 "},
      {-5, 4, SWIPETYPE::Left, "left5 "},
      {1, 3, SWIPETYPE::Up, "jump3 "},
      {-1, -3, SWIPETYPE::Down, "slide3 "}};
  for (const auto& c : cases) {
    movement->calls.clear();
    EXPECT_EQ(character->HandleSwipeInput(c.x, c.y), c.result);
    EXPECT_EQ(movement->calls, c.call);
  }

  movement->calls.clear();
  EXPECT_TRUE(character->HandleHold());
  EXPECT_FALSE(character->HandleHold());
  character->HandleSwipeInput(0, -3);
  EXPECT_EQ(movement->calls, "hold slide3 release ");
}
