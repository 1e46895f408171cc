/*
 * Takes the events that the trackers report, adds the data of all trackers and passes each event
 * to the adapter for its endpoint. An event may wait twice: in memory until a session is open,
 * then in a stored queue until the install parameters allow sending. `Initialize` creates the
 * single instance and runs the startup as a routine, whose order matters because trackers can
 * report events while it is still under way. Afterwards the frame, pause and quit callbacks drive
 * the session and empty the stored queue.
 */
#include "game/services/analytics/module/AnalyticsModule.hpp"

#include "engine/base/Log.hpp"
#include "engine/base/Registration.hpp"
#include "engine/content/Archive.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/core/Log.hpp"
#include "game/services/analytics/module/AnalyticsModuleSettings.hpp"
#include "game/services/analytics/module/AnalyticsModuleTracker.hpp"
#include "game/services/consent/module/AdvertisingIdentifier.hpp"
#include "game/services/consent/module/UserConsentModule.hpp"

#include <algorithm>

namespace YModules::Analytics {

COMPONENT(AnalyticsModule, engine::Behaviour);

AnalyticsModule::AnalyticsModule() = default;
AnalyticsModule::~AnalyticsModule() = default;

// --- the start

engine::RoutineHandle AnalyticsModule::Initialize(std::string customUserId) {
  // The instance counts as soon as it is created, even if the startup then stops for lack of a
  // tracker. A second call gets an empty handle.
  if (m_instance) {
    AnalyticsDebug.LogError("Analytics Module was already initialized!");
    return {};
  }
  m_instance = engine::SceneObject::create("__AnalyticsModule__")->addComponent<AnalyticsModule>();
  return m_instance->startRoutine(m_instance->InstanceInitialize(std::move(customUserId)));
}

// Takes the id by value, since the routine outlives the call that started it. It ends only when
// the install parameters can be sent, or early if no suitable tracker is found; in that case
// `receiver` is not set.
engine::Routine AnalyticsModule::InstanceInitialize(std::string customUserId) {
  engine::keepAcrossScenes(&object());
  m_settings = engine::Builtin::load<AnalyticsModuleSettings>(AnalyticsModuleSettings::SETTINGS_RESOURCE_PATH);
  if (!findTrackers()) {
    AnalyticsDebug.LogError("There are no settings with an AnalyticsModuleTracker");
    co_return;
  }
  AScriptableTracker::receiver = this;  // from here on, errors are also reported as events
  m_eventsToTrack = TrackEventCacheDataQueue::Load();
  m_installParameters = UserDataLoader::Load<InstallParameters>(InstallParameters::PLAYER_PREFS_KEY);
  AnalyticsDebug.Log("Pending events? {0}\nhave install parameters been received? {1}",
      {std::to_string(m_eventsToTrack.Count()), textOf(m_installParameters.haveBeenReceived())});
  // Loads the records now: the report of a damaged record is an event itself, which needs that record.
  for (AScriptableTracker* const tracker : m_trackers) tracker->GetUserData();
  createAdapters(std::move(customUserId));
  // A change of consent during the wait below is not lost: the steps after it read the consent
  // themselves.
  UserConsentModule::personalizedAds().onClose.listen(this, ConsentChanged);

  co_await UserConsentModule::advertisingIdentifier().GetAsync(advertisingId);
  shareAdvertisingId();
  m_eventAnalytics->Initialize();
  m_appAnalytics->Initialize();
  m_social->Initialize();
  m_attribution->Initialize(m_installParameters);

  // Set before the session starts, so that an event reported during `StartSession` can pass as
  // soon as the session is open. `initialized` follows later, which keeps the frame, pause and
  // quit callbacks away from a session that has not been started.
  takesEvents = true;
  m_analyticsTracker->StartSession();
  initialized = true;
  for (AScriptableTracker* const tracker : m_trackers) tracker->Initialize();
  while (!m_installParameters.canBeSent()) co_await engine::nextFrame;
}

engine::Asset<AnalyticsModuleSettings> AnalyticsModule::settings() {
  return m_instance ? m_instance->m_settings : engine::Asset<AnalyticsModuleSettings>();
}

bool AnalyticsModule::findTrackers() {
  if (!m_settings) return false;
  for (const engine::Asset<AScriptableTracker>& tracker : m_settings->trackers) {
    if (tracker) m_trackers.push_back(tracker.get());
    // The first match in the order of the settings runs the session; `executionOrder` has no
    // influence on this choice.
    if (!m_analyticsTracker) m_analyticsTracker = engine::assetCast<AnalyticsModuleTracker>(tracker).get();
  }
  // Stable, so trackers with equal order stay as the settings list them: orders 5, 0, 0 become 0,
  // 0, 5 with the two zeros in their listed sequence.
  std::ranges::stable_sort(m_trackers, {}, &AScriptableTracker::executionOrder);
  return m_analyticsTracker != nullptr;
}

void AnalyticsModule::createAdapters(std::string customUserId) {
  m_eventAnalytics = IEventAnalyticsAdapter::create(*m_settings, std::move(customUserId));
  m_appAnalytics = IAppAnalyticsAdapter::create(*m_settings);
  m_social = ISocialAdapter::create(*m_settings);
  m_attribution = IAttributionAdapter::create(
      *m_settings, *m_analyticsTracker, *this, [this](const auto& attribution) { OnAttributionChanged(attribution); });
  // Goes through a function of the module, which looks up the module's own listener only when an
  // address arrives. The listener can therefore be set or changed after the startup.
  m_attribution->DeferredDeeplinkReceived = OnAttributionDeferredDeeplinkReceived;
}

void AnalyticsModule::OnAttributionChanged(const AttributionService::Attribution& attribution) {
  // Comes before the update, so an event that the tracker reports during this call is still judged
  // by the old install parameters.
  m_analyticsTracker->OnInstallParametersReceived();
  m_installParameters.UpdateWithAttribution(attribution);
}

void AnalyticsModule::OnAttributionDeferredDeeplinkReceived(const std::string& address) {
  if (DeferredDeeplinkReceived) DeferredDeeplinkReceived(address);
}

void AnalyticsModule::onDestroy() {
  // Clears the pointer only if it is this module, so that the registration of another one would
  // survive.
  if (AScriptableTracker::receiver == this) AScriptableTracker::receiver = nullptr;
}

// --- the user

void AnalyticsModule::shareAdvertisingId() {
  const bool consent = UserConsentModule::playerConsents();
  // The social platform needs both the consent and `isTrackingAllowed()`, the tracker's identifier
  // only the consent. If the consent is withdrawn, INVALID replaces the identifier set before.
  m_social->SetCollectAdvertiserID(consent && UserConsentModule::advertisingIdentifier().isTrackingAllowed());
  m_analyticsTracker->SetIDFA_GAID(consent ? advertisingId : AAdvertisingIdentifier::INVALID);
}

void AnalyticsModule::ConsentChanged() {
  if (!isInitialized()) return;
  m_instance->shareAdvertisingId();
  m_instance->m_eventAnalytics->ApplyTrackingOptions();
}

EventData AnalyticsModule::GetAllUserData() {
  EventData userData;
  if (!isInitialized()) {
    engine::logError("Analytics Module needs to be initialized!");
    return userData;
  }
  // The same order as for an event to event analytics: the trackers by `executionOrder`, then the
  // install parameters.
  for (AScriptableTracker* const tracker : m_instance->m_trackers) tracker->GetUserData().Populate(userData);
  m_instance->m_installParameters.Populate(userData);
  return userData;
}

// Collects the data of all trackers on each call, so `GetAllUserData` is cheaper for several keys.
// An unknown key gives an empty value.
EventValue AnalyticsModule::GetUserData(std::string_view key) {
  const EventData userData = GetAllUserData();
  if (const EventValue* const value = userData.find(key)) return *value;
  AnalyticsDebug.Log("Not found value for key: {0}", {key});
  return {};
}

// --- events

void AnalyticsModule::OnEvenTracked(std::string_view name, const EventData& data, ETrackingEndpoint endPoint) {
  EventCache event{std::string(name), data, endPoint};
  // Held events get their user data only when they are passed on, not when they are reported.
  if (!takesEvents || !m_analyticsTracker->hasOpenSession()) return m_eventsBeforeSession.push_back(std::move(event));
  TrackEvent(std::move(event));
  // The event that finds the session open goes first, then the held ones in order: with A and B
  // held, C leads to C, A, B. The list is emptied before the loop, because `TrackEvent` can cause
  // further events that come back to this method.
  for (EventCache& held : std::exchange(m_eventsBeforeSession, {})) TrackEvent(std::move(held));
}

// An error in here is reported as an event, which calls this function again. So `userData` must be a local variable.
void AnalyticsModule::TrackEvent(EventCache event) {
  const bool canBeSent = m_installParameters.canBeSent();
  AnalyticsDebug.Log("TrackEvent [{0}]: {1} :: Install Parameters: Have been received? {2} :: Can be sent? {3}",
      {engine::nameOf(event.endPoint),
          event.eventName,
          textOf(m_installParameters.haveBeenReceived()),
          textOf(canBeSent)});
  EventData userData;
  for (AScriptableTracker* const tracker : m_trackers) {
    // The hooks run before the tracker's user data is read, so a tracker can still update its
    // record for this very event.
    tracker->OnBeforeTrackEvent(event.eventName);
    tracker->PopulateExtraEventData(event.eventName, event.eventData);
    tracker->GetUserData().Populate(userData);
  }
  // The queue must be empty as well, otherwise a new event would overtake the waiting ones.
  if (canBeSent && m_eventsToTrack.Count() == 0)
    return InternalTrackEvent(event.eventName, std::move(userData), event.eventData, event.endPoint);
  // Stores the user data as it is now and saves at once, so that the event survives the end of the
  // app.
  m_eventsToTrack.Enqueue(event.eventName, event.eventData, userData, event.endPoint);
  m_eventsToTrack.Save();
}

// Sends one waiting event per frame: five of them take five frames. Events reported meanwhile join
// the end of the queue.
void AnalyticsModule::onLateFrame() {
  if (!initialized || m_eventsToTrack.Count() == 0 || !m_installParameters.canBeSent()) return;
  const TrackEventCacheData event = m_eventsToTrack.Dequeue();
  AnalyticsDebug.Log(
      "Track Pending Event: {0} :: Remaining: {1}", {event.eventName, std::to_string(m_eventsToTrack.Count())});
  InternalTrackEvent(event.eventName, event.GetUserData(), event.GetEventData(), event.endPoint);
  // Saved only after sending. If the app ends in between, the stored queue still has the event,
  // which is then sent again rather than lost.
  m_eventsToTrack.Save();
}

void AnalyticsModule::InternalTrackEvent(
    std::string_view name, EventData userData, const EventData& eventData, ETrackingEndpoint endPoint) {
  if (::Log::ShowDebugDetailed(::Log::DServices)) {
    std::string lines;
    for (const auto& [key, value] : eventData) lines += "\n" + key + ": " + textOf(value);
    AnalyticsDebug.Log("InternalTrackEvent [{0}]: {1}\nEventData:{2}", {engine::nameOf(endPoint), name, lines});
  }
  switch (endPoint) {
    case ETrackingEndpoint::EVENT_ANALYTICS:
      // Added at the time of sending, so an event that waited in the queue also carries install
      // parameters that came after it was reported.
      m_installParameters.Populate(userData);
      return m_eventAnalytics->TrackEvent(name, eventData, userData);
    case ETrackingEndpoint::APP_ANALYTICS: return m_appAnalytics->TrackEvent(name, eventData);
    case ETrackingEndpoint::ATTRIBUTION: return m_attribution->TrackEvent(name, eventData);
  }
}

// Revenue goes straight to the adapter, without waiting for a session or for the install
// parameters.
void AnalyticsModule::TrackRevenue(std::string_view itemId, std::int32_t quantity, float priceInUSD) {
  AnalyticsDebug.Log(IEventAnalyticsAdapter::revenueLine, {itemId, textOf(quantity), textOf(priceInUSD)});
  m_eventAnalytics->TrackRevenue(itemId, quantity, priceInUSD);
}

void AnalyticsModule::OnAdRevenueTracked(const AdRevenue& revenue, ETrackingEndpoint endPoint) {
  if (endPoint == ETrackingEndpoint::ATTRIBUTION)
    m_attribution->TrackAdRevenue(revenue);
  else
    AnalyticsDebug.LogError("Ad revenue tracking is not supported for {0}", {engine::nameOf(endPoint)});
}

// --- the session

void AnalyticsModule::onFrame() {
  if (initialized) m_analyticsTracker->UpdateTimeSpentInGame(engine::Time::frameTime());
}

void AnalyticsModule::onPause(bool paused) {
  // Ignores a repeated state: a second pause in a row returns here. Before the startup is
  // complete, the flag is not even changed.
  if (!initialized || std::exchange(m_isApplicationPaused, paused) == paused) return;
  // One active token is enough. The session is then neither paused nor resumed and nothing is
  // uploaded, but the trackers still get `HandlePause`.
  const bool controlled =
      std::ranges::any_of(m_trackers, [](const auto* tracker) { return tracker->interruptionToken.isActive; });
  AnalyticsDebug.Log("OnApplicationPause({0}): isControlledInterruption = {1}", {textOf(paused), textOf(controlled)});
  // Resuming comes before the trackers' handlers and pausing after them, so they run on the active
  // side of the session in both directions.
  if (!paused && !controlled) m_analyticsTracker->ResumeSession(m_settings->maxSessionPauseTime);
  for (AScriptableTracker* const tracker : m_trackers) tracker->HandlePause(paused);
  if (!paused || controlled) return;
  m_analyticsTracker->PauseSession();
  // Comes last, so that events reported by the handlers and by `PauseSession` can be part of the
  // upload.
  m_eventAnalytics->UploadEvents();
}

void AnalyticsModule::onQuit() {
  if (!initialized) return;
  m_analyticsTracker->HandleQuit();
  m_eventAnalytics->UploadEvents();
}

}  // namespace YModules::Analytics
