#pragma once

#include "engine/content/Asset.hpp"
#include "game/devtools/skills/SkillTypes.hpp"
#include "game/framework/core/GlobalTypes.hpp"
#include "game/ui/text/LocId.hpp"

#include <cstdint>
#include <string>
#include <typeinfo>
#include <vector>

namespace Quennet::Skills {

class BaseSkill;

ENUM(LEVELINGTYPE, std::uint8_t, Percentage, Flat, Exponential)

// A number that depends on the level of its item.
struct LevelableFloat {
  float value = 0;
  float levelingValue = 0;  // the increase per level, in percent; with Flat, the amount itself
  LEVELINGTYPE levelingType{};
  std::uint16_t maxLevel = 0;  // higher levels count as this one
  FIELDS(value, levelingValue, levelingType, maxLevel)

  float runtimeValueFlat = 0;  // added to `value`; not stored
  float runtimeValueMult = 0;

  // With Exponential, the result is twice the value already at level 0.
  float GetValueAtLevel(std::int32_t level) const;
  float GetValueAtNextLevel(std::int32_t level) const { return GetValueAtLevel(level + 1); }
  bool AtMaxLevel(std::int32_t levelIndex) const { return levelIndex + 1 == maxLevel; }
};

// Skills that start one after the other when `Action` happens to their item.
struct SkillGroup {
  // With KeepEarlierSkillGroupActivation, a second start restarts the earlier run, instead of running beside it.
  ENUM_IN_CLASS(
      SkillGroupFlags, std::uint8_t, None, KeepEarlierSkillGroupActivation = 2, NoCleanupOnGroupEnd = 4, MAX = 128)

  ITEMACTION Action{};
  SkillGroupFlags skillGroupFlags{};
  std::vector<engine::Asset<BaseSkill>> Skills;
  // The following are notes for authors.
  std::int32_t GlobalTypeFlags = -1;
  SkillData requiredSkillData{};
  std::uint8_t allowedTriggerGroups = 0;
  std::string description;
  FIELDS(Action, skillGroupFlags, Skills, GlobalTypeFlags, requiredSkillData, allowedTriggerGroups, description)

  // Returns the first skill of this type, or null. Throws std::bad_cast if it is of another class.
  template <class T> T* GetSkill(SKILLTYPE type) const {
    engine::ConfigAsset* const skill = firstOf(type);
    return skill ? &dynamic_cast<T&>(*skill) : nullptr;
  }

private:
  engine::ConfigAsset* firstOf(SKILLTYPE type) const;
};

// An item of the skill system: its effect on the stats of its owner, and the skills that a SkillExecuter runs for it.
class ItemAssetBase : public engine::ConfigAsset {
public:
  struct ItemStat {
    STATTYPE statType{};
    LevelableFloat value;
    StatAction modifyStatAction{};
    FIELDS(statType, value, modifyStatAction)
  };

  std::vector<ItemStat> stats;
  std::vector<SkillGroup> SkillGroups;
  GLOBALTYPE globalType{};
  LocId itemName{};
  LocId itemDescription{};
  std::vector<SKILLTYPE> alwaysEnabledSkills;
  FIELDS(stats, SkillGroups, globalType, itemName, itemDescription, alwaysEnabledSkills)

  // Returns the first entry of this type; all zeros if there is none.
  ItemStat GetStatValues(STATTYPE type) const;
  float TryGetStatFlatValue(STATTYPE type, std::int32_t level) const;
  // Returns the index of the first group with this action, from `startIndex` on, or -1.
  int GetSkillGroupIndex(ITEMACTION actionType, int startIndex) const;
  const SkillGroup* GetSkillGroup(ITEMACTION actionType) const;
};

class ItemAsset : public ItemAssetBase {
public:
  // A game with more stats than STATTYPE would add their fields here. This game has none.
  struct ItemStatExtended {
    FIELDS()
  };

  std::vector<ItemStatExtended> StatsExtended;
  std::string txtName;
  FIELDS(StatsExtended, txtName)
};

}  // namespace Quennet::Skills

using Quennet::Skills::ItemAsset;
using Quennet::Skills::ItemAssetBase;
using Quennet::Skills::LevelableFloat;
using Quennet::Skills::StatAction;
