#pragma once

#include "engine/content/Asset.hpp"
#include "game/framework/resources/ResourceNames.hpp"
#include "game/util/gameplay/Value.hpp"

#include <string_view>
#include <vector>

namespace engine {
class Sprite;
}

// Chests, and the tiers of currencies from which their content is drawn.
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
    std::vector<CurrencyAmount> CurrencyAmounts;  // none: always 1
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

  // What a player of a country is worth.
  struct CountryRevenueInfo {
    char16_t c1 = 0, c2 = 0;  // the country's code
    float sub = 0;
    float ad = 0;
    FIELDS(c1, c2, sub, ad)
  };

  std::vector<CurrencyTier> CurrencyTiers;
  std::vector<Chest> Chests;
  std::vector<CountryRevenueInfo> androidRevenueInfos;  // the last one stands for all other countries
  std::vector<CountryRevenueInfo> iosRevenueInfos;
  FIELDS(CurrencyTiers, Chests, androidRevenueInfos, iosRevenueInfos)

  bool IsChest(GLOBALTYPE type) const { return findChest(type) != nullptr; }
  // None for what is no chest, as the next ones.
  ResourceNames::Images GetChestClosedImageEnum(GLOBALTYPE chestType) const;
  engine::Asset<engine::Sprite> GetChestClosedImage(GLOBALTYPE chestType) const;
  engine::Asset<engine::Sprite> GetChestOpenImage(GLOBALTYPE chestType) const;

  // Draws what is in a chest.
  std::vector<Value> CreateChestRewards(GLOBALTYPE chestType) const;
  // The drawn rewards join those of their type in the list.
  void CreateChestRewardsToList(GLOBALTYPE chestType, std::vector<Value>& rewardsToAdd) const;
  Value RandomizeResourcesFromTier(Tier tier) const;
  // -1 when the tier has none.
  std::int32_t RandomizeTierResourceIndex(Tier tier) const;

  CountryRevenueInfo FindRevenueInfo(std::string_view country) const;

private:
  const Chest* findChest(GLOBALTYPE type) const;
  const CurrencyTier* findTier(Tier tier) const;
};
