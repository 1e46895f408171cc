/*
 * Registers AccessoriesAsset with the engine as a kind of engine::ConfigAsset.
 */
#include "game/presentation/AccessoriesAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(AccessoriesAsset, engine::ConfigAsset);
