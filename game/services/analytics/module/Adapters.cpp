/*
 * Forwards events, revenue and user data to four outside services. For each one, `create` picks
 * either the working adapter defined here or the base class, which does little more than log. The
 * app analytics adapter holds its events until the service has checked its dependencies. The
 * attribution adapter puts what the service reports into shared completions, which routines on the
 * host poll once per frame and hand on. The names of progression events already sent are kept in
 * storage across runs.
 */
#include "game/services/analytics/module/Adapters.hpp"

#include "engine/base/Log.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/time/Routine.hpp"
#include "game/services/Completion.hpp"
#include "game/services/analytics/module/AnalyticsModuleSettings.hpp"
#include "game/services/analytics/module/AnalyticsModuleTracker.hpp"
#include "game/services/analytics/module/InstallParameters.hpp"
#include "game/services/consent/module/UserConsentModule.hpp"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>

namespace YModules::Analytics {

namespace {

class EventAnalyticsAdapterEnabled : public IEventAnalyticsAdapter {
public:
  EventAnalyticsAdapterEnabled(const AnalyticsModuleSettings& settings, std::string customUserId)
      : m_settings(settings),
        m_customUserId(std::move(customUserId)) {}

  void Initialize() override {
    AnalyticsDebug.Log("Initializing event analytics");
    service.setLogging(m_settings.enableEventAnalyticsLogs);
    // Set before `init`, so that the service starts with the settings and the player's consent
    // already applied.
    ApplyTrackingOptions();
    service.init(m_settings.eventAnalyticsApiKey, m_customUserId);
  }

  void ApplyTrackingOptions() override {
    // The consent is read on each call, so a change takes effect when the module calls this again.
    // The service's options say what to disable, hence the negation: with `trackCity` on but no
    // consent, `disableCity` is !(true && false), that is true.
    const bool consent = UserConsentModule::playerConsents();
    service.setTrackingOption("disableCity", !(m_settings.trackCity && consent));
    service.setTrackingOption("disableIPAddress", !m_settings.trackIPAddress);
    service.setTrackingOption("disableIDFV", !(m_settings.trackIDFV && consent));
    service.setTrackingOption("disableIDFA", !(m_settings.trackIDFA && consent));
    service.setTrackingOption("disableCountry", !m_settings.trackCountry);
    service.setTrackingOption("disableCarrier", !m_settings.trackCarrier);
    service.setTrackingOption("disableADID", !(m_settings.trackAdvertisingId && consent));
  }

  void TrackEvent(std::string_view name, const EventData& eventData, const EventData& userData) override {
    // Without this, a property that the previous event set and this one lacks could go out again.
    service.clearUserProperties();
    service.setUserProperties(userData);
    service.logEvent(name, eventData);
  }

  void UploadEvents() override { service.uploadEvents(); }

