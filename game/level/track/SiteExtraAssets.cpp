/*
 * Registers SiteExtraAssets with the engine as an asset derived from engine::ConfigAsset.
 */
#include "game/level/track/SiteExtraAssets.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Material.hpp"

ASSET(SiteExtraAssets, engine::ConfigAsset);
