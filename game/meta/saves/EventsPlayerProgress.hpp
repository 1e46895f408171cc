#pragma once

#include "game/meta/saves/JsonSaveObject.hpp"
#include "game/util/time/DateTime.hpp"

#include <vector>

namespace PlayerProgress {

// The player's progress in one event.
struct EventRaceProgress {
  std::string eventID;
  std::int32_t raceID = 0;  // the index of its next race
  std::string startedTimeStamp;
  FIELDS(eventID, raceID, startedTimeStamp)

  void SetEventID(std::string_view id) { eventID = id; }
  void SetRaceID(std::int32_t next) { raceID = next; }
  void SetStartedTimeStamp(std::string stamp) { startedTimeStamp = std::move(stamp); }

  bool IsStarted() const { return !startedTimeStamp.empty(); }
  // The zero date if the stamp is empty or unreadable.
  DateTime StartedTime() const { return DateTime::parse(startedTimeStamp).value_or(DateTime{}); }
  // True if the event was started before today.
  bool IsNextDay() const;
};

// Time stamps are UTC. An unreadable stamp counts as the present time.
struct EventPlayerValues {
  std::string fullTicketsTimeStamp;  // when the player has all tickets again
  std::string firstDailyDateStamp;   // when the rotation of the daily events began
  std::vector<EventRaceProgress> races;
  FIELDS(fullTicketsTimeStamp, firstDailyDateStamp, races)

  void Reset() { *this = {}; }
  void SetFullTicketsTimeStamp(std::string stamp) { fullTicketsTimeStamp = std::move(stamp); }
  void SetFirstDailyDateStamp(std::string stamp) { firstDailyDateStamp = std::move(stamp); }
  DateTime FullTicketsDateTime() const;
  double MinutesToFull() const;
  std::int32_t DaysSinceFirstDaily() const;
  // Returns an empty record if the event was never started.
  EventRaceProgress GetEventRaceProgress(std::string_view eventID) const;
  void StartEventRaceProgress(std::string_view eventID);
};

// Lasts only until the program ends: its module neither loads nor saves it.
class EventsPlayerProgress : public JsonSaveObject<EventPlayerValues> {
public:
  std::string_view KEY() const override { return "PlayerProgress_Events"; }
  FIELDS(value)
};

}  // namespace PlayerProgress