  void TrackRevenue(std::string_view itemId, std::int32_t quantity, float priceInUSD) override {
    service.logRevenue(itemId, quantity, priceInUSD);
    AnalyticsDebug.Log(revenueLine, {itemId, textOf(quantity), textOf(priceInUSD)});
  }

private:
  const AnalyticsModuleSettings& m_settings;
  std::string m_customUserId;
  EventAnalyticsService& service = *AnalyticsServices::instance().events;
};

class AppAnalyticsAdapterEnabled : public IAppAnalyticsAdapter,
                                   public std::enable_shared_from_this<AppAnalyticsAdapterEnabled> {
public:
  void Initialize() override {
    AnalyticsDebug.Log("Initializing app analytics");
    // The answer may come after the adapter is gone, so the callback holds only a weak pointer and
    // does nothing in that case. This works only while a shared pointer owns the adapter, which is
    // why `create` uses `make_shared`.
    service.checkDependencies([weak = weak_from_this()](bool available, std::string_view status) {
      if (const auto self = weak.lock()) self->dependenciesChecked(available, status);
    });
  }

  // Before the check, the event is converted and copied into the list, since `name` and
  // `eventData` belong to the caller. After a successful check it goes straight to the service;
  // after a failed one it is dropped without a log line.
  void TrackEvent(std::string_view name, const EventData& eventData) override {
    if (!m_hasDependenciesOk)
      m_eventsToTrack.push_back({std::string(name), ConvertEventData(eventData)});
    else if (*m_hasDependenciesOk)
      service.logEvent(name, ConvertEventData(eventData));
  }

private:
  void dependenciesChecked(bool available, std::string_view status) {
    m_hasDependenciesOk = available;
    // Empties the list in both cases: the held events are sent in their order of arrival if the
    // check passed, and dropped if it failed.
    const auto held = std::exchange(m_eventsToTrack, {});
    if (!available) return engine::logError("Could not resolve all app analytics dependencies: " + std::string(status));
    AnalyticsDebug.Log("The dependencies of app analytics are fine");
    for (const auto& [name, parameters] : held) service.logEvent(name, parameters);
  }

  struct AppAnalyticsEventCache {
    std::string eventName;
    EventData parameters;
  };

  std::optional<bool> m_hasDependenciesOk;  // nullopt until they are checked
  std::vector<AppAnalyticsEventCache> m_eventsToTrack;
  AppAnalyticsService& service = *AnalyticsServices::instance().app;
};

// The names of the progression events already sent, stored under `key` so that the limit of one
// also holds after a restart.
struct SentProgressionEvents {
  static constexpr std::string_view key = "PROGRESSION_EVENTS_TRACKED_KEY";
  std::vector<std::string> list;
  FIELDS(list)
};

class AttributionAdapterEnabled : public IAttributionAdapter {
public:
  AttributionAdapterEnabled(const AnalyticsModuleSettings& settings,
      AnalyticsModuleTracker& sessions,
      engine::Behaviour& owner,
      AttributionChanged onAttributionChanged)
      : m_settings(settings),
        m_analyticsTracker(sessions),
        host(owner),
        m_onAttributionChanged(std::move(onAttributionChanged)) {}

  void Initialize(InstallParameters& installParameters) override {
    AnalyticsDebug.Log("Initializing attribution");
    // The routines go on using the adapter, and this one `installParameters`, after the method has
    // returned. Both must live for as long as `host` runs them.
    host.startRoutine(timeOut(&installParameters));
    host.startRoutine(deliverResults());
    host.startRoutine(deliverDeeplinks());
    // The callbacks capture the completions and not `this`. They only put down the result, which
    // the routines started above pick up when they next run.
    service.start({.appToken = m_settings.attributionAppToken(),
        .environment = m_settings.attributionEnvironment,
        .logLevel = m_settings.attributionLogLevel,
        .urlStrategy = "india",
        .allowSuppressLogLevel = true,
        .sendInBackground = true,
        .eventBuffering = true,
        .needsCost = true,
        .attributionChanged = [to = m_attributionChangedCompletion](
                                  const auto& attribution) { to->complete(attribution); },
        .deferredDeeplink = [to = deeplink](const std::string& address) { to->complete(address); }});
  }

  void TrackEvent(std::string_view name, const EventData& parameters) override {
    if (!CanTrackEvent(name)) return;

    EventData texts;
    // The service gets the values as text, with the word "null" for a null value.
    for (const auto& [key, value] : parameters) texts.set(key, textOf(value, "null"));
    service.trackEvent(name, texts);
    if (!isProgression(name)) return;
    // Recorded and written to storage right after sending, so that `CanTrackEvent` refuses a
    // second D3PROGRESSION_TOP_5 in this run and in later ones.
    m_progressionEventsTracked.list.emplace_back(name);
    StoredJson::write(SentProgressionEvents::key, m_progressionEventsTracked);
  }

