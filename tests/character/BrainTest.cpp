#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/skills/EnergyController.hpp"
#include "tests/engine/TestWorld.hpp"
#include "tests/support/StandIns.hpp"
#include "tests/ui/TestErrors.hpp"

#include <gtest/gtest.h>

TEST(MainCharacterController, HandsGesturesToItsController) {
  const TestWorld world;
  const auto runner = RecordingRunner::createPlayer();
  MainCharacterController& brain = *runner->MainController;
  const struct {
    float x, y;
    SWIPETYPE result;
    const char* call;
  } cases[] = {{5, 5, SWIPETYPE::Right, "right "},
      {-5, 4, SWIPETYPE::Left, "left "},
      {1, 3, SWIPETYPE::Up, "jump "},
      {-1, -3, SWIPETYPE::Down, "slide "}};
  for (const auto& c : cases) {
    EXPECT_EQ(brain.HandleSwipeInput(c.x, c.y), c.result);
    EXPECT_EQ(std::exchange(runner->calls, {}), c.call);
  }

  EXPECT_TRUE(brain.HandleHold());
  EXPECT_FALSE(brain.HandleHold());
  brain.HandleSwipeInput(0, -3);
  EXPECT_EQ(runner->calls, "hold slide release ");

  brain.characterType = CharacterType::Bot;
  EXPECT_EQ(brain.HandleSwipeInput(5, 0), SWIPETYPE::None);
}

TEST(EnergyController, ChangesAndRecoversOnlyWhileItIsNotPaused) {
  TestWorld world;
  TestErrors errors;
  const auto object = engine::SceneObject::create("Level");
  object->setActive(false);
  EnergyController& energies = *object->addComponent<EnergyController>();
  energies.energies = {{EnergyType::Power}, {EnergyType::Mission_Run}};
  object->setActive(true);
  const auto fill = [&] { return energies.GetRuntimeEnergy(EnergyType::Mission_Run).curValueFloat; };

  energies.InitRuntimeEnergy(EnergyType::Mission_Run, 0.5f, 0.2f, 2, 0, 1, 0);
  energies.SetEnergyValue(EnergyType::Power, 5);
  world.frames(4);
  EXPECT_FLOAT_EQ(fill(), 0.2f);
  EXPECT_EQ(energies.GetRuntimeEnergy(EnergyType::Power).curValueInt, 0);
  EXPECT_TRUE(energies.HasEnergyLeft(EnergyType::Power));

  energies.paused = false;
  world.frames(4);
  EXPECT_FLOAT_EQ(fill(), 0.6f);
  energies.AddToEnergyValue(EnergyType::Mission_Run, 0.7f, false);
  EXPECT_FLOAT_EQ(fill(), 1.3f);
  world.frames();
  EXPECT_FLOAT_EQ(fill(), 1);

  energies.AddToEnergyValue(EnergyType::Power, -1);
  EXPECT_FALSE(energies.HasEnergyLeft(EnergyType::Power));
  energies.SetEnergyValue(EnergyType::Power, 1.0f);
  EXPECT_EQ(errors.take(), "Power should be updated by int value instead\n");
}
