/*
 * Registers the asset type with a model's measurements at the engine.
 */
#include "game/level/blocks/ObjectModelInfoAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(ObjectModelInfoAsset, engine::ConfigAsset);
