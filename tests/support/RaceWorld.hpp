#pragma once

#include "game/framework/config/Settings.hpp"
#include "game/opponents/bots/AutopilotController.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "tests/support/GameWorld.hpp"
#include "tools/races/RaceDirector.hpp"

#include <gmock/gmock.h>

// A test of races: `director` starts any round of any race. The test fails if the game has logged an error.
class RaceWorld : public testing::Test, protected GameState {
protected:
  RaceWorld() : world([](engine::ApplicationSettings&) { RaceDirector::skipTheIntroduction(); }) {}
  void TearDown() override { EXPECT_THAT(world.errors(), testing::IsEmpty()); }

  static MultiplayerController& race() { return *level().multiplayerController; }
  static BasicRunnerController& player() { return *RaceDirector::player(); }
  static AutopilotController& bot(std::size_t index) { return *race().autopilotControllers.at(index); }
  static FeatureOnOff& features() { return *Settings::instance->features(); }

  static void place(BasicRunnerController& runner, std::int32_t lane, float z, float y = 0) {
    runner.transform().setPosition({LevelController::GetLaneXPos(lane, 1), y, z});
    runner.CurrentLane = runner.PreviousLane = runner.RequestedLane = lane;
  }
  // Returns the number in the environment variable, which asks for a longer test, or else `usual`.
  static int countFrom(const char* variable, int usual) {
    return std::getenv(variable) ? std::atoi(std::getenv(variable)) : usual;
  }

  GameWorld world;
  RaceDirector director{[this] { world.frames(); }};
};
