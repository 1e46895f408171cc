/*
 * Registers AutomationSettingsAssetBase as an asset type based on ConfigAsset.
 */
#include "game/framework/AutomationSettingsAssetBase.hpp"

#include "engine/base/Registration.hpp"

ASSET(AutomationSettingsAssetBase, engine::ConfigAsset);
