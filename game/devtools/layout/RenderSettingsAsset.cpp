/*
 * Registers an asset type that adds nothing to its base class.
 */
#include "game/devtools/layout/RenderSettingsAsset.hpp"

#include "engine/base/Registration.hpp"

ASSET(RenderSettingsAsset, engine::ConfigAsset);
