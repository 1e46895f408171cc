#include "game/opponents/bots/BotConfigAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(BotConfigAsset, engine::ConfigAsset);
