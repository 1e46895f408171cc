#include "game/opponents/BotBehaviorAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(BotBehaviorAsset, engine::ConfigAsset);
