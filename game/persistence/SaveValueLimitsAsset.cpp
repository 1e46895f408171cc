/*
 * Registers SaveValueLimitsAsset with the engine as an asset based on `engine::ConfigAsset`.
 */
#include "game/persistence/SaveValueLimitsAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(SaveValueLimitsAsset, engine::ConfigAsset);
