#pragma once

#include "game/services/analytics/module/AScriptableTracker.hpp"

// The player's totals. They are read from the game for every event, so the record itself holds nothing.
struct ProjectUserData : YModules::Analytics::AUserData {
  FIELDS_AFTER(AUserData)

  void Populate(EventData& userData) const override;
};

// The door through which the game's events enter the analytics module. It also adds to those of launch and session.
class ProjectAnalyticsTracker : public YModules::Analytics::TrackerWithUserData<ProjectUserData> {
public:
  // False without `userDataDict`, which is not passed on: the user's properties come from the trackers' records.
  bool TrackSomeEvent(std::string_view eventName, const EventData& eventProperties, const EventData* userDataDict);

  // For developers: whether a pause is ignored, and to which of the two analytics services the events go.
  void SwitchBlockEvents();
  std::string SwitchEndPoint();

  void PopulateExtraEventData(std::string_view eventName, EventData& eventData) override;
  std::string_view playerPrefsKey() const override { return "MyGame_User_Data"; }

private:
  ETrackingEndpoint m_endPoint = ETrackingEndpoint::EVENT_ANALYTICS;
};

// In the save data; 0, and an error, when its start is not known.
std::int32_t secondsInSession();
