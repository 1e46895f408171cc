/*
 * Registers AudioBaseAsset with the engine as a kind of engine::ConfigAsset.
 */
#include "game/presentation/audio/AudioBaseAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(AudioBaseAsset, engine::ConfigAsset);
