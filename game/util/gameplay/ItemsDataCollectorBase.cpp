/*
 * Keeps a list of equipped items, a value for each linked stat and an optional set of enabled
 * skills. The constructor fills in the stats. Changes to the items then go through
 * RecalculateStats, which hands each stat of each item to ModifyStatValue. The skills are
 * independent of the items.
 */
#include "game/util/gameplay/ItemsDataCollectorBase.hpp"

#include "game/framework/core/Log.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>

using engine::Asset;
using Action = StatAction;

// Dereferences each item, so the list must not contain null.
static auto hasType(GLOBALTYPE globalType) {
  return [globalType](const Asset<ItemAsset>& item) { return item->globalType == globalType; };
}

ItemsDataCollectorBase::ItemsDataCollectorBase(std::vector<ItemAssetBase::ItemStat> stats)
    : linkedStats(std::move(stats)) {
  // Room for five items without a new allocation, not a limit.
  EquippedItems.reserve(5);
  for (const ItemAssetBase::ItemStat& stat : linkedStats)
    RuntimeStats.push_back({stat.statType, stat.value.GetValueAtLevel(0)});
}

void ItemsDataCollectorBase::Equip(Asset<ItemAsset> item) {
  EquippedItems.push_back(std::move(item));
  RecalculateStats();
}

void ItemsDataCollectorBase::UnequipAndReplace(
    const Asset<ItemAsset>& itemAssetToRemove, const Asset<ItemAsset>& itemAssetToAdd) {
  if (!itemAssetToRemove || !itemAssetToAdd) return;
  if (!EquippedItems.empty()) {
    // The search starts at the second item, so the first one is never replaced here. The test for
    // an empty list is needed because begin() + 1 would lie past its end. The new item takes over
    // the place of the old one.
    const auto found =
        std::find_if(EquippedItems.begin() + 1, EquippedItems.end(), hasType(itemAssetToRemove->globalType));
    if (found != EquippedItems.end()) *found = itemAssetToAdd;
  }
  RecalculateStats();
}

void ItemsDataCollectorBase::Unequip(GLOBALTYPE globalType) {
  const auto found = std::ranges::find_if(EquippedItems, hasType(globalType));
  // Removes only the first item of this type.
  if (found != EquippedItems.end()) EquippedItems.erase(found);
  RecalculateStats();
}

bool ItemsDataCollectorBase::IsItemEquipped(GLOBALTYPE globalType) const {
  return std::ranges::any_of(EquippedItems, hasType(globalType));
}

void ItemsDataCollectorBase::RecalculateStats() {
  for (const Asset<ItemAsset>& item : EquippedItems)
    for (const ItemAssetBase::ItemStat& stat : item->stats)
      ModifyStatValue(stat.statType, stat.modifyStatAction, stat.value.GetValueAtLevel(0));
}

// The order of the calls matters. Starting from 4, Set 10 and then Increment 2 gives 12, while the
// reverse order gives 10. A type that is not among the runtime stats is ignored.
void ItemsDataCollectorBase::ModifyStatValue(STATTYPE statType, Action action, float value) {
  for (ActiveStats& stat : RuntimeStats) {
    if (stat.statType != statType) continue;
    switch (action) {
      case Action::Increment: stat.CalculatedValue += value; break;
      case Action::Set: stat.CalculatedValue = value; break;
      case Action::Multiply: stat.CalculatedValue *= value; break;
      case Action::Divide: stat.CalculatedValue /= value; break;
      default: Log::WriteError("ModifyStatValue Unhandled case " + Tools::numberAndName(action));
    }
  }
}

float ItemsDataCollectorBase::GetActiveStatValue(STATTYPE statType) const {
  const auto found = std::ranges::find(RuntimeStats, statType, &ActiveStats::statType);
  return found != RuntimeStats.end() ? found->CalculatedValue : 0;
}

void ItemsDataCollectorBase::EnableSkillToggle(const std::vector<SKILLTYPE>& alwaysEnabledSkills) {
  // Must come first, because ToggleSkill does nothing without a set. Earlier toggles are lost.
  skillsEnabled.emplace();
  for (const SKILLTYPE skill : alwaysEnabledSkills) ToggleSkill(skill, true);
}

void ItemsDataCollectorBase::ResetSkillToggleValues(
    bool resetToNull, const std::vector<SKILLTYPE>& alwaysEnabledSkills) {
  // After a reset no skill is active, and toggles have no effect until EnableSkillToggle creates a
  // new set.
  if (resetToNull)
    skillsEnabled.reset();
  else
    EnableSkillToggle(alwaysEnabledSkills);
}

void ItemsDataCollectorBase::ToggleSkill(SKILLTYPE skillType, bool enable) {
  if (skillsEnabled) skillsEnabled->set(engine::toInt(skillType), enable);
}

bool ItemsDataCollectorBase::IsSkillActive(SKILLTYPE skillType) const {
  return skillsEnabled && skillsEnabled->test(engine::toInt(skillType));
}
