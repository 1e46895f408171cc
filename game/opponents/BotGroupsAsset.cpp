#include "game/opponents/BotGroupsAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(BotGroupsAsset, engine::ConfigAsset);
