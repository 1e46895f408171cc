/*
 * Registers the automation settings as an asset type based on ConfigAsset.
 */
#include "game/framework/config/AutomationSettingsAssetBase.hpp"

#include "engine/base/Registration.hpp"

ASSET(AutomationSettingsAssetBase, engine::ConfigAsset);
