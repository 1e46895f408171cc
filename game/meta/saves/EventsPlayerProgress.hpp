#pragma once

#include "game/meta/saves/JsonSaveObject.hpp"
#include "game/util/time/DateTime.hpp"

#include <vector>

namespace PlayerProgress {

// How far the player is in one event.
struct EventRaceProgress {
  std::string eventID;
  std::int32_t raceID = 0;  // the index of its next race
  std::string startedTimeStamp;
  FIELDS(eventID, raceID, startedTimeStamp)

  void SetEventID(std::string_view id) { eventID = id; }
  void SetRaceID(std::int32_t next) { raceID = next; }
  void SetStartedTimeStamp(std::string stamp) { startedTimeStamp = std::move(stamp); }

  bool IsStarted() const { return !startedTimeStamp.empty(); }
  // The zero date when there is no stamp to be read.
  DateTime StartedTime() const { return DateTime::parse(startedTimeStamp).value_or(DateTime{}); }
  // It was started before today.
  bool IsNextDay() const;
};

// Stamps are UTC; one that cannot be read counts as now.
struct EventPlayerValues {
  std::string fullTicketsTimeStamp;  // when all tickets are back
  std::string firstDailyDateStamp;   // from when the daily events take turns
  std::vector<EventRaceProgress> races;
  FIELDS(fullTicketsTimeStamp, firstDailyDateStamp, races)

  void Reset() { *this = {}; }
  void SetFullTicketsTimeStamp(std::string stamp) { fullTicketsTimeStamp = std::move(stamp); }
  void SetFirstDailyDateStamp(std::string stamp) { firstDailyDateStamp = std::move(stamp); }
  DateTime FullTicketsDateTime() const;
  double MinutesToFull() const;
  std::int32_t DaysSinceFirstDaily() const;
  // An empty one for an event that was never started.
  EventRaceProgress GetEventRaceProgress(std::string_view eventID) const;
  void StartEventRaceProgress(std::string_view eventID);
};

// It lasts for one launch only: its module neither loads nor saves it.
class EventsPlayerProgress : public JsonSaveObject<EventPlayerValues> {
public:
  std::string_view KEY() const override { return "PlayerProgress_Events"; }
  FIELDS(value)
};

}  // namespace PlayerProgress
