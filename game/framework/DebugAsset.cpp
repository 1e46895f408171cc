/*
 * Registers DebugAsset as an asset type based on SerializedConfigAsset.
 */
#include "game/framework/DebugAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(DebugAsset, SerializedConfigAsset);
