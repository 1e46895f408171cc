#pragma once

#include "game/meta/saves/GadgetPlayerProgression.hpp"
#include "game/meta/tables/GadgetConfigAsset.hpp"
#include "game/meta/tables/GadgetLevelUpCostConfigAsset.hpp"

// The screens multiply boosts by these factors, so that the three kinds can be compared.
namespace DisplayScalar {
constexpr float Run = 2, Climb = 0.5f, Wallrun = 2;
}

// The player's progress with one gadget. Shards are never spent: those that the present level did not need count
// towards the next one.
struct GadgetStanding {
  // The gadget's boost for one kind of movement, in percent as the screens show it.
  struct Boost {
    bool isGiven = false;
    float now = 0;
    float growth = 0;  // added with each level
    float before = 0;  // one level lower
  };

  GadgetConfigValue gadget;
  GadgetProgress progress;
  GadgetLevelUpCostConfig toLevel;  // the cost of the next level; empty if the gadget is not owned or at the last level
  std::int32_t startingLevel = 0;
  std::int32_t expLeft = 0;  // shards that count towards the next level

  // Reads what is saved. For an unknown id it logs a warning, and returns an empty gadget at level 0.
  static GadgetStanding GetValues(std::string_view gadgetId);

  bool IsOwned() const { return progress.level > 0; }
  bool IsMaxed() const { return progress.level >= GadgetLevelUpCostConfig::MAX_LEVEL; }
  std::int32_t expNext() const { return toLevel.shardsToLevelUp; }
  // True if the shards suffice; the gold is not checked.
  bool CanLevelUp() const { return IsOwned() && !IsMaxed() && expLeft >= expNext(); }
  // A gadget that is not owned is shown at its starting level.
  std::int32_t ShownLevel() const { return IsOwned() ? progress.level : startingLevel; }

  Boost RunBoost() const { return boost(gadget.run, gadget.runGrowth, DisplayScalar::Run); }
  Boost ClimbBoost() const { return boost(gadget.climb, gadget.climbGrowth, DisplayScalar::Climb); }
  Boost WallRunBoost() const { return boost(gadget.wallrun, gadget.wallrunGrowth, DisplayScalar::Wallrun); }

private:
  Boost boost(float base, float growth, float scalar) const;
};
