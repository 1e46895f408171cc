#pragma once

#include "engine/content/Asset.hpp"
#include "game/devtools/skills/SkillTypes.hpp"
#include "game/framework/core/GlobalTypes.hpp"
#include "game/ui/text/Loc.hpp"

#include <cstdint>
#include <string>
#include <typeinfo>
#include <vector>

namespace Quennet::Skills {

class BaseSkill;

ENUM(LEVELINGTYPE, std::uint8_t, Percentage, Flat, Exponential)

// A number that grows with the level of its item.
struct LevelableFloat {
  float value = 0;
  float levelingValue = 0;  // what a level adds: percents, or with Flat the amount
  LEVELINGTYPE levelingType{};
  std::uint16_t maxLevel = 0;  // a higher level counts as this one
  FIELDS(value, levelingValue, levelingType, maxLevel)

  float runtimeValueFlat = 0;  // added to the value in this run
  float runtimeValueMult = 0;

  // An exponential one is doubled already at level 0.
  float GetValueAtLevel(std::int32_t level) const;
  float GetValueAtNextLevel(std::int32_t level) const { return GetValueAtLevel(level + 1); }
  bool AtMaxLevel(std::int32_t levelIndex) const { return levelIndex + 1 == maxLevel; }
};

// Skills that start one after the other when something happens to their item.
struct SkillGroup {
  // With KeepEarlierSkillGroupActivation a second start restarts the first, instead of running beside it.
  ENUM_IN_CLASS(
      SkillGroupFlags, std::uint8_t, None, KeepEarlierSkillGroupActivation = 2, NoCleanupOnGroupEnd = 4, MAX = 128)

  ITEMACTION Action{};
  SkillGroupFlags skillGroupFlags{};
  std::vector<engine::Asset<BaseSkill>> Skills;
  // Notes for authors.
  std::int32_t GlobalTypeFlags = -1;
  SkillData requiredSkillData{};
  std::uint8_t allowedTriggerGroups = 0;
  std::string description;
  FIELDS(Action, skillGroupFlags, Skills, GlobalTypeFlags, requiredSkillData, allowedTriggerGroups, description)

  // The first of this type, or none. One of another class throws std::bad_cast.
  template <class T> T* GetSkill(SKILLTYPE type) const {
    engine::ConfigAsset* const skill = firstOf(type);
    return skill ? &dynamic_cast<T&>(*skill) : nullptr;
  }

private:
  engine::ConfigAsset* firstOf(SKILLTYPE type) const;
};

// What an item of the skill system does to its owner, and the skills that a SkillExecuter runs for it.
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
  Loc::ID itemName{};
  Loc::ID itemDescription{};
  std::vector<SKILLTYPE> alwaysEnabledSkills;
  FIELDS(stats, SkillGroups, globalType, itemName, itemDescription, alwaysEnabledSkills)

  // The first of this type; zeros when there is none.
  ItemStat GetStatValues(STATTYPE type) const;
  float TryGetStatFlatValue(STATTYPE type, std::int32_t level) const;
  // The first from `startIndex` on, or -1.
  int GetSkillGroupIndex(ITEMACTION actionType, int startIndex) const;
  const SkillGroup* GetSkillGroup(ITEMACTION actionType) const;
};

class ItemAsset : public ItemAssetBase {
public:
  // A game with stats beyond STATTYPE gives it their fields; this one has none.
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
