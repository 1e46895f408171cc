/*
 * Turns what happens in the game into named events and user properties and hands them to the event
 * wrapper. `Init` waits for the A/B-test group, then stores the user id and starts the services,
 * after which its routine flushes the waiting events one per frame. A `userIdInitialized` other
 * than zero marks that this has happened, and several methods do nothing before it. Some events
 * also need an open session and are dropped without one, while the others go to the wrapper at any
 * time.
 */
#include "game/services/analytics/Analytics.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Log.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/VictoryRoadTransactor.hpp"
#include "game/net/session/NetworkPacketHandler.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/persistence/save/DataHandlerBase.hpp"
#include "game/services/analytics/Cohort.hpp"
#include "game/services/analytics/EventAnalyticsWrapper.hpp"
#include "game/services/analytics/LevelCompleteRecorder.hpp"
#include "game/services/analytics/OfferScreen.hpp"
#include "game/services/analytics/ProjectAnalyticsTracker.hpp"
#include "game/services/analytics/module/AnalyticsModule.hpp"
#include "game/services/analytics/outside/AnalyticsServices.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"
#include "game/util/Tools.hpp"
#include "game/util/text/StringExtensions.hpp"

#include <algorithm>

COMPONENT(Analytics, engine::Behaviour);

namespace {

using Property = Analytics::USER_PROPERTY;

EventAnalyticsWrapper& wrapper() { return EventAnalyticsWrapper::Instance(); }
std::int32_t saveValue(IntValues value) { return MainBase::UserDataInstance()->getInt(value); }
const std::string& applicationVersion() { return engine::Application::instance().settings().version; }
// Also false while the object does not exist yet, so it can be polled from the first frame on.
bool abTestGroupIsKnown() { return ResLoad::instance && ResLoad::instance->IsAbTestApplied; }
bool sessionWasOpened() { return DataHandlerBase::_instance && DataHandlerBase::_instance->_sessionOpenOnce; }

EventData advertParameters(AdPlacement placement, AdType type) {
  return {{"placement", engine::nameOf(placement)}, {"type", engine::nameOf(type)}};
}

// Adds where an offer was shown from. The prefix of the screen's name is cut off, so a panel named
// `UiCanvas_Shop` would be reported as `Shop`.
void addOrigin(EventData& parameters, const ShownOffer& offer) {
  const std::string screen = engine::nameOf(offer.fromPanel);
  parameters.set("from", std::string(stringExtensions::RemovePrefix(screen, Analytics::GuiPanelPrefix)));
  parameters.set("placement", engine::nameOf(offer.placement));
  parameters.set("afterload", offer.placement == GeneralConfigsAsset::IAPPlacement::GameStart_Autom);
}

// Takes the first recorded placement if there is one. Otherwise it asks the multiplayer controller
// for the current placement, and a run without that controller counts as place 1.
std::int32_t placeOfEndedRun() {
  const std::vector<std::uint8_t>& placements = Main::instance->RuntimeStatisticsValues->multiplayerPlacements;
  if (!placements.empty()) return placements.front();
  const auto& opponents = LevelController::instance->multiplayerController;
  return opponents ? opponents->CurrentPlacement() : 1;
}

}  // namespace

void Analytics::onCreate() { Instance = this; }

// After a restart of the application, events must wait for the next `Init` again.
void Analytics::onDestroy() { wrapper() = {}; }

// --- the start

void Analytics::Init(std::int64_t userId, std::string_view pluginUserId) {
  // The routine may wait for many frames, so it needs its own copy of the id instead of a view of
  // the caller's text.
  startRoutine(DelayedInit(userId, std::string(pluginUserId)));
}

// With three events waiting, the flush returns true, true and false, so they leave on three
// successive frames instead of all at once. If `_Init` rejects a zero id, `userIdInitialized`
// stays 0 and nothing is flushed.
engine::Routine Analytics::DelayedInit(std::int64_t userId, std::string pluginUserId) {
  while (!abTestGroupIsKnown()) co_await engine::nextFrame;
  _Init(userId, pluginUserId);
  while (userIdInitialized != 0 && FlushCachedEvent()) co_await engine::nextFrame;
}

