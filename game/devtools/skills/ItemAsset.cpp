/*
 * Answers lookups in item data: stat values for a level, and skill groups by the action that
 * starts them. Searches go in list order and the first match wins, so the order of entries
 * matters.
 */
#include "game/devtools/skills/ItemAsset.hpp"

#include "engine/base/Registration.hpp"
#include "game/devtools/skills/BaseSkill.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>
#include <cmath>

ASSET(ItemAssetBase, engine::ConfigAsset);
ASSET(ItemAsset, ItemAssetBase);

namespace Quennet::Skills {

float LevelableFloat::GetValueAtLevel(std::int32_t level) const {
  const float base = value + runtimeValueFlat;
  // Caps the level from above alone. With `maxLevel` 0, every positive level counts as 0.
  const auto levels = static_cast<float>(std::min(level, std::int32_t{maxLevel}));
  // For base 10, `levelingValue` 5 and level 3, Percentage gives 11.5, Flat 25 and Exponential
  // about 21.58.
  switch (levelingType) {
    case LEVELINGTYPE::Percentage: return base + base * levelingValue / 100 * levels;
    case LEVELINGTYPE::Flat: return base + levelingValue * levels;
    case LEVELINGTYPE::Exponential: return base + base * std::pow(1 + levelingValue / 100, levels);
  }
  Log::WriteError("Unhandled LevelingType " + Tools::numberAndName(levelingType));
  return base;
}

// Returns the engine's base class because BaseSkill is incomplete in the header, where `GetSkill`
// does its cast.
engine::ConfigAsset* SkillGroup::firstOf(SKILLTYPE type) const {
  for (const engine::Asset<BaseSkill>& skill : Skills)
    if (skill->skillType == type) return skill.get();
  return nullptr;
}

ItemAssetBase::ItemStat ItemAssetBase::GetStatValues(STATTYPE type) const {
  const auto found = std::ranges::find(stats, type, &ItemStat::statType);
  return found != stats.end() ? *found : ItemStat{};
}

float ItemAssetBase::TryGetStatFlatValue(STATTYPE type, std::int32_t level) const {
  // A missing stat yields 0 at any level, since its value and increase are both 0.
  return GetStatValues(type).value.GetValueAtLevel(level);
}

int ItemAssetBase::GetSkillGroupIndex(ITEMACTION actionType, int startIndex) const {
  // To visit all groups of an action, pass the last hit plus 1 until the result is -1.
  for (int index = std::max(startIndex, 0); index < std::ssize(SkillGroups); ++index)
    if (SkillGroups[index].Action == actionType) return index;
  return -1;
}

const SkillGroup* ItemAssetBase::GetSkillGroup(ITEMACTION actionType) const {
  const int index = GetSkillGroupIndex(actionType, 0);
  return index >= 0 ? &SkillGroups[index] : nullptr;
}

}  // namespace Quennet::Skills
