#pragma once

#include <bitset>
#include <cstdint>

// Remembers which loads of the menu have finished. When all have finished, it starts again with none.
class LoadMainMenuSkip {
public:
  enum class LoadState : std::uint8_t { character, camera, main, COUNT };

  static inline bool startFromLevel = false;
  static inline std::bitset<static_cast<std::size_t>(LoadState::COUNT)> loads;

  // Ignored during a race.
  static void FinishedState(LoadState state);
};
