#pragma once

#include <string_view>

class EventData;

// What is told of a race that is over or given up.
struct GameRaceCompletedEvent {
  static constexpr std::string_view name = "GAME_RACE_COMPLETED";

  static GameRaceCompletedEvent Create() { return {}; }
  // Sixteen parameters for each round and five totals, as the race module has them at this moment. One is read by its
  // name: `dict().find("round1_position")`.
  EventData dict() const;
};
