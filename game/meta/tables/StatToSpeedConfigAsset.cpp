/*
 * Registers the asset that turns stat points into speed, tier by tier.
 */
#include "game/meta/tables/StatToSpeedConfigAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(StatToSpeedConfigAsset, engine::ConfigAsset);
