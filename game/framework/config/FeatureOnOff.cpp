/*
 * Registers the framework's feature switches and the game's class derived from them.
 */
#include "game/framework/config/FeatureOnOff.hpp"

#include "engine/base/Registration.hpp"

ASSET(FeatureOnOffAssetBase, engine::ConfigAsset);
ASSET(FeatureOnOff, FeatureOnOffAssetBase);
