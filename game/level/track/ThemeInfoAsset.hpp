#pragma once

#include "engine/content/Asset.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/level/track/Site.hpp"
#include "game/persistence/save/SaveValues.hpp"
#include "game/ui/text/Loc.hpp"

#include <cstdint>
#include <vector>

// How each site shows itself, and what unlocks it. The look-ups throw for a site without a row.
class ThemeInfoAsset : public engine::ConfigAsset {
public:
  struct SiteInfo {
    ::Site Site{};
    ::Theme Theme{};
    IntValueFlag UnlockValue{};  // set in the save data once the site is unlocked
    ResourceNames::Images SiteIcon{};
    Loc::ID SiteName{};
    ResourceNames::Images SitePreviewImage{};
    SiteGameModeFlags SiteGameModes{};
    SiteFlags LinkedSites{};  // unlocked together with this one
    FIELDS(Site, Theme, UnlockValue, SiteIcon, SiteName, SitePreviewImage, SiteGameModes, LinkedSites)
  };

  // Row n is the site with value n.
  std::vector<SiteInfo> SiteInfos;
  FIELDS(SiteInfos)

  const SiteInfo& info(::Site site) const { return SiteInfos.at(engine::toInt(site)); }
  ::Theme GetSiteTheme(::Site site) const { return info(site).Theme; }
  IntValueFlag GetUnlockValue(::Site site) const { return info(site).UnlockValue; }
  SiteFlags GetLinkedSites(::Site site) const { return info(site).LinkedSites; }
};
