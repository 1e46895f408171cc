/*
 * Registers GlobalTypeInfoAsset with the engine as a kind of ConfigAsset.
 */
#include "game/level/GlobalTypeInfoAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(GlobalTypeInfoAsset, engine::ConfigAsset);
