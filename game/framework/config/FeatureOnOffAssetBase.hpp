#pragma once

#include "engine/base/Enum.hpp"
#include "engine/content/Asset.hpp"

#include <cstdint>
#include <string>
#include <vector>

// The feature switches of the framework. Some are not read by this game; they belong to the asset all the same.
class FeatureOnOffAssetBase : public engine::ConfigAsset {
public:
  // To try out bad connections.
  struct LoadBalancerSettings {
    std::uint8_t udpSendPacketLossPercentage = 0;
    std::uint8_t udpReceivePacketLossPercentage = 0;
    std::uint8_t tcpSendPacketLossPercentage = 0;
    std::uint8_t tcpReceivePacketLossPercentage = 0;
    FIELDS(udpSendPacketLossPercentage,
        udpReceivePacketLossPercentage,
        tcpSendPacketLossPercentage,
        tcpReceivePacketLossPercentage)
  };

  // To try out failures at these places.
  struct GeneralAssetsThrowable {
    ENUM_IN_CLASS(ThrowableLocation, std::int32_t, None, DnsLookup_Thread_New, DnsLookup_Thread_Start, COUNT)
    bool enabled = false;
    bool rotate = false;
    std::vector<ThrowableLocation> throwableLocations;
    FIELDS(enabled, rotate, throwableLocations)
  };

  bool showAdsEnabled = false;
  bool networking = false;    // talk to servers at all
  bool showTutorial = false;  // off marks the tutorial as done
  bool analytics = false;
  bool analyticsLiveMode = false;
  bool socialAdNetwork = false;
  bool socialPlatformPlugin = false;
  bool attributionTracking = false;
  bool localNotifications = false;
  bool attPopup = false;
  bool tryGoogleLoginOnce = false;
  bool directTouchInput = true;
  bool show_debug = false;
  bool show_debugdetailed = false;
  std::int32_t detailedDebugLevels = 0;  // Log::DetailedDebugLevels
  bool show_error = false;
  bool debug_window = false;
  bool reporter = false;
  bool analyticsDebug = false;
  bool sendBuiltInErrorsToCloudDiagnostics = true;  // the engine's own errors
  bool sendCustomErrorsToCloudDiagnostics = false;  // those of the game
  bool Immortal = false;
  bool lanNetworking = false;
  bool disable_ipv6 = false;
  bool disable_ipv4 = false;
  LoadBalancerSettings loadBalancerSettings;
  bool debugMessageTimestamp = false;
  bool debugMessageFrameNumber = false;
  bool unitTests = false;
  bool perfTests = false;
  bool officeServerTest = false;  // the server of GeneralAssetsSettings::officeTestServerDns
  bool offlineBuild = false;
  bool Automation = false;
  bool AutomationKillPlayerOnHit = true;
  bool AutomationQuitIfSaveExists = false;
  std::string force_language;
  float timeScaleStepForShorcuts = 1;
  bool TryUseDeveloperConfigAssetValues = false;
  std::int32_t CurrentTimeAddHours = 0;
  std::int32_t RandomlyInstantiatePooledItemPercentage = 0;
  float SplashScreenExtraTime = 0;  // seconds
  GeneralAssetsThrowable generalAssetsThrowable;

  FIELDS(showAdsEnabled,
      networking,
      showTutorial,
      analytics,
      analyticsLiveMode,
      socialAdNetwork,
      socialPlatformPlugin,
      attributionTracking,
      localNotifications,
      attPopup,
      tryGoogleLoginOnce,
      directTouchInput,
      show_debug,
      show_debugdetailed,
      detailedDebugLevels,
      show_error,
      debug_window,
      reporter,
      analyticsDebug,
      sendBuiltInErrorsToCloudDiagnostics,
      sendCustomErrorsToCloudDiagnostics,
      Immortal,
      lanNetworking,
      disable_ipv6,
      disable_ipv4,
      loadBalancerSettings,
      debugMessageTimestamp,
      debugMessageFrameNumber,
      unitTests,
      perfTests,
      officeServerTest,
      offlineBuild,
      Automation,
      AutomationKillPlayerOnHit,
      AutomationQuitIfSaveExists,
      force_language,
      timeScaleStepForShorcuts,
      TryUseDeveloperConfigAssetValues,
      CurrentTimeAddHours,
      RandomlyInstantiatePooledItemPercentage,
      SplashScreenExtraTime,
      generalAssetsThrowable)
};
