/*
 * Registers the settings asset and joins archive prefix, panel folder and enum name into a
 * template's path.
 */
#include "game/framework/config/GeneralAssetsSettings.hpp"

#include "engine/base/Registration.hpp"
#include "game/ui/screens/GUIPANEL.hpp"

ASSET(GeneralAssetsSettings, engine::ConfigAsset);

std::string GeneralAssetsSettings::GetFullPath_menuPanels(GUIPANEL panel) const {
  return GetBundleResourcesPath(menuPanelsBundleIndex) + ResourcesPathMenuPanels + engine::nameOf(panel);
}
