/*
 * Adds the game's own data to analytics events and forwards them to the selected endpoint.
 * `TrackSomeEvent` is the way in for events, `PopulateExtraEventData` adds parameters to three
 * launch and session events, and `ProjectUserData::Populate` fills in the player's totals. Most
 * values are read from the save data and the race records at the moment of the call. Completing a
 * session also changes the save data, so the order of reading and writing matters there.
 */
#include "game/services/analytics/ProjectAnalyticsTracker.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Graphics.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/progress/RaceUnlocker.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/services/analytics/module/AnalyticsModuleTracker.hpp"
#include "game/ui/notifications/NotificationLog.hpp"
#include "game/util/Tools.hpp"
#include "game/util/time/Stamps.hpp"

#include <algorithm>

ASSET(ProjectAnalyticsTracker, AScriptableTracker);

namespace {

// The parameters that the game adds to the events of a launch.
constexpr const char* INSTALL_MODE = "install_mode";
constexpr const char* INSTALLER_NAME = "installer_name";
constexpr const char* LOCALE = "locale";
constexpr const char* SUPPORTS2DARRAYTEXTURES = "supports2DArrayTextures";
constexpr const char* SUPPORTSGPUINSTANCING = "supportsGPUInstancing";
constexpr const char* GRAPHICSDEVICEVERSION = "graphicsDeviceVersion";
constexpr const char* PUSH = "push";
constexpr const char* LAUNCH_COUNT = "launch_count";
constexpr const char* HOUR = "hour";
constexpr const char* TIME_SINCE_LAST = "time_since_last";
constexpr const char* SESSION_DURING_DAY = "session_during_day";
constexpr const char* SESSION_TIME = "session_time";

std::int32_t saved(IntValues value) { return MainBase::UserDataInstance()->getInt(value); }

// The two graphics flags are converted to int, so they are reported as 1 or 0 and not as "True" or
// "False".
EventData firstLaunchData() {
  const engine::ApplicationSettings& program = engine::Application::instance().settings();
  const engine::Graphics::Device graphics = engine::Graphics::device();
  return {
      {INSTALL_MODE, program.installMode},
      {INSTALLER_NAME, program.installerName},
      {LOCALE, MainBase::instance->currentCulture},
      {SUPPORTS2DARRAYTEXTURES, int{graphics.hasTextureArrays}},
      {SUPPORTSGPUINSTANCING, int{graphics.hasInstancing}},
      {GRAPHICSDEVICEVERSION, graphics.version},
  };
}

std::int32_t secondsSince(std::int32_t stamp) { return Stamps::secondsBetween(stamp, Tools::getSecondsSinceEpoch()); }

// An end of 0 means that none has been stored yet. The stored end can lie in the future, for
// example after the clock was set back; the result is then 0 and not negative.
std::int32_t secondsSinceLastSession() {
  const std::int32_t end = saved(IntValues::Time_SessionEnd);
  return end == 0 ? 0 : std::max(secondsSince(end), 0);
}

EventData sessionStartData() {
  // Dividing by this gives whole hours since the start of the calendar, and the remainder by 24 is
  // the hour of the day: 39 hours give 15.
  constexpr std::int64_t ticksPerHour = DateTime::ticksPerDay / 24;
  return {
      {PUSH, engine::nameOf(static_cast<NotificationLog::NotificationType>(Analytics::Instance->NotificationId))},
      {LAUNCH_COUNT, saved(IntValues::LaunchCount)},
      {HOUR, static_cast<std::int32_t>(Tools::getLocalDateTime().ticks / ticksPerHour % 24)},
      {LOCALE, MainBase::instance->currentCulture},
      {TIME_SINCE_LAST, secondsSinceLastSession()},
      {SESSION_DURING_DAY, saved(IntValues::SessionsCurrentDay)},
  };
}

// Does more than collect parameters: it stores the end of the session and starts the next one at
// the same time. With a start of 1000 and a call at 1300 it reports 300 seconds; another call at
// 1310 would report only 10.
EventData closeSavedSession() {
  // Must be read before `Time_SessionStart` is overwritten below, or the duration would be about
  // 0.
  const std::int32_t seconds = secondsInSession();
  UserDataBase& save = *MainBase::UserDataInstance();
  save.setInt(IntValues::Time_SessionEnd, Tools::getSecondsSinceEpoch());
  save.modifyInt(IntValues::Time_TotalInGame, seconds);
  save.setInt(IntValues::Time_SessionStart, Tools::getSecondsSinceEpoch());
  return {{SESSION_TIME, seconds}, {SESSION_DURING_DAY, saved(IntValues::SessionsCurrentDay)}};
}

}  // namespace

