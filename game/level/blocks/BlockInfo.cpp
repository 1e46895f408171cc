#include "game/level/blocks/BlockInfo.hpp"

#include "engine/base/Registration.hpp"

ASSET(BlockInfo, engine::ConfigAsset);
