#pragma once

#include "game/devtools/skills/ItemAsset.hpp"

#include <bitset>
#include <optional>
#include <vector>

// The items that a character has equipped, and their effect on its stats and skills.
class ItemsDataCollectorBase {
public:
  struct ActiveStats {
    STATTYPE statType{};
    float CalculatedValue = 0;
  };

  std::vector<engine::Asset<ItemAsset>> EquippedItems;  // in the order of equipping; the same type may occur twice
  std::vector<ItemAssetBase::ItemStat> linkedStats;     // the values before any item
  std::optional<std::bitset<9>> skillsEnabled;          // indexed by SKILLTYPE; nullopt if skills are not tracked
  std::vector<ActiveStats> RuntimeStats;                // one for each entry of `linkedStats`

  explicit ItemsDataCollectorBase(std::vector<ItemAssetBase::ItemStat> stats);
  virtual ~ItemsDataCollectorBase() = default;

  virtual void Equip(engine::Asset<ItemAsset> item);
  // Replaces an equipped item, but never the first one in the list.
  virtual void UnequipAndReplace(
      const engine::Asset<ItemAsset>& itemAssetToRemove, const engine::Asset<ItemAsset>& itemAssetToAdd);
  virtual void Unequip(GLOBALTYPE globalType);
  bool IsItemEquipped(GLOBALTYPE globalType) const;

  // Applies the stats of all items again, on top of the current values.
  void RecalculateStats();
  void ModifyStatValue(STATTYPE statType, StatAction action, float value);
  // Returns 0 for a stat that is not in `linkedStats`.
  float GetActiveStatValue(STATTYPE statType) const;

  // Enables exactly these skills, and disables all others.
  void EnableSkillToggle(const std::vector<SKILLTYPE>& alwaysEnabledSkills);
  // With `resetToNull`, sets `skillsEnabled` to nullopt. Otherwise does the same as `EnableSkillToggle`.
  void ResetSkillToggleValues(bool resetToNull, const std::vector<SKILLTYPE>& alwaysEnabledSkills);
  // Does nothing while `skillsEnabled` is nullopt.
  void ToggleSkill(SKILLTYPE skillType, bool enable);
  bool IsSkillActive(SKILLTYPE skillType) const;
};