// Does its work once per user id. Zero is refused with an error, because zero means "not started"
// in the rest of the class, and a repeated id returns before the services are started a second
// time.
void Analytics::_Init(std::int64_t userId, const std::string& pluginUserId) {
  if (userId == 0) return Log::WriteError("userId 0");
  if (userId == userIdInitialized) return;
  userIdInitialized = userId;
  AnalyticsModule::Initialize();
  wrapper().init(apiKey, pluginUserId);

  const FeatureOnOffAssetBase& features = *SettingsBase::_instance->featuresAssetBase;
  // The property is only ever set to true here. Other builds do not send false; they leave it out.
  if (features.officeServerTest || features.lanNetworking) SetUserPropertyBool(Property::dev_build, true);
  SetUserPropertyString(Property::uuid, pluginUserId);
  SetUserPropertyString(Property::app_version, applicationVersion());
  SetUserPropertyInt(Property::active_days_after_install, saveValue(IntValues::ActiveDaysAfterInstall));
  // A screen of 6.1 inches is a phone, and one of exactly 7.5 inches is already a tablet.
  SetUserPropertyString(Property::device_type, Cohort::screenInches() < 7.5f ? "phone" : "tab");
}

// Records the state at installation: the cohort properties are taken from the current date, so
// calling this again later would move the player to another cohort. It does not check whether
// `Init` has taken effect, since the properties go through the wrapper.
void Analytics::FirstInit() {
  const DateTime now = Tools::getDateTime();
  const DateTime installed = Tools::SecondsSinceEpochToDateTime(saveValue(IntValues::InstallDate));
  SetUserPropertyString(Property::app, "MabbetRun2");
  SetUserPropertyInt(Property::current_soft_currency, saveValue(IntValues::Likes));
  SetUserPropertyInt(Property::total_soft_got, saveValue(IntValues::TotalLikesGained));
  SetUserPropertyInt(Property::total_soft_spent, saveValue(IntValues::TotalLikesSpent));
  SetUserPropertyInt(Property::ads_watched, saveValue(IntValues::AdsWatchedCount));
  SetUserPropertyInt(Property::time_spent_in_gameplay, TotalOf(RUNTIMESTAT::SecondsRunned));
  SetUserPropertyInt(Property::total_games_played, TotalOf(RUNTIMESTAT::CountRuns));
  SetUserPropertyInt(Property::total_rounds_played, TotalOf(RUNTIMESTAT::RoundPlayed));
  // Counts full periods of 24 hours, not calendar days: 47 hours after the installation still give
  // 1.
  SetUserPropertyInt(Property::days_after_install, (now.ticks - installed.ticks) / DateTime::ticksPerDay);
  SetUserPropertyInt(Property::active_days_after_install, saveValue(IntValues::ActiveDaysAfterInstall));
  SetUserPropertyString(Property::cohort_day, now.dayText());
  SetUserPropertyInt(Property::cohort_day_number, now.dayOfYear());
  SetUserPropertyInt(Property::cohort_weekday, now.weekday());
  SetUserPropertyInt(Property::cohort_week_number, Cohort::weekOfYear(now));
  SetUserPropertyInt(Property::cohort_year_number, now.year());
  SetUserPropertyString(Property::start_version, applicationVersion());
}

// Needs the base analytics and an open session, and logs an error without them. The id is stored
// before the routine starts, so a second call for the same user during the wait does not start
// another routine.
void Analytics::InitCrossPromo(std::int64_t userId, std::string_view pluginUserId) {
  if (!InitializedAndSessionOpen())
    return Log::WriteError("Base analytics not intialized. Cannot initialize cross promo");
  if (userId == 0 || userId == userIdInitializedCrossPromo) return;
  userIdInitializedCrossPromo = userId;
  startRoutine(startCrossPromo(std::string(pluginUserId)));
}

