#pragma once

#include "engine/content/Asset.hpp"
#include "game/framework/config/NetworkSettings.hpp"

#include <cstdint>
#include <string>
#include <vector>

namespace Quennet::Base {
enum class GUIPANEL : std::uint8_t;
}

// Paths in the content archives, and addresses on the internet.
class GeneralAssetsSettings : public engine::ConfigAsset {
public:
  static constexpr std::string_view RootConfigAssetsPath = "XFiles/";

  std::string ResourcesPathMenuPanels = "Templates/Menu/Menu_Panels/";
  std::string ResourcesLocationGlobalTypeInfos = "XFiles/GlobalTypeInfos";
  std::string ResourcesLocationLayoutConfigsAsset = "Xfiles/LevelLayoutConfigsAsset";
  // The prefix of the paths in each resources archive, by the index of the archive.
  std::vector<std::string> BundleResourcesPaths;
  std::int32_t menuPanelsBundleIndex = 0;
  std::string androidStoreUrl;
  float delayBetweenAds = 10;  // minimum, in seconds
  std::string ToSLink;
  std::string PrivacyPolicyLink;
  std::string officeTestServerDns;
  std::string saveDataSalt;  // empty: the salt in Quennet::Database::SaveData
  NetworkSettings network;

  const std::string& GetBundleResourcesPath(std::int32_t index) const { return BundleResourcesPaths.at(index); }
  // Returns the path of a screen's template.
  std::string GetFullPath_menuPanels(Quennet::Base::GUIPANEL panel) const;

  FIELDS(ResourcesPathMenuPanels,
      ResourcesLocationGlobalTypeInfos,
      ResourcesLocationLayoutConfigsAsset,
      BundleResourcesPaths,
      menuPanelsBundleIndex,
      androidStoreUrl,
      delayBetweenAds,
      ToSLink,
      PrivacyPolicyLink,
      officeTestServerDns,
      saveDataSalt,
      network)
};