// A start of 0 means that no session has been stored, and counting from it would give the time
// since the epoch.
std::int32_t secondsInSession() {
  const std::int32_t start = saved(IntValues::Time_SessionStart);
  if (start != 0) return secondsSince(start);
  Log::WriteError("Time_SessionStart is 0");
  return 0;
}

// Needs the race module, the save data and the `Analytics` instance. Values already in `userData`
// win over the ones added here.
void ProjectUserData::Populate(EventData& userData) const {
  const RaceModule& race = *RaceModule::Instance();
  const PlayerProgress::RaceRecords& records = race.RaceRecordPlayerProgress->value;
  const EventData totals{
      {"total_games_played", records.raceStartCount},
      {"time_spent_in_gameplay", Analytics::TotalOf(RUNTIMESTAT::SecondsRunned)},
      {"total_wallruns", Analytics::TotalOf(RUNTIMESTAT::Wallruns)},
      {"total_falls", Analytics::TotalOf(RUNTIMESTAT::Falls)},
      {"total_ziplines", Analytics::TotalOf(RUNTIMESTAT::Ziplines)},
      {"total_collisions", Analytics::TotalOf(RUNTIMESTAT::Collisions)},
      {"current_level", std::min(race.RacesCount(), RaceUnlocker::UnlockedRaceCount())},
      {"total_giveup", records.giveUpCount},
      {"total_likes_collected", RaceUnlocker::Likes()},
      {"avg_fps", records.averageFramePerSecond},
      {"total_games_started", records.raceStartCount},
      {"total_rounds_played", records.roundStartCount},
      {"median_fps", records.GetMedianFramePerSecondsAfterRounds()},
      {"total_ads_watched", records.adsWatchCount},
      {"avg_likes", records.averageLikesPerRace},
  };
  // `add` fails only if the name exists, so `find` cannot return null in the message.
  for (const auto& [key, value] : totals)
    if (!userData.add(key, value))
      Log::WriteDebug(key + " already added: " + textOf(*userData.find(key)) + ", toAdd: " + textOf(value));
  // An empty text leaves the parameter out instead of sending an empty one.
  if (const std::string& config = Analytics::Instance->ConfigNumberString; !config.empty())
    userData.add("config", config);
}

// `userDataDict` is only tested for null; its content is not read. The result tells that the event
// was passed on, not that it was sent, since `TrackEvent` returns nothing.
bool ProjectAnalyticsTracker::TrackSomeEvent(
    std::string_view eventName, const EventData& eventProperties, const EventData* userDataDict) {
  if (!userDataDict) return false;
  TrackEvent(eventName, eventProperties, m_endPoint);
  return true;
}

// Call it once for each event that is really sent, because for a completed session it closes the
// session in the save data.
void ProjectAnalyticsTracker::PopulateExtraEventData(std::string_view eventName, EventData& eventData) {
  namespace Events = YModules::Analytics::AnalyticsEvents;
  EventData extra;
  if (eventName == Events::LAUNCH_FIRST_TIME) extra = firstLaunchData();
  if (eventName == Events::LAUNCH_SESSION_STARTED) extra = sessionStartData();
  if (eventName == Events::LAUNCH_SESSION_COMPLETED) extra = closeSavedSession();
  // `add` keeps a value that the event already has, so parameters given by the caller take
  // precedence.
  for (const auto& [key, value] : extra) eventData.add(key, value);
}

void ProjectAnalyticsTracker::SwitchBlockEvents() {
  // The message comes before the change, so `isActive` still has its old value here and the text
  // names what is about to happen.
  Log::WriteDebug(interruptionToken.isActive ? "Unblocking events!" : "Blocking events!");
  interruptionToken.isActive = !interruptionToken.isActive;
}

std::string ProjectAnalyticsTracker::SwitchEndPoint() {
  using enum ETrackingEndpoint;
  // Switches between two endpoints and affects only events sent through `TrackSomeEvent`. The name
  // returned is that of the new endpoint.
  m_endPoint = m_endPoint == EVENT_ANALYTICS ? APP_ANALYTICS : EVENT_ANALYTICS;
  return engine::nameOf(m_endPoint);
}
