#pragma once

#include "engine/content/Asset.hpp"
#include "game/devtools/skills/SkillTypes.hpp"

#include <memory>
#include <string>
#include <vector>

namespace Quennet::Skills {

class SkillActivationBase;
class SkillGroupActivation;

// How an authoring tool lists a type of skill.
struct SkillMetaAttribute {
  SkillMetaAttribute(SKILLGROUP group, std::string name) : SkillGroup(group), SkillName(std::move(name)) {}
  SkillMetaAttribute(SKILLGROUP group, SKILLTYPE name) : SkillMetaAttribute(group, engine::nameOf(name)) {}

  SKILLGROUP SkillGroup;
  std::string SkillName;
  SKILLTYPE SkillType = SKILLTYPE::AlwaysActive;
};
using SkillMetas = std::vector<SkillMetaAttribute>;

// One step of a skill group. Several groups may run the same asset at once. So the data of a run must be in its record
// (`CreateActivation`) or its state (`SkillGroupActivation::SetState`), not in the asset. The types of skills are in
// catalogue/.
class BaseSkill : public engine::ConfigAsset {
public:
  using UPDATE_STATUS = SkillStatus;

  // The flags may be combined.
  //   BlockExecution                 later skills of the group wait while this one runs; if it is in a chain, but not
  //                                  its first member, only the rest of the chain waits
  //   NextSkillChained               the skill forms a chain with the next one
  //   BlockUntilAllChainedActivated  for the first skill of a chain: every blocking member makes the whole group wait
  // clang-format off
  ENUM_IN_CLASS(ExecutionModeType, std::uint8_t,
                None, BlockExecution, NextSkillChained, BlockUntilAllChainedActivated = 4, NoSkillActivation = 8)
  // clang-format on

  // Reads the BitConditional bits of the group's first skills as one number, and compares it with `value`.
  struct ConditionalCheck {
    // clang-format off
    ENUM_IN_CLASS(CompareFunction, std::int32_t,
                  Disabled, Never, Less, Equal, LessEqual, Greater, NotEqual, GreaterEqual, Always)
    // clang-format on

    CompareFunction compareFunction{};
    std::uint8_t maxDepth = 0;
    std::int32_t value = 0;
    FIELDS(compareFunction, maxDepth, value)

    bool Check(const SkillGroupActivation& group, int skillIndex) const;
  };

  bool Enabled = true;  // false: the skill is skipped, and with the first of a chain the whole chain
  ExecutionModeType executionMode{};
  SKILLTYPE skillType{};
  FIELDS(Enabled, _BlockExecution, executionMode, skillType)

  // Returns true if every bit of `type` is set.
  bool CheckExecutionMode(ExecutionModeType type) const;

  virtual SkillMetas Meta() const { return {}; }
  // Only a hint for authors. The run depends on `executionMode` alone.
  virtual bool BlockExecution() const { return _BlockExecution; }
  virtual SkillData SkillDataProvided() const { return SkillData::None; }
  virtual SkillData SkillDataRequired() const { return SkillData::None; }
  // Called before the skill first runs in a group. Returns null if the skill needs no record.
  virtual std::unique_ptr<SkillActivationBase> CreateActivation(SkillGroupActivation& group, int skillIndex);
  // Called once per frame for as long as it returns a status that means running.
  virtual SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) = 0;
  // Called when the skill is done or, if it provides data, when its group is done. Also called for a skill that never
  // ran and has no record.
  virtual void SkillExecutionEnded(SkillGroupActivation& /*group*/, int /*skillIndex*/) {}

private:
  bool _BlockExecution = false;
};

}  // namespace Quennet::Skills
