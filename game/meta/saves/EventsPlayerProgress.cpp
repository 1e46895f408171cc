/*
 * Works out waiting times and days from time stamps that are stored as text and parsed at each
 * use, and keeps one record for each started event. A stamp that cannot be parsed leads to a
 * neutral result instead of an error.
 */
#include "game/meta/saves/EventsPlayerProgress.hpp"

#include "game/meta/tables/TableRows.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>

namespace PlayerProgress {

bool EventRaceProgress::IsNextDay() const {
  const std::optional<DateTime> started = DateTime::parse(startedTimeStamp);
  // Compares calendar dates, not 24 hours: an event started at 23:50 is from an earlier day at
  // 00:10.
  return started && Tools::getDateTime().date() > started->date();
}

DateTime EventPlayerValues::FullTicketsDateTime() const {
  return DateTime::parse(fullTicketsTimeStamp).value_or(Tools::getDateTime());
}

double EventPlayerValues::MinutesToFull() const {
  const std::optional<DateTime> full = DateTime::parse(fullTicketsTimeStamp);
  // Keeps fractions, so 90 seconds give 1.5, and turns negative once the time has passed.
  return full ? static_cast<double>(full->ticks - Tools::getTicks()) / (60 * DateTime::ticksPerSecond) : 0;
}

std::int32_t EventPlayerValues::DaysSinceFirstDaily() const {
  const std::optional<DateTime> first = DateTime::parse(firstDailyDateStamp);
  return first ? static_cast<std::int32_t>((Tools::getDateTime().date().ticks - first->ticks) / DateTime::ticksPerDay)
               : 0;
}

EventRaceProgress EventPlayerValues::GetEventRaceProgress(std::string_view eventID) const {
  return TableRows::first(races, TableRows::where(&EventRaceProgress::eventID, eventID));
}

void EventPlayerValues::StartEventRaceProgress(std::string_view eventID) {
  auto found = std::ranges::find(races, eventID, &EventRaceProgress::eventID);
  // A new record begins with race 0. An existing one keeps its race and only gets a new start
  // time.
  if (found == races.end()) found = races.insert(found, {std::string(eventID)});
  found->SetStartedTimeStamp(Tools::getDateTime().text());
}

}  // namespace PlayerProgress