  void TrackAdRevenue(const AdRevenue& advert) override {
    service.trackAdRevenue({std::string(AttributionService::sourceMediation),
        advert.revenue.value_or(0),
        "USD",
        advert.network,
        advert.unit,
        advert.placement});
  }

private:
  // Compares with the names of the enumerators, so the text must match one exactly, such as
  // D3PROGRESSION_TOP_5. The numbers of the enum play no part.
  static bool isProgression(std::string_view name) {
    return std::ranges::count(engine::enumTable<EProgressionEvent>().entries(), name, &engine::EnumTable::Entry::name) >
           0;
  }

  // A progression event is sent only once, and only in the first days.
  bool CanTrackEvent(std::string_view name) const {
    // The last day is included: with `daysAfterInstall()` at 3 a progression event can still go
    // out, at 4 it cannot. Other events pass without either test.
    constexpr std::int32_t lastDayOfProgression = 3;
    return !isProgression(name) || (m_analyticsTracker.daysAfterInstall() <= lastDayOfProgression &&
                                       std::ranges::count(m_progressionEventsTracked.list, name) == 0);
  }

  engine::Routine timeOut(InstallParameters* installParameters) {
    // Fractions are cut off: a setting of 2.9 waits 2 seconds.
    co_await engine::realSeconds(std::trunc(m_settings.maxWaitForInstallParameters));
    if (!m_attributionChangedCompletion->isCompleted()) installParameters->Timeout();
  }

  engine::Routine deliverResults() {
    // The reset runs after the delivery, because the callback still reads the result. The loop
    // then waits again, so a later change of the attribution is delivered, too.
    for (;; m_attributionChangedCompletion->reset()) {
      while (!m_attributionChangedCompletion->isCompleted()) co_await engine::nextFrame;
      // With zero or a negative value the result is delivered in the frame in which it is found.
      if (const float delay = m_settings.simulateDelayForInstallParameters; delay > 0)
        co_await engine::realSeconds(delay);
      m_onAttributionChanged(m_attributionChangedCompletion->result());
    }
  }

  engine::Routine deliverDeeplinks() {
    // Works like `deliverResults`, but without the delay. An address that comes while
    // `DeferredDeeplinkReceived` is empty is used up all the same, so the function has to be set
    // before `Initialize`.
    for (;; deeplink->reset()) {
      while (!deeplink->isCompleted()) co_await engine::nextFrame;
      if (DeferredDeeplinkReceived) DeferredDeeplinkReceived(deeplink->result());
    }
  }

  using Result = Completion<AttributionService::Attribution>;

  const AnalyticsModuleSettings& m_settings;
  AnalyticsModuleTracker& m_analyticsTracker;
  engine::Behaviour& host;
  AttributionChanged m_onAttributionChanged;
  // Read when the adapter is built, so that events from earlier runs count from the first
  // `TrackEvent` on. If no record can be read, the list starts empty.
  SentProgressionEvents m_progressionEventsTracked =
      StoredJson::read<SentProgressionEvents>(SentProgressionEvents::key).value_or(SentProgressionEvents());
  // Shared with the callback given to the service, so that a call after the end of the adapter
  // still writes to a live object.
  std::shared_ptr<Result> m_attributionChangedCompletion = std::make_shared<Result>();
  std::shared_ptr<Completion<std::string>> deeplink = std::make_shared<Completion<std::string>>();
  AttributionService& service = *AnalyticsServices::instance().attribution;
};

class SocialAdapterEnabled : public ISocialAdapter {
public:
  explicit SocialAdapterEnabled(const AnalyticsModuleSettings& settings) : m_settings(settings) {}

  void Initialize() override {
    // Applies even if the service is already initialized; only `init` is skipped then.
    service.setAutoLogAppEvents(true);
    if (service.isInitialized()) return;
    AnalyticsDebug.Log("Initializing the social platform");
    service.init(m_settings.socialAppId, "en_US");
  }

