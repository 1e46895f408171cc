#pragma once

#include "game/level/LevelController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"

#include <string>

// For scenes made by hand: a level that neither starts nor builds anything.
class IdleLevel : public LevelController {
public:
  void onCreate() override { instance = this; }
  void onStart() override {}
  void onFrame() override {}
  void onDestroy() override {}
};

// A runner that stays where it is and notes the gestures that reach it.
class RecordingRunner : public BasicRunnerController {
public:
  // That of a new player's character, which becomes the level's.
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
