/*
 * Registers SpritesLinkerAsset as an asset type derived from engine::ConfigAsset.
 */
#include "game/ui/SpritesLinkerAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(SpritesLinkerAsset, engine::ConfigAsset);
