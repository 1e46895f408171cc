/*
 * Turns a site into its display data and into the templates it is built from. Icons, previews and
 * names come from the site's row in the asset, while template paths are assembled from folder,
 * theme or site name and file number without reading a row. The loading functions build such a
 * path first and then pass it to one shared loader.
 */
#include "game/level/track/ThemeInfoAsset.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Sprite.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/blocks/PropType.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/util/text/Joined.hpp"

ASSET(ThemeInfoAsset, engine::ConfigAsset);

namespace {

// Index 0 gives "01", 8 gives "09" and 9 gives "10". The loaders below turn negative indexes away
// before they get here.
std::string numberedFile(std::int32_t assetIndex) {
  return (assetIndex <= 8 ? "0" : "") + std::to_string(assetIndex + 1);
}

// The folder is named after the theme, so sites with the same theme share it.
std::string themeFolder(std::string_view kind, Site site) {
  return std::string(ResLoad::TemplatesFolder).append(kind) + engine::nameOf(ResLoad::GetThemeFromSite(site)) + "/";
}

engine::Ref<engine::Transform> loadSiteTemplate(const std::string& path) {
  return ResLoad::LoadBundleAsset<engine::Transform>(path, ResLoad::TemplateExtension);
}

}  // namespace

std::int32_t ThemeInfoAsset::GetSiteDistance(::Site site) {
  // These rows start at site value 1, unlike `SiteInfos`. For value 0 the unsigned subtraction
  // wraps to a huge index and at() throws.
  return ResLoad::instance->GeneralConfigs->siteValues.sites.at(engine::toInt(site) - 1u).distance;
}

engine::Asset<engine::Sprite> ThemeInfoAsset::GetSiteIcon(::Site site) const {
  return ResLoad::GetImage(info(site).SiteIcon);
}
engine::Asset<engine::Sprite> ThemeInfoAsset::GetSitePreviewImage(::Site site) const {
  return ResLoad::GetImage(info(site).SitePreviewImage);
}
AsyncLoadPtr ThemeInfoAsset::GetSiteIconAsync(::Site site) const { return ResLoad::GetImageAsync(info(site).SiteIcon); }
AsyncLoadPtr ThemeInfoAsset::GetSitePreviewImageAsync(::Site site) const {
  return ResLoad::GetImageAsync(info(site).SitePreviewImage);
}
std::string ThemeInfoAsset::GetSiteName(::Site site) const { return std::string(Loc::getString(info(site).SiteName)); }

std::string ThemeInfoAsset::GetSiteLanePartPath(::Site site, std::int32_t assetIndex) {
  return joined(ResLoad::TemplatesFolder, "LaneParts/", engine::nameOf(site), "/", numberedFile(assetIndex));
}
std::string ThemeInfoAsset::GetSiteTerrainPath(::Site site, std::int32_t assetIndex) {
  // Terrain has a further folder for each site inside the theme folder; `Site::None` reads from
  // the theme folder itself.
  return themeFolder("Terrains/", site) + (site == ::Site::None ? "" : engine::nameOf(site) + "/") +
         numberedFile(assetIndex);
}
std::string ThemeInfoAsset::GetPropPath(::Site site, std::string_view name) {
  return themeFolder("LaneObjects/Props/", site).append(name);
}

engine::Ref<engine::Transform> ThemeInfoAsset::GetSiteLanePart(::Site site, std::int32_t assetIndex) {
  return assetIndex < 0 ? nullptr : loadSiteTemplate(GetSiteLanePartPath(site, assetIndex));
}
engine::Ref<engine::Transform> ThemeInfoAsset::GetSiteTerrain(::Site site, std::int32_t assetIndex) {
  return assetIndex < 0 ? nullptr : loadSiteTemplate(GetSiteTerrainPath(site, assetIndex));
}
engine::Ref<engine::Transform> ThemeInfoAsset::GetProp(::Site site, PropType type) {
  return loadSiteTemplate(GetPropPath(site, engine::nameOf(type)));
}
// Obstacles are loaded from the same folder as props, so the names of both enums must match files
// there.
engine::Ref<engine::Transform> ThemeInfoAsset::GetObstacle(::Site site, LaneObjectType type) {
  return loadSiteTemplate(GetPropPath(site, engine::nameOf(type)));
}
