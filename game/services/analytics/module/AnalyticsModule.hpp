#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/services/analytics/module/Adapters.hpp"
#include "game/services/analytics/module/InstallParameters.hpp"
#include "game/services/analytics/module/TrackEventCacheDataQueue.hpp"

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace YModules::Analytics {

// The only way in which events leave the game. Sits on an object of its own. An event is held until a session is open.
// Then all trackers add their data to it, and it is sent. While the install parameters are unknown or older events are
// waiting, it is stored instead.
class AnalyticsModule : public engine::Behaviour, private AScriptableTracker::Receiver {
public:
  // Call this once. The routine ends when events can be sent, or after a logged error if the settings are unusable.
  static engine::RoutineHandle Initialize(std::string customUserId = {});
  // Returns true once the first session has been opened.
  static bool isInitialized() { return m_instance && m_instance->initialized; }
  // Null before `Initialize`.
  static engine::Asset<AnalyticsModuleSettings> settings();
  // Applies the player's current consent to the services.
  static void ConsentChanged();

  // The user data that an event would carry now.
  static EventData GetAllUserData();
  // Returns null if there is no such value.
  static EventValue GetUserData(std::string_view key);

  static inline std::function<void(const std::string& address)> DeferredDeeplinkReceived;

  AnalyticsModule();
  ~AnalyticsModule() override;
  void onFrame() override;
  void onLateFrame() override;
  void onPause(bool paused) override;
  void onQuit() override;
  void onDestroy() override;

private:
  struct EventCache {
    std::string eventName;
    EventData eventData;
    ETrackingEndpoint endPoint;
  };

  engine::Routine InstanceInitialize(std::string customUserId);
  bool findTrackers();
  void createAdapters(std::string customUserId);
  void OnAttributionChanged(const AttributionService::Attribution& attribution);
  static void OnAttributionDeferredDeeplinkReceived(const std::string& address);
  void shareAdvertisingId();

  void OnEvenTracked(std::string_view name, const EventData& data, ETrackingEndpoint endPoint) override;
  void TrackRevenue(std::string_view itemId, std::int32_t quantity, float priceInUSD) override;
  void OnAdRevenueTracked(const AdRevenue& revenue, ETrackingEndpoint endPoint) override;
  void TrackEvent(EventCache event);
  void InternalTrackEvent(
      std::string_view name, EventData userData, const EventData& eventData, ETrackingEndpoint endPoint);

  static inline engine::Ref<AnalyticsModule> m_instance;

  engine::Asset<AnalyticsModuleSettings> m_settings;
  std::vector<AScriptableTracker*> m_trackers;  // those of the settings, sorted by `executionOrder`
  AnalyticsModuleTracker* m_analyticsTracker = nullptr;

  std::deque<EventCache> m_eventsBeforeSession;
  TrackEventCacheDataQueue m_eventsToTrack;
  InstallParameters m_installParameters;
  std::string advertisingId;

  std::unique_ptr<IEventAnalyticsAdapter> m_eventAnalytics;
  std::shared_ptr<IAppAnalyticsAdapter> m_appAnalytics;
  std::unique_ptr<ISocialAdapter> m_social;
  std::unique_ptr<IAttributionAdapter> m_attribution;

  bool takesEvents = false;  // false during the start, while `hasOpenSession` may still be that of an earlier run
  bool initialized = false;
  bool m_isApplicationPaused = false;
};

}  // namespace YModules::Analytics

using YModules::Analytics::AnalyticsModule;
