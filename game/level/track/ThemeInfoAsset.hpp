#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Ref.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/level/track/Site.hpp"
#include "game/persistence/save/SaveValues.hpp"
#include "game/ui/text/LocId.hpp"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class AsyncLoad;
enum class LaneObjectType : std::int16_t;
enum class PropType : std::int16_t;
namespace engine {
class Sprite;
class Transform;
}  // namespace engine

// The display data of each site, and the value that unlocks it. The look-ups throw for a site without a row.
class ThemeInfoAsset : public engine::ConfigAsset {
public:
  struct SiteInfo {
    ::Site Site{};
    ::Theme Theme{};
    IntValueFlag UnlockValue{};  // set in the save data once the site is unlocked
    ResourceNames::Images SiteIcon{};
    LocId SiteName{};
    ResourceNames::Images SitePreviewImage{};
    SiteGameModeFlags SiteGameModes{};
    SiteFlags LinkedSites{};  // unlocked together with this site
    FIELDS(Site, Theme, UnlockValue, SiteIcon, SiteName, SitePreviewImage, SiteGameModes, LinkedSites)
  };

  // The index of a row is the value of its site.
  std::vector<SiteInfo> SiteInfos;
  FIELDS(SiteInfos)

  const SiteInfo& info(::Site site) const { return SiteInfos.at(engine::toInt(site)); }
  ::Theme GetSiteTheme(::Site site) const { return info(site).Theme; }
  IntValueFlag GetUnlockValue(::Site site) const { return info(site).UnlockValue; }
  SiteFlags GetLinkedSites(::Site site) const { return info(site).LinkedSites; }
  // Returns the metres before the site changes. Not for `Site::None`.
  static std::int32_t GetSiteDistance(::Site site);

  engine::Asset<engine::Sprite> GetSiteIcon(::Site site) const;
  engine::Asset<engine::Sprite> GetSitePreviewImage(::Site site) const;
  std::shared_ptr<AsyncLoad> GetSiteIconAsync(::Site site) const;
  std::shared_ptr<AsyncLoad> GetSitePreviewImageAsync(::Site site) const;
  std::string GetSiteName(::Site site) const;

  // --- templates of a site: paths without extension, files numbered from 01

  static std::string GetSiteLanePartPath(::Site site, std::int32_t assetIndex);
  static std::string GetSiteTerrainPath(::Site site, std::int32_t assetIndex);
  static std::string GetPropPath(::Site site, std::string_view name);
  // These load the template immediately. They return null for a negative index.
  static engine::Ref<engine::Transform> GetSiteLanePart(::Site site, std::int32_t assetIndex);
  static engine::Ref<engine::Transform> GetSiteTerrain(::Site site, std::int32_t assetIndex);
  static engine::Ref<engine::Transform> GetProp(::Site site, PropType type);
  static engine::Ref<engine::Transform> GetObstacle(::Site site, LaneObjectType type);
};
