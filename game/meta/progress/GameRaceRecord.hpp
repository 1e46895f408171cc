#pragma once

#include <cstdint>
#include <string>

// What happened in one round of a race.
struct GameRaceRecord {
  std::int32_t position = 0;  // place at the finish, from 1 on
  bool adswatched = false;
  std::int32_t run_duration = 0;  // seconds
  std::int32_t avgfps = 0;
  std::int32_t likes = 0;
  std::string end_reason;  // "win", "lose" or "give up"
  std::int32_t falls = 0;
  float helicopterperc_time = 0;  // part of the time spent under the rescue drone
  std::int32_t boost_times_used = 0;
  std::int32_t energy_refills = 0;
  std::int32_t energy_times_empty = 0;
  std::int32_t jumps = 0;
  std::int32_t wallruns = 0;
  std::int32_t trambolines = 0;
  std::int32_t loadingtime = 0;  // seconds
};
