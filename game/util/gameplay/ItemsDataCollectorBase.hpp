#pragma once

#include "game/devtools/skills/ItemAsset.hpp"

#include <bitset>
#include <optional>
#include <vector>

// What a character has equipped, and what that does to its stats and skills.
class ItemsDataCollectorBase {
public:
  struct ActiveStats {
    STATTYPE statType{};
    float CalculatedValue = 0;
  };

  std::vector<engine::Asset<ItemAsset>> EquippedItems;  // in the order of equipping, also several of a kind
  std::vector<ItemAssetBase::ItemStat> linkedStats;     // what it starts from
  std::optional<std::bitset<9>> skillsEnabled;          // by SKILLTYPE
  std::vector<ActiveStats> RuntimeStats;                // one for each linked stat

  explicit ItemsDataCollectorBase(std::vector<ItemAssetBase::ItemStat> stats);
  virtual ~ItemsDataCollectorBase() = default;

  virtual void Equip(engine::Asset<ItemAsset> item);
  // Never replaces the first item.
  virtual void UnequipAndReplace(
      const engine::Asset<ItemAsset>& itemAssetToRemove, const engine::Asset<ItemAsset>& itemAssetToAdd);
  virtual void Unequip(GLOBALTYPE globalType);
  bool IsItemEquipped(GLOBALTYPE globalType) const;

  // Applies the stats of all items once more, on top of what they have done before.
  void RecalculateStats();
  void ModifyStatValue(STATTYPE statType, StatAction action, float value);
  // 0 for a stat that is not linked.
  float GetActiveStatValue(STATTYPE statType) const;

  // From now on exactly these skills are on.
  void EnableSkillToggle(const std::vector<SKILLTYPE>& alwaysEnabledSkills);
  // Back to no set of skills, or as EnableSkillToggle.
  void ResetSkillToggleValues(bool resetToNull, const std::vector<SKILLTYPE>& alwaysEnabledSkills);
  // Only once there is a set of skills.
  void ToggleSkill(SKILLTYPE skillType, bool enable);
  bool IsSkillActive(SKILLTYPE skillType) const;
};
