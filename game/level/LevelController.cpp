#include "game/level/LevelController.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "game/framework/LoadingScreenBase.hpp"
#include "game/framework/Log.hpp"
#include "game/framework/MainBase.hpp"

COMPONENT(LevelController, engine::Behaviour);

void LevelController::onCreate() { instance = this; }

void LevelController::onStart() { InitializeRoutine = startRoutine(initialize()); }

engine::Routine LevelController::initialize() {
  co_await engine::nextFrame;
  if (LoadingScreenBase::_instance && LoadingScreenBase::_instance->LoadingScreenVisible())
    LoadingScreenBase::_instance->ShowScreenDarkenImmediate(false);
  MainBase::instance->SetGameState(GAMESTATE::Game);
  InitializeState = 10000;
}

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
