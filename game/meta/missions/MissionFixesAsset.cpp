/*
 * Registers `MissionFixesAsset` with the engine as a config asset.
 */
#include "game/meta/missions/MissionFixesAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(MissionFixesAsset, engine::ConfigAsset);
