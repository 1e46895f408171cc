#pragma once

#include "engine/content/Asset.hpp"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct EventDetails {
  std::string eventID;
  std::string name;
  std::string eventType;
  std::string scheduleType;
  std::int32_t trophyToUnlock = 0;
  bool isRepeatable = false;
  bool isCanCooldown = false;
  std::int32_t retryCostInGems = 0;
  bool isUnlockable = false;
  std::int32_t unlockCostInGems = 0;
  std::string description;
  std::int32_t durationInDays = 0;
  FIELDS(eventID,
      name,
      eventType,
      scheduleType,
      trophyToUnlock,
      isRepeatable,
      isCanCooldown,
      retryCostInGems,
      isUnlockable,
      unlockCostInGems,
      description,
      durationInDays)

  // Reads a row of a spreadsheet; throws for a malformed cell.
  static EventDetails Create(const std::vector<std::string>& row);
};

// The timed events.
class EventsDetailsAsset : public engine::ConfigAsset {
public:
  std::vector<EventDetails> values;
  FIELDS(values)

  // Returns the events whose ids begin with `prefix`.
  std::vector<EventDetails> GetEvents(std::string_view prefix) const;
  // The events "DAILY_EVENT_…" and "EVENT_…". The lists are made on the first call and then kept.
  const std::vector<EventDetails>& GetDailyEvents();
  const std::vector<EventDetails>& GetSpecialEvents();

private:
  std::optional<std::vector<EventDetails>> dailyEvents, specialEvents;
};

struct EventsDailyRotateSchedule {
  std::string eventID;
  std::string name;
  std::int32_t sequence = 0;
  FIELDS(eventID, name, sequence)

  static EventsDailyRotateSchedule Create(const std::vector<std::string>& row);
};

// An order for the daily events. The game does not use it: it follows the order in `EventsDetailsAsset`.
class EventsDailyRotateScheduleAsset : public engine::ConfigAsset {
public:
  std::vector<EventsDailyRotateSchedule> values;
  FIELDS(values)
};