engine::Routine Analytics::startCrossPromo(std::string pluginUserId) {
  constexpr float longestWait = 10;
  const AnalyticsServices& services = AnalyticsServices::instance();
  // The device id comes from the main event service and may not be there at once. The wait adds up
  // unscaled time, so slowing or pausing the game's clock does not stretch the limit of 10
  // seconds.
  for (float waited = 0; services.events->deviceId().empty() && waited < longestWait;
       waited += MainBase::unscaledDeltaTime)
    co_await engine::nextFrame;
  const std::string deviceId = services.events->deviceId();
  if (deviceId.empty()) Log::WriteError("The device id for cross promo stayed empty");

  // The tracking options are applied before `init`, so that the service does not start without
  // them.
  EventAnalyticsWrapper::ApplyTrackingOptions(*services.crossPromo);
  services.crossPromo->init(crossPromoApiKey, pluginUserId);
  // Without a device id, the user's id takes its place, so the service still gets a value.
  services.crossPromo->setDeviceId(deviceId.empty() ? pluginUserId : deviceId);
}

bool Analytics::InitializedAndSessionOpen() const { return userIdInitialized != 0 && sessionWasOpened(); }

bool Analytics::FlushCachedEvent() {
  // A missing tracker or an unknown group returns false without touching the queue. To
  // `DelayedInit` this looks the same as an empty queue and ends its loop.
  return tracker && abTestGroupIsKnown() && wrapper().FlushCachedEvent(tracker.get());
}

void Analytics::ConsentChanged() {
  if (userIdInitialized == 0) return;
  wrapper().CheckTrackingOptions();
  // The second service has its own id, because it starts separately and perhaps not at all. Its
  // options are applied only once its start was requested.
  if (userIdInitializedCrossPromo != 0)
    EventAnalyticsWrapper::ApplyTrackingOptions(*AnalyticsServices::instance().crossPromo);
  AnalyticsModule::ConsentChanged();
}

// Sets the properties that belong to a session rather than to an installation. Call it after
// `Init` has taken effect, because an earlier call is ignored and not made up for later.
void Analytics::StartSession() {
  if (userIdInitialized == 0) return;
  OnEveryEvent();
  SetUserPropertyInt(Property::session, saveValue(IntValues::SessionCount));
  SetNotificationsEnabledProperty();
  SetUserPropertyString(Property::last_time_login, Tools::getLocalDateTime().dayText());
}

// Sends no event and ignores both arguments; it only brings the playing time and the connection
// state up to date.
void Analytics::CloseSession(bool, std::int32_t) { OnEveryEvent(); }

// --- properties of the user

void Analytics::SetUserPropertyBool(USER_PROPERTY property, bool value) {
  // The property's name is taken from the enumerator, here and in the three setters below, so
  // renaming an enumerator changes what the service receives.
  wrapper().setUserProperty(engine::nameOf(property), value);
}
void Analytics::SetUserPropertyInt(USER_PROPERTY property, std::int64_t value) {
  wrapper().setUserProperty(engine::nameOf(property), value);
}
void Analytics::SetUserPropertyFloat(USER_PROPERTY property, float value) {
  wrapper().setUserProperty(engine::nameOf(property), value);
}
void Analytics::SetUserPropertyString(USER_PROPERTY property, std::string_view value) {
  wrapper().setUserProperty(engine::nameOf(property), std::string(value));
}

void Analytics::SetUserPropertyStringBypassCache(USER_PROPERTY property, std::string_view value) {
  // This goes past the wrapper, straight to the service, so the value is dropped rather than kept
  // if the start has not happened.
  if (userIdInitialized != 0)
    AnalyticsServices::instance().events->setUserProperties({{engine::nameOf(property), std::string(value)}});
}

void Analytics::SetNotificationsEnabledProperty() {
  SetUserPropertyBool(Property::push_enabled, DataHandlerBase::_instance->IsNotificationPersmissionGiven());
}

// Adds the current run to the saved total: 120 saved and 30 in this run give 150. The saved value
// must not contain the current run yet, or the run counts twice.
std::int64_t Analytics::TotalOf(RUNTIMESTAT stat) {
  return MainBase::UserDataInstance()->getStat(stat) + RuntimeStatisticsBase::Get(stat);
}

bool Analytics::GetAdAvailable() { return MainBase::instance->_isAdAvailable; }

