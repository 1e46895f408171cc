/*
 * Registers BlockInfo with the engine as a kind of ConfigAsset.
 */
#include "game/level/BlockInfo.hpp"

#include "engine/base/Registration.hpp"

ASSET(BlockInfo, engine::ConfigAsset);
