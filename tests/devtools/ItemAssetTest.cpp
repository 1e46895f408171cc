/*
 * Checks how a levelled number grows by percentage, flat amount or power, and that levels beyond
 * the last add nothing.
 */
#include "game/devtools/skills/ItemAsset.hpp"

#include <gtest/gtest.h>

TEST(LevelableFloat, GrowsByItsKindUpToTheLastLevel) {
  using Quennet::Skills::LEVELINGTYPE;
  const struct {
    LEVELINGTYPE type;
    int level;
    float result;
  } cases[] = {{LEVELINGTYPE::Percentage, 0, 10},
      {LEVELINGTYPE::Percentage, 2, 20},
      {LEVELINGTYPE::Flat, 2, 110},
      {LEVELINGTYPE::Flat, 9, 160},
      {LEVELINGTYPE::Exponential, 0, 20},
      {LEVELINGTYPE::Exponential, 2, 32.5f}};
  for (const auto& c : cases) {
    LevelableFloat value;
    value.value = 10;
    value.levelingValue = 50;
    value.levelingType = c.type;
    value.maxLevel = 3;
    // Flat at level 9 stops at 3: 10 + 3 * 50 = 160. Exponential at level 2 gives 10 + 10 * 1.5 *
    // 1.5 = 32.5.
    EXPECT_FLOAT_EQ(value.GetValueAtLevel(c.level), c.result) << engine::nameOf(c.type) << " " << c.level;
  }
}
