/*
 * Sends events to a tracker at once when the service has started, and otherwise queues them in
 * memory. `init` puts the events stored by an earlier launch in front of the queue, and
 * `FlushCachedEvent` sends the queue one event per call. An event logged while the application
 * quits joins the queue, which is then written to the preferences. Every path to the tracker ends
 * in `LogEventImpl`, which also hands over the waiting user properties.
 */
#include "game/services/analytics/EventAnalyticsWrapper.hpp"

#include "engine/base/Log.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/services/analytics/ProjectAnalyticsTracker.hpp"
#include "game/services/analytics/StoredJson.hpp"
#include "game/services/analytics/outside/AnalyticsServices.hpp"
#include "game/services/consent/module/AdvertisingIdentifier.hpp"
#include "game/services/consent/module/UserConsentModule.hpp"

#include <utility>

namespace {

struct StoredEvent {
  std::string name;
  std::vector<std::string> keys, values;
  FIELDS(name, keys, values)
};

struct CachedEventJson {
  std::vector<StoredEvent> cachedEventsList;
  FIELDS(cachedEventsList)
};

}  // namespace

EventAnalyticsWrapper& EventAnalyticsWrapper::Instance() {
  static EventAnalyticsWrapper instance;
  return instance;
}

void EventAnalyticsWrapper::init(std::string_view apiKey, std::string_view userId) {
  initialized = true;
  // The tracking options go to the service before it is initialized, so they are already set when
  // it starts.
  CheckTrackingOptions();
  AnalyticsServices::instance().events->init(apiKey, userId);

  const auto stored = StoredJson::read<CachedEventJson>(ANALTYICS_CACHE).value_or(CachedEventJson()).cachedEventsList;
  // Walking backwards while pushing to the front keeps the order: stored A, B and waiting C become
  // A, B, C. The values come back as texts, so a stored 4 returns as "4".
  for (auto event = stored.rbegin(); event != stored.rend(); ++event)
    cachedEventsList.push_front({event->name, EventData::fromTexts(event->keys, event->values, STRING_NULL_VALUE)});
  engine::Preferences::remove(ANALTYICS_CACHE);
}

void EventAnalyticsWrapper::logEvent(
    std::string_view name, EventData parameters, ProjectAnalyticsTracker* tracker, bool applicationQuit) {
  if (initialized && !applicationQuit) return LogEventImpl(name, parameters, tracker);
  CacheEvent(name, std::move(parameters));
  // Before `init` the queue lacks the events stored earlier, and writing it would replace them.
  if (initialized) WriteCache();
}

void EventAnalyticsWrapper::CacheEvent(std::string_view name, EventData parameters) {
  cachedEventsList.push_back({std::string(name), std::move(parameters)});
}

void EventAnalyticsWrapper::logEventBypassCache(
    std::string_view name, const EventData& parameters, ProjectAnalyticsTracker* tracker) {
  LogEventImpl(name, parameters, tracker);
}

void EventAnalyticsWrapper::LogEventImpl(
    std::string_view name, const EventData& parameters, ProjectAnalyticsTracker* tracker) {
  // Emptied before the tracker is called, so a property set during that call waits for the next
  // event. The properties are also cleared if the tracker is null.
  const EventData pending = std::exchange(userDataDict, {});
  if (tracker)
    tracker->TrackSomeEvent(name, parameters, &pending);
  else
    engine::logWarning("tracker is null");
}

bool EventAnalyticsWrapper::FlushCachedEvent(ProjectAnalyticsTracker* tracker) {
  if (cachedEventsList.empty()) return false;
  // Taken out of the queue before it is sent, so a flush started from within the tracker cannot
  // send the same event twice.
  const CachedEvent oldest = std::move(cachedEventsList.front());
  cachedEventsList.pop_front();
  LogEventImpl(oldest.name, oldest.paramsDict, tracker);
  return !cachedEventsList.empty();
}

void EventAnalyticsWrapper::WriteCache() const {
  CachedEventJson stored;
  for (const CachedEvent& event : cachedEventsList) {
    StoredEvent& entry = stored.cachedEventsList.emplace_back();
    entry.name = event.name;
    event.paramsDict.toTexts(entry.keys, entry.values, STRING_NULL_VALUE);
  }
  StoredJson::write(ANALTYICS_CACHE, stored);
}

void EventAnalyticsWrapper::ApplyTrackingOptions(EventAnalyticsService& service) {
  const bool disable = !UserConsentModule::playerConsents();
  for (const char* const option : {"disableCity", "disableIDFV", "disableIDFA", "disableADID"})
    service.setTrackingOption(option, disable);
}

void EventAnalyticsWrapper::CheckTrackingOptions() {
  ApplyTrackingOptions(*AnalyticsServices::instance().events);
  const bool consent = UserConsentModule::playerConsents();
  // The stored id is read only with consent. Without consent, settings or an id, the property gets
  // the `INVALID` text instead.
  const std::string id = consent && Settings::instance ? Settings::instance->advertisingId : "";
  setUserProperty("ads_personalized", consent);
  setUserProperty("idfa_gaid", id.empty() ? std::string(AAdvertisingIdentifier::INVALID) : id);
}
