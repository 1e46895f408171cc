/*
 * Prepares and looks up what a bot knows of its own lane and the two beside it; a lane farther
 * away gets a shared entry that Reset marks as bad.
 */
#include "game/opponents/bots/LaneState.hpp"

#include "game/level/LevelController.hpp"

void LaneStates::Reset(std::int32_t lane) {
  using namespace LaneStateFlags;
  currentLane = lane;
  left = {lane - 1 < LevelController::MinLane() ? OutOfBounds : Empty, lane - 1};
  straight = {Empty, lane};
  right = {lane + 1 > LevelController::MaxLane() ? OutOfBounds : Empty, lane + 1};
  invalid = OutOfBounds | IsBad;
}

LaneState& LaneStates::GetLane(std::int32_t lane) {
  if (lane == currentLane) return straight;
  return lane == currentLane - 1 ? left : lane == currentLane + 1 ? right : invalid;
}
