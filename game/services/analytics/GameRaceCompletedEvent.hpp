#pragma once

#include <string_view>

class EventData;

// The event for a race that is finished or was given up.
struct GameRaceCompletedEvent {
  static constexpr std::string_view name = "GAME_RACE_COMPLETED";

  static GameRaceCompletedEvent Create() { return {}; }
  // Returns sixteen parameters for each round and five totals, as the RaceModule has them at this moment. Read one of
  // them by its name: `dict().find("round1_position")`.
  EventData dict() const;
};
