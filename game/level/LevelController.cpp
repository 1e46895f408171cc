#include "game/level/LevelController.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/core/ObjectPool.hpp"
#include "game/presentation/world/CurveController.hpp"

COMPONENT(LevelController, engine::Behaviour);

LevelController::LevelController() = default;
LevelController::~LevelController() = default;

void LevelController::onCreate() { instance = this; }
