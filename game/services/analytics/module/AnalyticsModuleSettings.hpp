#pragma once

#include "engine/content/Asset.hpp"
#include "game/services/Platform.hpp"
#include "game/services/analytics/module/AScriptableTracker.hpp"

#include <cstdint>
#include <string>
#include <vector>

namespace YModules::Analytics {

// The analytics services in use, their keys, and all trackers of the game.
class AnalyticsModuleSettings : public engine::ConfigAsset {
public:
  static constexpr std::string_view SETTINGS_RESOURCE_PATH = "Analytics/Settings";

  float maxSessionPauseTime = 300;  // seconds; a longer pause ends the session

  bool enableEventAnalyticsAndroid = true, enableEventAnalyticsIos = true;
  std::string eventAnalyticsApiKey;
  bool enableEventAnalyticsLogs = false;
  bool trackCarrier = false, trackAdvertisingId = true, trackCity = true, trackIPAddress = true;
  bool trackIDFV = true, trackIDFA = true, trackCountry = true;

  bool enableSocialAndroid = true, autoLogAppEventsAndroid = true, advertiserIDCollectionAndroid = true;
  bool enableSocialIos = true, autoLogAppEventsIos = false, advertiserIDCollectionIos = false;
  std::string socialAppId, socialClientToken;

  bool enableAppAnalyticsAndroid = false, enableAppAnalyticsIOS = false;

  bool enableAttributionAndroid = true, enableAttributionIos = true;
  std::string attributionIosAppToken, attributionAndroidAppToken;
  std::int32_t attributionEnvironment = 0, attributionLogLevel = 1;
  float maxWaitForInstallParameters = 10;  // seconds; a fraction is ignored
  float simulateDelayForInstallParameters = 0;

  std::vector<engine::Asset<AScriptableTracker>> trackers;  // must include an AnalyticsModuleTracker

  // clang-format off
  FIELDS(maxSessionPauseTime, enableEventAnalyticsAndroid, enableEventAnalyticsIos, eventAnalyticsApiKey,
      enableEventAnalyticsLogs, trackCarrier, trackAdvertisingId, trackCity, trackIPAddress, trackIDFV, trackIDFA,
      trackCountry, enableSocialAndroid, autoLogAppEventsAndroid, advertiserIDCollectionAndroid, enableSocialIos,
      autoLogAppEventsIos, advertiserIDCollectionIos, socialAppId, socialClientToken, enableAppAnalyticsAndroid,
      enableAppAnalyticsIOS, enableAttributionAndroid, enableAttributionIos, attributionIosAppToken,
      attributionAndroidAppToken, attributionEnvironment, attributionLogLevel, maxWaitForInstallParameters,
      simulateDelayForInstallParameters, trackers)
  // clang-format on

  bool isEventAnalyticsEnabled() const { return ios ? enableEventAnalyticsIos : enableEventAnalyticsAndroid; }
  bool isSocialEnabled() const { return ios ? enableSocialIos : enableSocialAndroid; }
  bool isAppAnalyticsEnabled() const { return ios ? enableAppAnalyticsIOS : enableAppAnalyticsAndroid; }
  bool isAttributionEnabled() const { return ios ? enableAttributionIos : enableAttributionAndroid; }
  const std::string& attributionAppToken() const { return ios ? attributionIosAppToken : attributionAndroidAppToken; }

  // Returns true if every service in use has its keys. Otherwise `errors` says what is missing.
  bool IsValid(std::vector<std::string>& errors) const;

private:
  static constexpr bool ios = platform == Platform::Ios;
};

}  // namespace YModules::Analytics
