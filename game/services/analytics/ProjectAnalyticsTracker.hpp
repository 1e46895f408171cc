#pragma once

#include "game/services/analytics/module/AScriptableTracker.hpp"

// The player's totals. `Populate` reads them from the game for every event, so the record stores nothing.
struct ProjectUserData : YModules::Analytics::AUserData {
  FIELDS_AFTER(AUserData)

  void Populate(EventData& userData) const override;
};

// Passes the game's events to the analytics module, and adds parameters to the events of a launch and a session.
class ProjectAnalyticsTracker : public YModules::Analytics::TrackerWithUserData<ProjectUserData> {
public:
  // Returns false and sends nothing if `userDataDict` is null. Its values are not sent: the user's properties come from
  // the trackers' records.
  bool TrackSomeEvent(std::string_view eventName, const EventData& eventProperties, const EventData* userDataDict);

  // For developers. The first switches whether a pause is ignored, the second which analytics service gets the events.
  void SwitchBlockEvents();
  std::string SwitchEndPoint();

  void PopulateExtraEventData(std::string_view eventName, EventData& eventData) override;
  std::string_view playerPrefsKey() const override { return "MyGame_User_Data"; }

private:
  ETrackingEndpoint m_endPoint = ETrackingEndpoint::EVENT_ANALYTICS;
};

// Seconds since the start of the session in the save data. Returns 0 and logs an error if the start is unknown.
std::int32_t secondsInSession();
