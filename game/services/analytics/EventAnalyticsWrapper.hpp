#pragma once

#include "game/services/analytics/EventData.hpp"

#include <deque>
#include <string>
#include <string_view>

class EventAnalyticsService;
class ProjectAnalyticsTracker;

// Connects Analytics with its tracker, and keeps the events that come before the event service has started.
class EventAnalyticsWrapper {
public:
  static constexpr std::string_view ANALTYICS_CACHE = "Analytics_Events_To_Track_Kelpin";

  static EventAnalyticsWrapper& Instance();

  // Starts the service. Events stored by an earlier launch go before those of this launch, and leave the preferences.
  void init(std::string_view apiKey, std::string_view userId);
  // The next event passes all these properties to the tracker and clears them.
  void setUserProperty(std::string_view name, EventValue value) { userDataDict.set(name, std::move(value)); }
  const EventData& pendingUserProperties() const { return userDataDict; }

  // If `applicationQuit` is true, the event is not sent but stored for the next launch, with all other waiting events.
  void logEvent(std::string_view name, EventData parameters, ProjectAnalyticsTracker* tracker, bool applicationQuit);
  void logEventBypassCache(std::string_view name, const EventData& parameters, ProjectAnalyticsTracker* tracker);
  // Passes the oldest waiting event to `tracker`. Returns true while more are waiting.
  bool FlushCachedEvent(ProjectAnalyticsTracker* tracker);

  // Tells the services not to collect the city, the advertising id and the vendor id if the player does not consent.
  void CheckTrackingOptions();
  static void ApplyTrackingOptions(EventAnalyticsService& service);

private:
  struct CachedEvent {
    std::string name;
    EventData paramsDict;
  };

  void CacheEvent(std::string_view name, EventData parameters);
  void LogEventImpl(std::string_view name, const EventData& parameters, ProjectAnalyticsTracker* tracker);
  void WriteCache() const;

  bool initialized = false;
  EventData userDataDict;
  std::deque<CachedEvent> cachedEventsList;  // oldest first
};
