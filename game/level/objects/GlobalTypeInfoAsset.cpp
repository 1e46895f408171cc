/*
 * Registers the asset type; its look-ups are inline in the header.
 */
#include "game/level/objects/GlobalTypeInfoAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(GlobalTypeInfoAsset, engine::ConfigAsset);
