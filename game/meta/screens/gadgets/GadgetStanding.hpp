#pragma once

#include "game/meta/saves/GadgetPlayerProgression.hpp"
#include "game/meta/tables/GadgetConfigAsset.hpp"
#include "game/meta/tables/GadgetLevelUpCostConfigAsset.hpp"

// Boosts are shown multiplied by these, so that the three kinds can be compared.
namespace DisplayScalar {
constexpr float Run = 2, Climb = 0.5f, Wallrun = 2;
}

// Where the player stands with one gadget. Shards are never spent: each level only claims a share of all there are.
struct GadgetStanding {
  // What it does for one kind of movement, in percent as they are shown.
  struct Boost {
    bool isGiven = false;
    float now = 0;
    float growth = 0;  // with each level
    float before = 0;  // a level lower
  };

  GadgetConfigValue gadget;
  GadgetProgress progress;
  GadgetLevelUpCostConfig toLevel;  // the next step; empty while it is not owned, and at the last level
  std::int32_t startingLevel = 0;
  std::int32_t expLeft = 0;  // shards that no level has claimed

  // By what is saved now. An unknown id is warned of and gives an empty row at level 0.
  static GadgetStanding GetValues(std::string_view gadgetId);

  bool IsOwned() const { return progress.level > 0; }
  bool IsMaxed() const { return progress.level >= GadgetLevelUpCostConfig::MAX_LEVEL; }
  std::int32_t expNext() const { return toLevel.shardsToLevelUp; }
  // As far as the shards go; the gold is not asked.
  bool CanLevelUp() const { return IsOwned() && !IsMaxed() && expLeft >= expNext(); }
  // One that is not owned is shown as it would come.
  std::int32_t ShownLevel() const { return IsOwned() ? progress.level : startingLevel; }

  Boost RunBoost() const { return boost(gadget.run, gadget.runGrowth, DisplayScalar::Run); }
  Boost ClimbBoost() const { return boost(gadget.climb, gadget.climbGrowth, DisplayScalar::Climb); }
  Boost WallRunBoost() const { return boost(gadget.wallrun, gadget.wallrunGrowth, DisplayScalar::Wallrun); }

private:
  Boost boost(float base, float growth, float scalar) const;
};
