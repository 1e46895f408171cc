#pragma once

#include "game/level/LevelController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"

#include <string>

// A level that does nothing, for scenes that a test puts together.
class IdleLevel : public LevelController {
public:
  void onCreate() override { instance = this; }
  void onStart() override {}
  void onFrame() override {}
  void onDestroy() override {}
};

// A runner that does not move, and records the gestures that reach it in `calls`.
class RecordingRunner : public BasicRunnerController {
public:
  // Creates a character of the type Player with such a runner, and makes it the character of the level.
  static engine::Ref<RecordingRunner> createPlayer();

  std::string calls;

  void MoveRight(float) override { calls += "right "; }
  void MoveLeft(float) override { calls += "left "; }
  void Jump(float) override { calls += "jump "; }
  void Slide(float) override { calls += "slide "; }
  bool Hold() override {
    calls += "hold ";
    return true;
  }
  void Release() override { calls += "release "; }

  void onCreate() override { setEnabled(false); }
  void onEnable() override {}
  void onDisable() override {}
  void onDestroy() override {}
};
