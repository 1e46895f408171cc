#pragma once

#include "engine/base/Enum.hpp"
#include "engine/content/Asset.hpp"

#include <cstdint>
#include <string>
#include <vector>

// The feature switches of the framework. Those marked "unread" have no effect; they stay because stored assets name
// them.
class FeatureOnOffAssetBase : public engine::ConfigAsset {
public:
  // Simulates bad connections, for tests.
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

  // Simulates failures at these places, for tests.
  struct GeneralAssetsThrowable {  // unread
    ENUM_IN_CLASS(ThrowableLocation, std::int32_t, None, DnsLookup_Thread_New, DnsLookup_Thread_Start, COUNT)
    bool enabled = false;
    bool rotate = false;
    std::vector<ThrowableLocation> throwableLocations;
    FIELDS(enabled, rotate, throwableLocations)
  };

  bool showAdsEnabled = false;
  bool networking = false;    // allows connections to servers
  bool showTutorial = false;  // if off, the tutorial is marked as done
  bool analytics = false;
  bool analyticsLiveMode = false;        // unread
  bool socialAdNetwork = false;          // unread
  bool socialPlatformPlugin = false;     // unread
  bool attributionTracking = false;      // unread
  bool localNotifications = false;       // unread
  bool attPopup = false;                 // unread
  bool tryGoogleLoginOnce = false;       // unread
  bool directTouchInput = true;          // unread
  bool show_debug = false;               // unread
  bool show_debugdetailed = false;       // unread
  std::int32_t detailedDebugLevels = 0;  // bits of Log::DetailedDebugLevels
  bool show_error = false;               // unread
  bool debug_window = false;
  bool reporter = false;                            // unread
  bool analyticsDebug = false;                      // unread
  bool sendBuiltInErrorsToCloudDiagnostics = true;  // errors of the engine
  bool sendCustomErrorsToCloudDiagnostics = false;  // errors of the game
  bool Immortal = false;                            // unread
  bool lanNetworking = false;
  bool disable_ipv6 = false;
  bool disable_ipv4 = false;
  LoadBalancerSettings loadBalancerSettings;
  bool debugMessageTimestamp = false;
  bool debugMessageFrameNumber = false;
  bool unitTests = false;                                    // unread
  bool perfTests = false;                                    // unread
  bool officeServerTest = false;                             // connects to GeneralAssetsSettings::officeTestServerDns
  bool offlineBuild = false;                                 // unread
  bool Automation = false;                                   // unread
  bool AutomationKillPlayerOnHit = true;                     // unread
  bool AutomationQuitIfSaveExists = false;                   // unread
  std::string force_language;                                // unread
  float timeScaleStepForShorcuts = 1;                        // unread
  bool TryUseDeveloperConfigAssetValues = false;             // unread
  std::int32_t CurrentTimeAddHours = 0;                      // unread
  std::int32_t RandomlyInstantiatePooledItemPercentage = 0;  // unread
  float SplashScreenExtraTime = 0;                           // seconds
  GeneralAssetsThrowable generalAssetsThrowable;             // unread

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
