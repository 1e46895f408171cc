#pragma once

#include <bitset>
#include <cstdint>

// Which of the loads of the menu have finished; forgotten once all have.
class LoadMainMenuSkip {
public:
  enum class LoadState : std::uint8_t { character, camera, main, COUNT };

  static inline bool startFromLevel = false;
  static inline std::bitset<static_cast<std::size_t>(LoadState::COUNT)> loads;

  // Ignored during a run.
  static void FinishedState(LoadState state);
};
