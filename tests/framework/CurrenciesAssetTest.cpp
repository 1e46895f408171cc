/*
 * Checks how chests turn into rewards and how a country finds its revenue entry, on assets filled
 * in by the test. Every draw has just one possible outcome, so the random parts need no seed.
 */
#include "game/framework/config/CurrenciesAsset.hpp"

#include "tests/support/TestMain.hpp"
#include "tests/support/TestWorld.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;
using testing::IsEmpty;
using Tier = CurrenciesAsset::Tier;

TEST(CurrenciesAsset, DrawsRewardsAndJoinsThoseOfOneType) {
  TestWorld world;
  const auto main = TestMain::create();
  CurrenciesAsset asset;
  asset.CurrencyTiers = {
      {.Tier = Tier::Tier_1, .Currencies = {{GLOBALTYPE::Currency_Likes, {{.Propability = 1, .Amount = 50}}}}},
      {.Tier = Tier::Tier_2, .Currencies = {{GLOBALTYPE::Currency_Energy, {}}}},
  };
  asset.Chests = {
      {.ChestType = GLOBALTYPE::Chest_Good,
          .ChestPredefinedRewards = {{GLOBALTYPE::Currency_Likes, 100}},
          .ChestGuaranteedRewards = {{Tier::Tier_1, 1}}},
      {.ChestType = GLOBALTYPE::Chest_Best, .ChestRandomRewards = {4, 4, {{Tier::Tier_1, 0}, {Tier::Tier_2, 1}}}},
      {.ChestType = GLOBALTYPE::Chest_Mystery, .ChestGuaranteedRewards = {{Tier::Tier_3, 1}}},
  };
  // The predefined 100 and the one draw from Tier_1, 50, are of one type and become a single
  // reward of 150.
  EXPECT_THAT(asset.CreateChestRewards(GLOBALTYPE::Chest_Good), ElementsAre(Value(GLOBALTYPE::Currency_Likes, 150)));
  // Four draws, all from Tier_2 because Tier_1 has weight 0. The currency there lists no amounts,
  // so each draw counts as 1.
  EXPECT_THAT(asset.CreateChestRewards(GLOBALTYPE::Chest_Best), ElementsAre(Value(GLOBALTYPE::Currency_Energy, 4)));
  EXPECT_THAT(main->reports, IsEmpty());
  EXPECT_THAT(asset.CreateChestRewards(GLOBALTYPE::Chest_Better), IsEmpty());
  asset.CreateChestRewards(GLOBALTYPE::Chest_Mystery);
  ASSERT_EQ(main->reports.size(), 2u);
  EXPECT_EQ(main->reports[0].message, "Unknow chestType: Chest_Better");
  EXPECT_EQ(main->reports[1].message, "Resource not found from CurrencyTiers!");
}

TEST(CurrenciesAsset, FindsWhatPlayersOfACountryAreWorth) {
  CurrenciesAsset asset;
  // Without a table there is a built-in value. With one, the entry "--" serves countries that are
  // not listed and codes shorter than two letters.
  EXPECT_EQ(asset.FindRevenueInfo("FI").sub, 4);
  asset.androidRevenueInfos = {{u'F', u'I', 1, 0}, {u'D', u'E', 2, 0}, {u'-', u'-', 3, 0}};
  EXPECT_EQ(asset.FindRevenueInfo("DE").sub, 2);
  EXPECT_EQ(asset.FindRevenueInfo("SE").sub, 3);
  EXPECT_EQ(asset.FindRevenueInfo("F").sub, 3);
}
