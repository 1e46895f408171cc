/*
 * Registers the render settings as a config asset of the engine.
 */
#include "game/devtools/preview/RenderSettingsAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(RenderSettingsAsset, engine::ConfigAsset);
