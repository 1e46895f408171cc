#include "game/runner/character/MainCharacterController.hpp"

#include "engine/base/Registration.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"

#include <cmath>

using MabbetRozadev::CharacterController;

COMPONENT(MainCharacterController, CharacterController);

void MainCharacterController::onCreate() { ActiveController = BasicRunner; }

void MainCharacterController::HandleTapEnd() {
  IsHolding = false;
  ActiveController->Release();
}

bool MainCharacterController::HandleHold() {
  if (IsHolding) return false;
  IsHolding = ActiveController->Hold();
  return IsHolding;
}

SWIPETYPE MainCharacterController::HandleSwipeInput(float distanceX, float distanceY) {
  if (characterType != CharacterType::Player) return SWIPETYPE::None;
  const float acrossDistance = std::abs(distanceX);
  const float upDistance = std::abs(distanceY);
  if (acrossDistance >= upDistance && distanceX > 0) {
    ActiveController->MoveRight(acrossDistance);
    lastSwipeType = SWIPETYPE::Right;
  } else if (acrossDistance >= upDistance) {
    ActiveController->MoveLeft(acrossDistance);
    lastSwipeType = SWIPETYPE::Left;
  } else if (distanceY > 0) {
    ActiveController->Jump(upDistance);
    lastSwipeType = SWIPETYPE::Up;
  } else {
    ActiveController->Slide(upDistance);
    if (IsHolding) HandleTapEnd();
    lastSwipeType = SWIPETYPE::Down;
  }
  return lastSwipeType;
}
