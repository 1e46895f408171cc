#pragma once

#include "engine/content/Asset.hpp"
#include "game/framework/core/GlobalTypes.hpp"
#include "game/ui/text/Loc.hpp"

#include <cstdint>
#include <string>
#include <vector>

namespace Quennet::Skills {

// clang-format off
ENUM(SKILLTYPE, std::uint8_t,
     None, DoubleCoins, Magnet, FirstPerson, SuperHero, Pogostick, SuperPowers, AlwaysActive, DocumentationSkill, MAX)

ENUM(STATTYPE, std::uint8_t,
     None, Damage, Defence, Health, SkillActivationCount, Speed, SodaRequirement, Duration, Knockback, COUNT)
// clang-format on

ENUM(LEVELINGTYPE, std::int32_t, Percentage, Flat, Exponential)

// A number that grows with the level of its item.
struct LevelableFloat {
  float value = 0;
  float levelingValue = 0;  // what a level adds: percents, or with Flat the amount
  LEVELINGTYPE levelingType{};
  std::uint16_t maxLevel = 0;  // a higher level counts as this one
  FIELDS(value, levelingValue, levelingType, maxLevel)

  float runtimeValueFlat = 0;  // added to the value in this run

  // An exponential one is doubled already at level 0.
  float GetValueAtLevel(std::int32_t level) const;
};

class ModifyStatSkill {
public:
  ENUM_IN_CLASS(Action, std::int32_t, Increment, Set, Multiply, Divide)
};

// What an item of the skill system does to its owner.
class ItemAssetBase : public engine::ConfigAsset {
public:
  struct ItemStat {
    STATTYPE statType{};
    LevelableFloat value;
    ModifyStatSkill::Action modifyStatAction{};
    FIELDS(statType, value, modifyStatAction)
  };

  std::vector<ItemStat> stats;
  GLOBALTYPE globalType{};
  Loc::ID itemName{};
  Loc::ID itemDescription{};
  std::vector<SKILLTYPE> alwaysEnabledSkills;
  FIELDS(stats, globalType, itemName, itemDescription, alwaysEnabledSkills)
};

class ItemAsset : public ItemAssetBase {
public:
  std::string txtName;
  FIELDS(txtName)
};

}  // namespace Quennet::Skills

using Quennet::Skills::ItemAsset;
using Quennet::Skills::ItemAssetBase;
using Quennet::Skills::LevelableFloat;
using Quennet::Skills::ModifyStatSkill;
using Quennet::Skills::SKILLTYPE;
using Quennet::Skills::STATTYPE;
