#pragma once

#include "game/services/analytics/EventData.hpp"

#include <deque>
#include <string>
#include <string_view>

class EventAnalyticsService;
class ProjectAnalyticsTracker;

// Stands between the facade and its tracker, and keeps the events that come before the event service is started.
class EventAnalyticsWrapper {
public:
  static constexpr std::string_view ANALTYICS_CACHE = "Analytics_Events_To_Track_Kelpin";

  static EventAnalyticsWrapper& Instance();

  // Starts the service. Stored events come before those of this launch, and are stored no longer.
  void init(std::string_view apiKey, std::string_view userId);
  // The set is offered to the tracker with the next event, and emptied.
  void setUserProperty(std::string_view name, EventValue value) { userDataDict.set(name, std::move(value)); }
  const EventData& pendingUserProperties() const { return userDataDict; }

  // With `applicationQuit` it is stored for the next launch, as all that wait.
  void logEvent(std::string_view name, EventData parameters, ProjectAnalyticsTracker* tracker, bool applicationQuit);
  void logEventBypassCache(std::string_view name, const EventData& parameters, ProjectAnalyticsTracker* tracker);
  // Hands on the oldest event that waits; true while there are more.
  bool FlushCachedEvent(ProjectAnalyticsTracker* tracker);

  // Without the player's consent a service must not ask for the city or any identifier.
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
