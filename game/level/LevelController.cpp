#include "game/level/LevelController.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/Log.hpp"

COMPONENT(LevelController, engine::Behaviour);

void LevelController::onCreate() { instance = this; }

float LevelController::GetLaneXPos(std::int32_t lane, std::uint8_t objectWidth) {
  const float middle = LaneWidth * static_cast<float>(lane);
  switch (objectWidth) {
    case 0:
    case 1: return middle;
    case 2: return (lane == 0 ? LaneWidth : middle) / 2;
    case 3:
    case 5: return 0;
    default: Log::WriteError("Invalid objectWidth: " + std::to_string(objectWidth)); return 0;
  }
}

std::string LevelController::GetCurrentBlockString() { return {}; }
