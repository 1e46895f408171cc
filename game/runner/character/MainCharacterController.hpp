#pragma once

#include "game/framework/input/SwipeType.hpp"
#include "game/runner/character/CharacterController.hpp"

class BasicRunnerController;
class MovementController;

// The brain of a character: it hands the gestures to the way of moving that is now active.
class MainCharacterController : public MabbetRozadev::CharacterController {
public:
  engine::Ref<BasicRunnerController> BasicRunner;
  engine::Ref<MovementController> ActiveController;
  SWIPETYPE lastSwipeType{};
  bool IsHolding = false;

  void HandleTapStart() {}
  // Ends a hold.
  void HandleTapEnd();
  // True when the character begins to hold, not while it holds already.
  bool HandleHold();
  // None when this is not the player's character.
  SWIPETYPE HandleSwipeInput(float distanceX, float distanceY);

  // The tuning asset has changed: nothing is kept of it yet.
  void GeneralConfigsReload() {}

  void onCreate() override;

  FIELDS(BasicRunner)
};
