#pragma once

#include "engine/content/Asset.hpp"
#include "game/services/Platform.hpp"
#include "game/services/ads/module/AdsModuleTracker.hpp"

#include <string>
#include <vector>

namespace YModules::Ads {

// Settings for building the adapter of one ad network. The running game does not read them.
struct AAdAdapterSettings {
  bool isAdapterPresent = false;
  FIELDS(isAdapterPresent)
};
struct AdNetworkASettings : AAdAdapterSettings {
  bool m_AddAllOrientationsSupport = true, m_AddVibrationPermission = true;
  FIELDS_AFTER(AAdAdapterSettings, m_AddAllOrientationsSupport, m_AddVibrationPermission)
};
struct AdNetworkBSettings : AAdAdapterSettings {
  std::string m_IOSAppId = "app-6085917304628453~9264073518";
  std::string m_AndroidAppId = "app-6085917304628453~5720946183";
  FIELDS_AFTER(AAdAdapterSettings, m_IOSAppId, m_AndroidAppId)
};
struct AdNetworkHSettings : AAdAdapterSettings {
  bool m_removeStatusBar = true;
  FIELDS_AFTER(AAdAdapterSettings, m_removeStatusBar)
};
struct AdNetworkJSettings : AAdAdapterSettings {
  bool m_useNonChinaTraffic = true, m_useChinaTraffic = false;
  FIELDS_AFTER(AAdAdapterSettings, m_useNonChinaTraffic, m_useChinaTraffic)
};

class AdsModuleSettings : public engine::ConfigAsset {
public:
  static constexpr std::string_view SETTINGS_RESOURCE_PATH = "Ads/Settings";

  std::string m_IOSAppId, m_AndroidAppId;  // the app's keys for the ad service
  bool enableTestSuite = false;
  bool debugMode = true;  // has an effect only in debug builds
  bool handleApplicationPauseAutomatically = true;
  bool shouldTrackNetworkState = true;
  AdNetworkASettings adNetworkASettings;
  AdNetworkBSettings adNetworkBSettings;
  AAdAdapterSettings adNetworkCSettings, adNetworkDSettings, adNetworkESettings, adNetworkFSettings;
  AAdAdapterSettings adNetworkGSettings, engineAdsSettings;
  AdNetworkHSettings adNetworkHSettings;
  AAdAdapterSettings adNetworkISettings;
  AdNetworkJSettings adNetworkJSettings;
  engine::Asset<AdsModuleTracker> adsModuleTracker;  // the same asset as in the settings of the analytics module

  // clang-format off
  FIELDS(m_IOSAppId, m_AndroidAppId, enableTestSuite, debugMode, handleApplicationPauseAutomatically,
      shouldTrackNetworkState, adNetworkASettings, adNetworkBSettings, adNetworkCSettings, adNetworkDSettings,
      adNetworkESettings, adNetworkFSettings, adNetworkGSettings, engineAdsSettings, adNetworkHSettings,
      adNetworkISettings, adNetworkJSettings, adsModuleTracker)
  // clang-format on

  std::string GetMediationAppId() const;
  // Returns true if the service and every network have their keys. Otherwise `errors` says what is missing.
  bool IsValid(std::vector<std::string>& errors) const;
};

}  // namespace YModules::Ads
