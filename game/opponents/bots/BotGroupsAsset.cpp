#include "game/opponents/bots/BotGroupsAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(BotGroupsAsset, engine::ConfigAsset);