// Refreshes the two properties that change all the time. With 3600 seconds saved and 120 in the
// open session, the time in the game is 3720; without an open session only the saved part counts.
void Analytics::OnEveryEvent() {
  if (userIdInitialized == 0) return;
  const std::int64_t seconds = sessionWasOpened() ? secondsInSession() : 0;
  // A game with networking turned off, or without a packet handler, counts as not connected. The
  // property is sent as 0 or 1.
  const bool connected = SettingsBase::_instance->featuresAssetBase->networking && NetworkPacketHandler::instance &&
                         NetworkPacketHandler::instance->canSendPackets();
  SetUserPropertyInt(Property::time_spent_in_game, seconds + saveValue(IntValues::Time_TotalInGame));
  SetUserPropertyInt(Property::server_connected, connected);
}

// --- events

void Analytics::send(std::string_view name, EventData parameters) {
  OnEveryEvent();
  wrapper().logEvent(name, std::move(parameters), tracker.get(), false);
}

// Drops the event, instead of keeping it, if there is no user id or no open session yet.
void Analytics::sendIfStarted(std::string_view name, EventData parameters) {
  if (InitializedAndSessionOpen()) send(name, std::move(parameters));
}

void Analytics::AdClicked(AdPlacement placement, AdType type) {
  sendIfStarted("ADS_BUTTON_TAP", advertParameters(placement, type));
}
void Analytics::AdStarted(AdPlacement placement, AdType type) {
  sendIfStarted("ADS_AD_STARTED", advertParameters(placement, type));
}
void Analytics::AdWatched(AdPlacement placement, AdType type) {
  sendIfStarted("ADS_AD_WATCHED", advertParameters(placement, type));
}
void Analytics::AdFailed(AdPlacement placement, AdType type, std::string_view reason) {
  EventData parameters = advertParameters(placement, type);
  parameters.set("reason", std::string(reason));
  sendIfStarted("ADS_AD_FAILED", std::move(parameters));
}

void Analytics::ConnectedToServer(std::int32_t milliseconds, bool registered, bool configLoaded, bool, bool) {
  // The flags are sent as the numbers 0 and 1. The last two arguments are not reported.
  sendIfStarted("SERVER_CONNECTION_OK",
      {{"elapsed", milliseconds}, {"registered", int{registered}}, {"config_loaded", int{configLoaded}}});
}

void Analytics::ScreenShown(GUIPANEL, GUIPANEL, const GUIPanelBase& screen, PopupType) {
  // The cast gives null for a screen that has no offer to describe, and such screens are skipped.
  // The panels and the popup type passed in are not used; the origin comes from the offer itself.
  const auto* const offerScreen = dynamic_cast<const OfferScreen*>(&screen);
  if (!offerScreen) return;
  const ShownOffer offer = offerScreen->shownOffer();
  EventData parameters{
      {"ad_available", int{GetAdAvailable()}}, {"offer_type", offer.shopId}, {"triggered", offer.triggered}};
  addOrigin(parameters, offer);
  send("OFFER_POPUP_SHOWN", std::move(parameters));
}

void Analytics::OfferPopupPressed(std::string_view reason, const ShownOffer& offer, std::int32_t buyAttemptCount) {
  EventData parameters{{"reason", std::string(reason)},
      {"offer_type", offer.shopId},
      {"triggered", offer.triggered},
      {"buy_attempt_count", buyAttemptCount}};
  addOrigin(parameters, offer);
  sendIfStarted("OFFER_POPUP_PRESSED", std::move(parameters));
}

void Analytics::TutorialVideoShown(GUIDE guide) {
  sendIfStarted("TUTORIAL_VIDEO_SHOWN", {{"guide_id", int{engine::toInt(guide)}}});
}

void Analytics::RatemePopup(RATEME_RESULT result) {
  // Opening the popup is no answer from the player, so it refreshes the common properties but
  // sends no event.
  if (result == RATEME_RESULT::open) return OnEveryEvent();
  sendIfStarted("RATEME_POPUP_PRESSED", {{"result", engine::nameOf(result)}});
}

