#include "game/services/analytics/module/AnalyticsModuleTracker.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Registration.hpp"
#include "game/services/Platform.hpp"
#include "game/services/analytics/Cohort.hpp"
#include "game/util/Tools.hpp"

namespace YModules::Analytics {

ASSET(AnalyticsModuleTracker, AScriptableTracker);

namespace {

constexpr std::int64_t utcBit = std::int64_t{1} << 62;

std::int64_t stampOf(DateTime time) { return time.ticks | utcBit; }
DateTime timeOf(std::int64_t stamp) { return {stamp & (utcBit - 1)}; }
double secondsBetween(DateTime from, DateTime to) {
  return static_cast<double>(to.ticks - from.ticks) / DateTime::ticksPerSecond;
}
const engine::ApplicationSettings& program() { return engine::Application::instance().settings(); }

}  // namespace

// --- the record

void AnalyticsUserData::InitializeUserData() {
  const DateTime now = Tools::getDateTime();
  appName = program().productName;
  deviceId = engine::System::deviceId();
  deviceType = Cohort::screenInches() > 7 ? "tab" : "phone";
  cohortDateTime = lastSessionDateTime = stampOf(now);
  cohortDay = now.dayText();
  cohortDayNumber = now.dayOfYear();
  cohortYearNumber = now.year();
  cohortWeekday = now.weekday();
  cohortWeekNumber = Cohort::weekOfYear(now);
  startVersion = appVersion = program().version;
  isNewUser = true;
}

bool AnalyticsUserData::IsValid() const {
  const std::pair<bool, std::string> faults[] = {
      {isBlank(appName), "appName is invalid"},
      {isBlank(deviceId), "deviceId is invalid"},
      {isBlank(cohortDay), "cohortDay is invalid"},
      {isBlank(startVersion), "startVersion is invalid"},
      {cohortDayNumber <= 0, "cohortDayNumber is invalid"},
      {cohortYearNumber <= 0, "cohortYearNumber is invalid"},
      {isBlank(appVersion), "appVersion is invalid"},
      {isBlank(deviceType), "deviceType is invalid"},
      {sessionCount < 0, "session is invalid :: " + std::to_string(sessionCount)},
      {timeSpentInGame < 0, "timeSpentInGame is invalid :: " + std::to_string(timeSpentInGame)},
  };
  for (const auto& [found, text] : faults) {
    if (!found) continue;
    AnalyticsDebug.LogError(text);
    return false;
  }
  return true;
}

void AnalyticsUserData::Populate(EventData& userData) const {
  using namespace UserData_AnalyticsModule;
  userData.setAll({
      {APP_NAME, appName},
      {DEVICE_ID, deviceId},
      {IDFA_GAID, idfa_gaid},
      {COHORT_DAY, cohortDay},
      {COHORT_DAY_NUMBER, cohortDayNumber},
      {COHORT_YEAR_NUMBER, cohortYearNumber},
      {COHORT_WEEKDAY, cohortWeekday},
      {COHORT_WEEK_NUMBER, cohortWeekNumber},
      {START_VERSION, startVersion},
      {DEVICE_TYPE, deviceType},
      {APP_VERSION, appVersion},
      {SESSION_COUNT, sessionCount},
      {DAYS_AFTER_INSTALL, daysAfterInstall},
      {ACTIVE_DAYS_AFTER_INSTALL, activeDaysAfterInstall},
      {TIME_SPENT_IN_GAME, timeSpentInGame},
      {INSTALL_PARAMETERS_UPDATED, installParamChanged},
      {ANALYTICS_MODULE_VERSION, "2.7.7"},
  });
}

// --- sessions

void AnalyticsModuleTracker::StartSession() {
  EndPreviousSessionIfAppropriate(true);

  AnalyticsUserData& user = userData();
  const DateTime now = Tools::getDateTime();
  m_timeSpentInGameOnSessionStart = user.timeSpentInGame;
  m_internalTimeSpentInGame = 0;
  user.hasOpenSession = true;
  ++user.sessionCount;
  if (now.date() != timeOf(user.lastSessionDateTime).date()) {
    user.sessionDuringDayCount = 0;
    ++user.activeDaysAfterInstall;
  }
  ++user.sessionDuringDayCount;
  const std::int64_t installed = user.cohortDateTime > 0 ? timeOf(user.cohortDateTime).ticks : now.ticks;
  user.daysAfterInstall = static_cast<std::int32_t>((now.ticks - installed) / DateTime::ticksPerDay);
  user.lastSessionDateTime = stampOf(now);
  user.appVersion = program().version;

  if (std::exchange(user.isNewUser, false)) TrackEvent(AnalyticsEvents::LAUNCH_FIRST_TIME);
  TrackEvent(AnalyticsEvents::LAUNCH_SESSION_STARTED, {{"session_during_day", user.sessionDuringDayCount}});
  SaveUserData();
}

void AnalyticsModuleTracker::EndSession(DateTime time) {
  AnalyticsUserData& user = userData();
  TrackEvent(AnalyticsEvents::LAUNCH_SESSION_COMPLETED,
      {{"session_time", secondsBetween(timeOf(user.lastSessionDateTime), time)},
          {"session_during_day", user.sessionDuringDayCount}});
  user.hasOpenSession = false;
  SaveUserData();
}

// The time of a pause is never cleared, so it may belong to an earlier session.
DateTime AnalyticsModuleTracker::lastPauseTime() {
  const AnalyticsUserData& user = userData();
  const DateTime pause = timeOf(user.pauseSessionDateTime);
  return user.hasPausedTime && pause >= timeOf(user.lastSessionDateTime) ? pause : timeOf(user.lastSeen);
}

void AnalyticsModuleTracker::PauseSession() {
  userData().pauseSessionDateTime = stampOf(Tools::getDateTime());
  userData().hasPausedTime = true;
  SaveUserData();
}

void AnalyticsModuleTracker::ResumeSession(float maxSessionPauseTime) {
  EndPreviousSessionIfAppropriate(false, maxSessionPauseTime);
  if (!hasOpenSession()) StartSession();
}

void AnalyticsModuleTracker::EndPreviousSessionIfAppropriate(bool bypassPauseThreshold, float maxSessionPauseTime) {
  if (!hasOpenSession()) return;
  const DateTime pause = lastPauseTime();
  if (bypassPauseThreshold || secondsBetween(pause, Tools::getDateTime()) > maxSessionPauseTime) EndSession(pause);
}

void AnalyticsModuleTracker::HandleQuit() {
  AnalyticsDebug.Log("Quit. Has an open session? {0}", {textOf(hasOpenSession())});
  EndSession(Tools::getDateTime());
}

void AnalyticsModuleTracker::UpdateTimeSpentInGame(float deltaTime) {
  m_internalTimeSpentInGame += deltaTime;
  userData().timeSpentInGame = m_timeSpentInGameOnSessionStart + static_cast<std::int32_t>(m_internalTimeSpentInGame);
}

void AnalyticsModuleTracker::OnBeforeTrackEvent(std::string_view eventName) {
  if (!hasOpenSession())
    AnalyticsDebug.LogError(
        "The event '{0}' happened BEFORE Session Start! Please report this to the Core Team and try to find "
        "reproduction steps.",
        {eventName});
  userData().lastSeen = stampOf(Tools::getDateTime());
  SaveUserData();
}

void AnalyticsModuleTracker::OnInstallParametersReceived() {
  userData().installParamChanged = Tools::getDateTime().dayText();
  SaveUserData();
  TrackEvent(AnalyticsEvents::INSTALL_PARAMETERS_RECEIVED);
  TrackEvent(AnalyticsEvents::INSTALL_PARAMETERS_RECEIVED, {}, ETrackingEndpoint::ATTRIBUTION);
}

}  // namespace YModules::Analytics
