#include "game/opponents/bots/BotBehaviorAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(BotBehaviorAsset, engine::ConfigAsset);
