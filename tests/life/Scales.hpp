#pragma once

#include "engine/content/Asset.hpp"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// The memory of one sitting, weighed again and again at the same place in the game. What is loaded once stays, so the
// stretches in which the player has seen something new do not count: in all others it must not grow.
class Scales {
public:
  // Both counts are those so far. It tells the figures.
  std::string weigh(std::size_t thingsSeen, int rounds);
  // It has weighed enough rounds to judge.
  bool hasEnough() const { return growth.rounds >= 3; }
  // Tells the figures, or throws Mishap.
  std::string expectFlat() const;

private:
  struct Weight {
    std::int64_t kilobytes = 0, components = 0, rounds = 0;
    std::string text() const;
  };

  // All of them, or the weight would go up and down with what the last tracks have needed.
  std::vector<engine::Asset<engine::AssetObject>> heldAssets;
  std::optional<Weight> last;
  std::size_t lastSeen = 0;
  Weight growth;
};
