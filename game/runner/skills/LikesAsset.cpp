/*
 * Registers the asset type that holds the audience's rewards.
 */
#include "game/runner/skills/LikesAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(LikesAsset, engine::ConfigAsset);