void Analytics::TrackGameRaceCompleted(const GameRaceCompletedEvent& event) {
  // Checks first, so that the parameters are not built for an event that would be dropped.
  if (InitializedAndSessionOpen()) send(event.name, event.dict());
}

void Analytics::PopupShown(std::string_view type) { send("POPUP_POPUP_SHOWN", {{"type", std::string(type)}}); }

void Analytics::PopupPressed(std::string_view type, std::string_view result) { PopupPressed(type, result, {}); }

void Analytics::PopupPressed(std::string_view type, std::string_view result, const EventData& extraParams) {
  // The caller's parameters are constant, so the type and the result are added to a copy.
  EventData parameters = extraParams;
  parameters.set("type", std::string(type));
  parameters.set("result", std::string(result));
  send("POPUP_POPUP_PRESSED", std::move(parameters));
}

void Analytics::ErrorMessage(std::int32_t problemId,
    std::string_view message,
    std::string_view stacktrace,
    const std::vector<std::string>& metadataNames,
    const std::vector<std::string>& metadataStrings) {
  EventData parameters{
      {"problem_id", problemId}, {"message", std::string(message)}, {"stacktrace", std::string(stacktrace)}};
  // Pairs names with values only up to the shorter list: three names and two values give two
  // parameters. The prefix keeps a name such as `message` apart from the parameter set above.
  for (std::size_t i = 0; i < std::min(metadataNames.size(), metadataStrings.size()); ++i)
    parameters.set("metadata_" + metadataNames[i], metadataStrings[i]);
  // The caller reports an error and must be able to continue, even when half of the game is already destroyed.
  try {
    send("DIAGNOSTICS_ERROR_MESSAGE", std::move(parameters));
  } catch (const std::exception& exception) {
    engine::logWarning(std::string("An error could not be reported: ") + exception.what());
  }
}

// Must run while the level still exists, because the frame rate and the placement are read from
// its controller. A run that ends before analytics has started, or without an open session, is
// missing from the race's statistics as well.
void Analytics::RunEnded(PLAYMODE playMode, GAME_RESULT gameResult, std::int32_t) {
  if (!InitializedAndSessionOpen()) return;
  OnEveryEvent();
  SetUserPropertyInt(Property::current_soft_currency, saveValue(IntValues::Likes));
  SetUserPropertyInt(Property::total_soft_got, saveValue(IntValues::TotalLikesGained));
  SetUserPropertyInt(Property::time_spent_in_gameplay, TotalOf(RUNTIMESTAT::SecondsRunned));

  // Races are recorded from 1 on, so index 0 becomes 1. The counters come from the current run
  // alone, unlike the totals that `TotalOf` gives.
  LevelCompleteRecorder::Instance()->Append(RaceModule::Instance()->RaceIndex() + 1,
      {.fps = LevelController::instance->AverageFramesPerSecond(),
          .trophies = VictoryRoadTransactor::Instance()->RuntTimeThrophies(),
          .position = placeOfEndedRun(),
          .collisions = RuntimeStatisticsBase::Get(RUNTIMESTAT::Collisions),
          .wallruns = RuntimeStatisticsBase::Get(RUNTIMESTAT::Wallruns),
          .ziplines = RuntimeStatisticsBase::Get(RUNTIMESTAT::Ziplines),
          .jumps = RuntimeStatisticsBase::Get(RUNTIMESTAT::CountJump),
          .falls = RuntimeStatisticsBase::Get(RUNTIMESTAT::Falls),
          .isGiveup = gameResult == GAME_RESULT::give_up});
  // Free runs are expected, too: the first launch begins with one.
  if (playMode != PLAYMODE::multiplayer && playMode != PLAYMODE::free_run)
    Log::WriteError("Unhandled playMode " + Tools::numberAndName(playMode));
}

// The keys repeat the names of the fields, but they are separate text: renaming a field does not
// rename its parameter.
EventData Analytics::VictoryRoadTierUnlockedEvent::dict() const {
  return {{"tier_id", tier_id}, {"item_type", item_type}, {"item_id", item_id}, {"league", league}};
}
