/*
 * Builds the parameters of the event from the current state of the `RaceModule`: first those of
 * each round, then the totals of the race. The module must exist, since its instance is used
 * without a check.
 */
#include "game/services/analytics/GameRaceCompletedEvent.hpp"

#include "game/meta/progress/RaceModule.hpp"
#include "game/services/analytics/EventData.hpp"

namespace {

// Each name is appended to "round1", "round2" or "round3". The service expects exactly this spelling, also where the
// underscore is missing.
EventData parametersOfRound(const RaceModule& race, std::int32_t round) {
  // `round` counts from 0, and `at` throws if the module has no record for it.
  const GameRaceRecord& record = race.gameRaceRecords.at(static_cast<std::size_t>(round));
  return {
      {"_position", record.position},
      {"_adswatched", record.adswatched},
      {"_run_duration", record.run_duration},
      {"_avgfps", record.avgfps},
      {"_likes", record.likes},
      {"_end_reason", record.end_reason.empty() ? EventValue() : EventValue(record.end_reason)},
      {"_falls", record.falls},
      {"_helicopterperc_time", record.helicopterperc_time},
      {"boost_times_used", record.boost_times_used},
      {"energy_refills", record.energy_refills},
      {"energy_times_empty", record.energy_times_empty},
      {"_attempts", race.GetRoundAttempts(round)},
      {"_jumps", record.jumps},
      {"_wallruns", record.wallruns},
      {"_trambolines", record.trambolines},
      {"_loadingtime", record.loadingtime},
  };
}

}  // namespace

EventData GameRaceCompletedEvent::dict() const {
  const RaceModule& race = *RaceModule::Instance();
  EventData data;
  // Rounds count from 0 in the module but from 1 in the names: round 0 with "_position" gives
  // "round1_position", and with "boost_times_used" it gives "round1boost_times_used".
  for (std::int32_t round = 0; round < RaceModule::RoundCount; ++round)
    for (const auto& [key, value] : parametersOfRound(race, round))
      data.set("round" + std::to_string(round + 1) + key, value);
  data.setAll({
      {"total_game_duration", race.TotalDuration()},
      {"total_likes", race.likesCurrent},
      {"total_adswatched", race.TotalAdsWatch()},
      {"map_id", race.RaceIndex() + 1},
      {"total_race_attempts", race.RaceAttempts()},
  });
  return data;
}
