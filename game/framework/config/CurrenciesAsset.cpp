/*
 * Draws the contents of chests and looks up chest images and revenue per country. A chest's
 * rewards begin with its fixed list; its guaranteed and random parts are first reduced to a number
 * of draws per tier, and each draw then picks a currency and an amount from that tier. All lookups
 * are linear searches through the asset's own lists, and nothing here changes the asset. The draws
 * need `MainBase::instance` to exist, because the random generator belongs to it.
 */
#include "game/framework/config/CurrenciesAsset.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Sprite.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>
#include <array>

ASSET(CurrenciesAsset, engine::ConfigAsset);

namespace {

// Returns a random number from `from` to `to`, both included.
std::int32_t draw(std::int32_t from, std::int32_t to) {
  if (to <= from) return from;
  // The difference is taken in 64 bits because `to - from` can overflow 32. For 2 to 5 the count
  // is 4, the remainder is 0 to 3, and the result is 2 to 5.
  const auto count = static_cast<std::uint64_t>(std::int64_t{to} - from) + 1;
  return static_cast<std::int32_t>(
      from + static_cast<std::int64_t>(MainBase::instance->RandomGenerator.next() % count));
}

}  // namespace

// The pointer leads into `Chests`, so it must not be kept across a change of that list. If a type
// occurs twice, the first entry wins.
const CurrenciesAsset::Chest* CurrenciesAsset::findChest(GLOBALTYPE type) const {
  const auto found =
      std::find_if(Chests.begin(), Chests.end(), [type](auto& chest) { return chest.ChestType == type; });
  return found == Chests.end() ? nullptr : &*found;
}

const CurrenciesAsset::CurrencyTier* CurrenciesAsset::findTier(Tier tier) const {
  const auto found =
      std::find_if(CurrencyTiers.begin(), CurrencyTiers.end(), [tier](auto& known) { return known.Tier == tier; });
  return found == CurrencyTiers.end() ? nullptr : &*found;
}

ResourceNames::Images CurrenciesAsset::GetChestClosedImageEnum(GLOBALTYPE chestType) const {
  const Chest* const chest = findChest(chestType);
  return chest ? chest->ClosedImage : ResourceNames::Images::None;
}

engine::Asset<engine::Sprite> CurrenciesAsset::GetChestClosedImage(GLOBALTYPE chestType) const {
  const Chest* const chest = findChest(chestType);
  return chest ? ResLoad::GetImage(chest->ClosedImage) : nullptr;
}

engine::Asset<engine::Sprite> CurrenciesAsset::GetChestOpenImage(GLOBALTYPE chestType) const {
  const Chest* const chest = findChest(chestType);
  return chest ? ResLoad::GetImage(chest->OpenImage) : nullptr;
}

std::vector<Value> CurrenciesAsset::CreateChestRewards(GLOBALTYPE chestType) const {
  std::vector<Value> rewards;
  CreateChestRewardsToList(chestType, rewards);
  return rewards;
}

void CurrenciesAsset::CreateChestRewardsToList(GLOBALTYPE chestType, std::vector<Value>& rewardsToAdd) const {
  const Chest* const chest = findChest(chestType);
  // An unknown type leaves the caller's list as it was, so `CreateChestRewards` then returns an
  // empty one.
  if (!chest) return Log::WriteError("Unknow chestType: " + engine::nameOf(chestType));
  rewardsToAdd.insert(rewardsToAdd.end(), chest->ChestPredefinedRewards.begin(), chest->ChestPredefinedRewards.end());

  constexpr std::size_t tiers = engine::toInt(Tier::COUNT);
  // Guaranteed and random rewards share these counters. With 2 guaranteed from Tier_1 and random
  // picks of Tier_1, Tier_2 and Tier_2, they become {0, 3, 2, 0}, which makes five draws below.
  std::array<std::int32_t, tiers> counts{};
  for (const GuaranteedReward& reward : chest->ChestGuaranteedRewards)
    counts.at(engine::toInt(reward.CurrencyTier)) += reward.Count;

  std::array<float, tiers> weights{};
  const auto& random = chest->ChestRandomRewards;
  // The position of an entry decides its tier, not its `CurrencyTier`: entry 0 is the weight of
  // Tier_1. Entries beyond the last tier are ignored.
  for (std::size_t i = 0; i < random.RandomRewards.size() && i + 1 < tiers; ++i)
    weights[i + 1] = static_cast<float>(random.RandomRewards[i].Propability);
  // If the maximum is not above the minimum, the count is exactly the minimum, and a count of 0 or
  // less adds no random picks.
  for (std::int32_t left = draw(random.RandomMinCount, random.RandomMaxCount); left > 0; --left)
    if (const std::int32_t tier = Tools::DoRandomSelect(weights); tier >= 0) ++counts[tier];

  for (std::size_t tier = 1; tier < tiers; ++tier)
    for (; counts[tier] > 0; --counts[tier]) {
      const Value reward = RandomizeResourcesFromTier(static_cast<Tier>(tier));
      // The search covers the whole list, so a drawn reward can also raise a predefined reward or
      // an entry that the caller already had.
      const auto same = std::find_if(
          rewardsToAdd.begin(), rewardsToAdd.end(), [&reward](auto& known) { return known.Type == reward.Type; });
      if (same == rewardsToAdd.end())
        rewardsToAdd.push_back(reward);
      else
        same->Amount += reward.Amount;
    }
}

Value CurrenciesAsset::RandomizeResourcesFromTier(Tier tier) const {
  const std::int32_t index = RandomizeTierResourceIndex(tier);
  if (index < 0) {
    Log::WriteError("Resource not found from CurrencyTiers!");
    return {};
  }
  // An index of 0 or more proves that the tier was found, so the result of `findTier` needs no
  // null check here.
  const Currency& currency = findTier(tier)->Currencies[index];
  std::vector<float> weights;
  for (const CurrencyAmount& amount : currency.CurrencyAmounts)
    weights.push_back(static_cast<float>(amount.Propability));
  const std::int32_t amount = Tools::DoRandomSelect(weights);
  // A negative selection means that no amount was chosen, as for a currency without amounts, and
  // the reward is then a single unit.
  return {currency.CurrencyType, amount < 0 ? 1 : currency.CurrencyAmounts[amount].Amount};
}

std::int32_t CurrenciesAsset::RandomizeTierResourceIndex(Tier tier) const {
  const CurrencyTier* const found = findTier(tier);
  return found && !found->Currencies.empty() ? draw(0, static_cast<std::int32_t>(found->Currencies.size()) - 1) : -1;
}

CurrenciesAsset::CountryRevenueInfo CurrenciesAsset::FindRevenueInfo(std::string_view country) const {
  if (androidRevenueInfos.empty()) return {.sub = 4, .ad = 0.001f};
  // Only the first two characters count, and case matters: "USA" finds the entry for U and S, "us"
  // does not. Shorter codes get the last entry.
  if (country.size() >= 2)
    for (const CountryRevenueInfo& info : androidRevenueInfos)
      if (info.c1 == static_cast<unsigned char>(country[0]) && info.c2 == static_cast<unsigned char>(country[1]))
        return info;
  return androidRevenueInfos.back();
}
