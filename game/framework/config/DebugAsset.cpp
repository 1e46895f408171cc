/*
 * Registers DebugAsset with the engine as a kind of SerializedConfigAsset.
 */
#include "game/framework/config/DebugAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(DebugAsset, SerializedConfigAsset);
