#pragma once

#include "game/services/analytics/module/AScriptableTracker.hpp"
#include "game/util/time/DateTime.hpp"

#include <cstdint>
#include <limits>
#include <string>

namespace YModules::Analytics {

namespace AnalyticsEvents {
inline constexpr std::string_view LAUNCH_FIRST_TIME = "LAUNCH_FIRST_TIME";
inline constexpr std::string_view LAUNCH_SESSION_STARTED = "LAUNCH_SESSION_STARTED";
inline constexpr std::string_view LAUNCH_SESSION_COMPLETED = "LAUNCH_SESSION_COMPLETED";
inline constexpr std::string_view INSTALL_PARAMETERS_RECEIVED = "INSTALL_PARAMETERS_RECEIVED";
}  // namespace AnalyticsEvents

// This tracker adds values with these keys to the user data of every event. `AnalyticsModule::GetUserData` reads them.
namespace UserData_AnalyticsModule {
inline constexpr const char* APP_NAME = "app";
inline constexpr const char* DEVICE_ID = "uuid";
inline constexpr const char* IDFA_GAID = "idfa_gaid";
inline constexpr const char* COHORT_DAY = "cohort_day";
inline constexpr const char* COHORT_DAY_NUMBER = "cohort_day_number";
inline constexpr const char* COHORT_YEAR_NUMBER = "cohort_year_number";
inline constexpr const char* COHORT_WEEKDAY = "cohort_weekday";
inline constexpr const char* COHORT_WEEK_NUMBER = "cohort_week_number";
inline constexpr const char* START_VERSION = "start_version";
inline constexpr const char* DEVICE_TYPE = "device_type";
inline constexpr const char* APP_VERSION = "app_version";
inline constexpr const char* SESSION_COUNT = "session";
inline constexpr const char* DAYS_AFTER_INSTALL = "days_after_install";
inline constexpr const char* ACTIVE_DAYS_AFTER_INSTALL = "active_days_after_install";
inline constexpr const char* TIME_SPENT_IN_GAME = "time_spent_in_game";
inline constexpr const char* INSTALL_PARAMETERS_UPDATED = "install_parameters_updated";
inline constexpr const char* ANALYTICS_MODULE_VERSION = "analytics_module_version";
}  // namespace UserData_AnalyticsModule

// Data about the installation and its sessions. Days are UTC days. A stored time is a count of ticks, with bit 62 set
// to mark it as UTC.
struct AnalyticsUserData : AUserData {
  std::string appName, deviceId, deviceType, idfa_gaid;
  // These describe the first start.
  std::int64_t cohortDateTime = 0;
  std::string cohortDay;
  std::int32_t cohortDayNumber = 0, cohortYearNumber = 0, cohortWeekday = 0, cohortWeekNumber = 0;
  std::string startVersion;

  std::string appVersion;
  std::int32_t sessionCount = 0, sessionDuringDayCount = 0;
  std::int32_t daysAfterInstall = 0;
  std::int32_t activeDaysAfterInstall = 0;  // days with a session, without the first day
  std::int32_t timeSpentInGame = 0;         // seconds of scaled time
  std::string installParamChanged;          // the day when the install parameters came
  bool isNewUser = false;
  std::int64_t lastSessionDateTime = 0;  // when the last session started
  std::int64_t pauseSessionDateTime = 0;
  bool hasOpenSession = false;
  std::int64_t lastSeen = 0;  // the time of the last event
  bool hasPausedTime = false;

  // clang-format off
  FIELDS_AFTER(AUserData, appName, deviceId, deviceType, idfa_gaid, cohortDateTime, cohortDay, cohortDayNumber,
      cohortYearNumber, cohortWeekday, cohortWeekNumber, startVersion, appVersion, sessionCount, sessionDuringDayCount,
      daysAfterInstall, activeDaysAfterInstall, timeSpentInGame, installParamChanged, isNewUser, lastSessionDateTime,
      pauseSessionDateTime, hasOpenSession, lastSeen, hasPausedTime)
  // clang-format on

  void InitializeUserData() override;
  bool IsValid() const override;
  void Populate(EventData& userData) const override;
  std::string_view title() const override { return "Analytics Module User Data"; }
};

// Counts sessions, days and time in the game, and sends the events of a launch. Every started session also gets a
// completed event; if the program was killed, the next start sends it.
class AnalyticsModuleTracker : public TrackerWithUserData<AnalyticsUserData> {
public:
  bool hasOpenSession() { return userData().hasOpenSession; }
  std::int32_t daysAfterInstall() { return userData().daysAfterInstall; }
  void SetIDFA_GAID(std::string_view id) { userData().idfa_gaid = id; }

  void StartSession();
  void PauseSession();
  // If the pause was longer than `maxSessionPauseTime` seconds, ends the session at the time when the pause began, and
  // starts a new one.
  void ResumeSession(float maxSessionPauseTime);
  void HandleQuit();
  void EndSession(DateTime time);
  void UpdateTimeSpentInGame(float deltaTime);
  void OnInstallParametersReceived();

  std::int32_t executionOrder() const override { return std::numeric_limits<std::int32_t>::min(); }
  std::string_view playerPrefsKey() const override { return "AnalyticsModule_User_Data"; }
  void OnBeforeTrackEvent(std::string_view eventName) override;

private:
  void EndPreviousSessionIfAppropriate(bool bypassPauseThreshold, float maxSessionPauseTime = 0);
  DateTime lastPauseTime();

  std::int32_t m_timeSpentInGameOnSessionStart = 0;
  double m_internalTimeSpentInGame = 0;  // seconds in this session
};

}  // namespace YModules::Analytics
