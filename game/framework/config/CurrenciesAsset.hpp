#pragma once

#include "engine/content/Asset.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/util/gameplay/Value.hpp"

#include <string_view>
#include <vector>

namespace engine {
class Sprite;
}

// The chests, and the tiers of currencies from which their contents are drawn.
class CurrenciesAsset : public engine::ConfigAsset {
public:
  ENUM_IN_CLASS(Tier, std::int32_t, None, Tier_1, Tier_2, Tier_3, COUNT)

  struct CurrencyAmount {
    std::int32_t Propability = 0;  // a weight
    std::int32_t Amount = 0;
    FIELDS(Propability, Amount)
  };
  struct Currency {
    GLOBALTYPE CurrencyType{};
    std::vector<CurrencyAmount> CurrencyAmounts;  // empty: always 1
    FIELDS(CurrencyType, CurrencyAmounts)
  };
  struct CurrencyTier {
    CurrenciesAsset::Tier Tier{};
    std::vector<Currency> Currencies;
    FIELDS(Tier, Currencies)
  };

  struct GuaranteedReward {
    Tier CurrencyTier{};
    std::int32_t Count = 0;
    FIELDS(CurrencyTier, Count)
  };
  struct RandomReward {
    Tier CurrencyTier{};
    std::int32_t Propability = 0;
    FIELDS(CurrencyTier, Propability)
  };
  struct RandomRewards {
    std::int32_t RandomMinCount = 0;
    std::int32_t RandomMaxCount = 0;
    std::vector<RandomReward> RandomRewards;  // in the order of the tiers
    FIELDS(RandomMinCount, RandomMaxCount, RandomRewards)
  };
  struct Chest {
    GLOBALTYPE ChestType{};
    ResourceNames::Images ClosedImage{};
    ResourceNames::Images OpenImage{};
    bool OpensInstantly = false;
    std::vector<Value> ChestPredefinedRewards;
    std::vector<GuaranteedReward> ChestGuaranteedRewards;
    CurrenciesAsset::RandomRewards ChestRandomRewards;
    FIELDS(ChestType,
        ClosedImage,
        OpenImage,
        OpensInstantly,
        ChestPredefinedRewards,
        ChestGuaranteedRewards,
        ChestRandomRewards)
  };

  // The expected revenue from a player in a country.
  struct CountryRevenueInfo {
    char16_t c1 = 0, c2 = 0;  // the country's code
    float sub = 0;
    float ad = 0;
    FIELDS(c1, c2, sub, ad)
  };

  std::vector<CurrencyTier> CurrencyTiers;
  std::vector<Chest> Chests;
  std::vector<CountryRevenueInfo> androidRevenueInfos;  // the last entry is for all other countries
  std::vector<CountryRevenueInfo> iosRevenueInfos;
  FIELDS(CurrencyTiers, Chests, androidRevenueInfos, iosRevenueInfos)

  bool IsChest(GLOBALTYPE type) const { return findChest(type) != nullptr; }
  // These return None or null if `chestType` is not a chest.
  ResourceNames::Images GetChestClosedImageEnum(GLOBALTYPE chestType) const;
  engine::Asset<engine::Sprite> GetChestClosedImage(GLOBALTYPE chestType) const;
  engine::Asset<engine::Sprite> GetChestOpenImage(GLOBALTYPE chestType) const;

  // Draws the contents of a chest.
  std::vector<Value> CreateChestRewards(GLOBALTYPE chestType) const;
  // Adds the rewards to the list. Drawn rewards are added to an entry of the same type, if there is one.
  void CreateChestRewardsToList(GLOBALTYPE chestType, std::vector<Value>& rewardsToAdd) const;
  Value RandomizeResourcesFromTier(Tier tier) const;
  // Returns -1 if the tier has no currencies.
  std::int32_t RandomizeTierResourceIndex(Tier tier) const;

  CountryRevenueInfo FindRevenueInfo(std::string_view country) const;

private:
  const Chest* findChest(GLOBALTYPE type) const;
  const CurrencyTier* findTier(Tier tier) const;
};
