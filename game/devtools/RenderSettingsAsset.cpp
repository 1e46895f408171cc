/*
 * Registers the asset class with the engine as a ConfigAsset.
 */
#include "game/devtools/RenderSettingsAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(RenderSettingsAsset, engine::ConfigAsset);
