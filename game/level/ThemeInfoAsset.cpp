/*
 * Registers this type with the engine as a config asset.
 */
#include "game/level/ThemeInfoAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(ThemeInfoAsset, engine::ConfigAsset);
