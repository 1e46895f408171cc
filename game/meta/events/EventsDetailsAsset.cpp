/*
 * Reads timed events from spreadsheet rows and sorts them into daily and special ones by the start
 * of their ids. `GetEvents` does the filtering, and the two getters keep its result.
 */
#include "game/meta/events/EventsDetailsAsset.hpp"

#include "engine/base/Registration.hpp"
#include "game/meta/tables/TableRows.hpp"

ASSET(EventsDetailsAsset, engine::ConfigAsset);
ASSET(EventsDailyRotateScheduleAsset, engine::ConfigAsset);

EventDetails EventDetails::Create(const std::vector<std::string>& row) {
  const TableRows::Cells cells(row);
  return {.eventID = cells.text(0),
      .name = cells.text(1),
      .eventType = cells.text(2),
      .scheduleType = cells.text(3),
      .trophyToUnlock = cells.integer(4),
      .isRepeatable = cells.boolean(5),
      .isCanCooldown = cells.boolean(6),
      .retryCostInGems = cells.integer(7),
      .isUnlockable = cells.boolean(8),
      .unlockCostInGems = cells.integer(9),
      .description = cells.text(10),
      .durationInDays = cells.integerOrZero(11)};
}

EventsDailyRotateSchedule EventsDailyRotateSchedule::Create(const std::vector<std::string>& row) {
  const TableRows::Cells cells(row);
  // Filled by position, so the cells must follow the order in which the fields are declared.
  return {cells.text(0), cells.text(1), cells.integer(2)};
}

std::vector<EventDetails> EventsDetailsAsset::GetEvents(std::string_view prefix) const {
  return TableRows::all(values, [prefix](const EventDetails& event) { return event.eventID.starts_with(prefix); });
}

// The list holds copies from the first call; later changes to `values` do not reach it. The
// reference points into this asset.
const std::vector<EventDetails>& EventsDetailsAsset::GetDailyEvents() {
  if (!dailyEvents) dailyEvents = GetEvents("DAILY_EVENT_");
  return *dailyEvents;
}

const std::vector<EventDetails>& EventsDetailsAsset::GetSpecialEvents() {
  // Daily events are not included, since their ids begin with "DAILY_" and only the start is
  // compared.
  if (!specialEvents) specialEvents = GetEvents("EVENT_");
  return *specialEvents;
}