  // Expects the final decision: `AnalyticsModule::shareAdvertisingId` has already combined the
  // consent with `isTrackingAllowed()`.
  void SetCollectAdvertiserID(bool collect) override { service.setAdvertiserIdCollection(collect); }

private:
  const AnalyticsModuleSettings& m_settings;
  SocialService& service = *AnalyticsServices::instance().social;
};

}  // namespace

// --- the choice

std::unique_ptr<IEventAnalyticsAdapter> IEventAnalyticsAdapter::create(
    const AnalyticsModuleSettings& settings, std::string customUserId) {
  // The base class stands in for a service that is off, so callers can use the pointer without a
  // null check.
  if (!settings.isEventAnalyticsEnabled()) return std::make_unique<IEventAnalyticsAdapter>();
  return std::make_unique<EventAnalyticsAdapterEnabled>(settings, std::move(customUserId));
}

std::shared_ptr<IAppAnalyticsAdapter> IAppAnalyticsAdapter::create(const AnalyticsModuleSettings& settings) {
  if (!settings.isAppAnalyticsEnabled()) return std::make_shared<IAppAnalyticsAdapter>();
  return std::make_shared<AppAnalyticsAdapterEnabled>();
}

std::unique_ptr<IAttributionAdapter> IAttributionAdapter::create(const AnalyticsModuleSettings& settings,
    AnalyticsModuleTracker& sessions,
    engine::Behaviour& host,
    AttributionChanged onAttributionChanged) {
  if (!settings.isAttributionEnabled()) return std::make_unique<IAttributionAdapter>();
  return std::make_unique<AttributionAdapterEnabled>(settings, sessions, host, std::move(onAttributionChanged));
}

std::unique_ptr<ISocialAdapter> ISocialAdapter::create(const AnalyticsModuleSettings& settings) {
  if (!settings.isSocialEnabled()) return std::make_unique<ISocialAdapter>();
  return std::make_unique<SocialAdapterEnabled>(settings);
}

// --- services that are switched off

void IEventAnalyticsAdapter::Initialize() { AnalyticsDebug.Log("Skipping event analytics"); }
void IAppAnalyticsAdapter::Initialize() { AnalyticsDebug.Log("Skipping app analytics"); }
void ISocialAdapter::Initialize() { AnalyticsDebug.Log("Skipping the social platform"); }

// Warns, while the event and attribution base classes drop their events silently.
void IAppAnalyticsAdapter::TrackEvent(std::string_view name, const EventData&) {
  AnalyticsDebug.LogWarning("App analytics are disabled, but events are sent to them: {0}", {name});
}

// No service will deliver a result here, so the timeout is reported at once. The module holds its
// events for as long as `canBeSent()` is false.
void IAttributionAdapter::Initialize(InstallParameters& installParameters) {
  AnalyticsDebug.Log("Skipping attribution");
  installParameters.Timeout();
}

// --- the parameters of app analytics

EventData IAppAnalyticsAdapter::ConvertEventData(const EventData& eventData) {
  EventData parameters;
  for (const auto& [key, value] : eventData) {
    std::string name = key;
    std::ranges::replace(name, ' ', '_');
    // Every value takes the way through text, so a string that reads as a number becomes a number,
    // too: "12" turns into 12.0. "12a" stays text because the parser stops before the end, and
    // "inf" because it is not finite. Empty text and numbers out of range fail with an error and
    // stay text as well.
    const std::string text = textOf(value, STRING_NULL_VALUE);
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    const bool numeric = error == std::errc() && end == text.data() + text.size() && std::isfinite(number);
    parameters.set(name, numeric ? EventValue(number) : EventValue(text));
  }
  return parameters;
}

void IAppAnalyticsAdapter::ValidateParamName(std::string_view name) {
  // Only logs; the name is not changed. The test for emptiness protects `front()`, and the cast is
  // needed because `isalpha` is undefined for negative characters.
  if (!name.empty() && !std::isalpha(static_cast<unsigned char>(name.front())))
    AnalyticsDebug.LogError("{0}: First character ({1}) must match [a-zA-Z] rule", {name, name.substr(0, 1)});
  if (name.empty() || name.size() >= 40) AnalyticsDebug.LogError("{0}: Length has to be between 1 and 40", {name});
}

}  // namespace YModules::Analytics
