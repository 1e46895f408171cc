#include "game/opponents/BotConfigAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(BotConfigAsset, engine::ConfigAsset);
