#pragma once

#include "engine/content/Asset.hpp"
#include "game/devtools/skills/SkillTypes.hpp"

#include <memory>
#include <string>
#include <vector>

namespace Quennet::Skills {

class SkillActivationBase;
class SkillGroupActivation;

// How a kind of skill is offered to authors.
struct SkillMetaAttribute {
  SkillMetaAttribute(SKILLGROUP group, std::string name) : SkillGroup(group), SkillName(std::move(name)) {}
  SkillMetaAttribute(SKILLGROUP group, SKILLTYPE name) : SkillMetaAttribute(group, engine::nameOf(name)) {}

  SKILLGROUP SkillGroup;
  std::string SkillName;
  SKILLTYPE SkillType = SKILLTYPE::AlwaysActive;
};
using SkillMetas = std::vector<SkillMetaAttribute>;

// One step of a group. The same asset may run in many groups at once: what a run has to remember belongs into its
// record (CreateActivation) or its state (SkillGroupActivation::SetState). The kinds are in catalogue/.
class BaseSkill : public engine::ConfigAsset {
public:
  using UPDATE_STATUS = SkillStatus;

  // Several may be added up.
  //   BlockExecution                 nothing behind it starts or goes on while it runs; in a chain, unless it is the
  //                                  first, that holds only for the rest of the chain
  //   NextSkillChained               it forms a chain with the next skill
  //   BlockUntilAllChainedActivated  on the first of a chain: every blocking member holds up the whole group
  // clang-format off
  ENUM_IN_CLASS(ExecutionModeType, std::uint8_t,
                None, BlockExecution, NextSkillChained, BlockUntilAllChainedActivated = 4, NoSkillActivation = 8)
  // clang-format on

  // Compares the condition bits of the group's first skills, read as a number, with `value`.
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

  bool Enabled = true;  // else it is skipped, and as the first of a chain the whole chain
  ExecutionModeType executionMode{};
  SKILLTYPE skillType{};
  FIELDS(Enabled, _BlockExecution, executionMode, skillType)

  // Every bit of `type` is set.
  bool CheckExecutionMode(ExecutionModeType type) const;

  virtual SkillMetas Meta() const { return {}; }
  // A hint for authors: a run goes by `executionMode` alone.
  virtual bool BlockExecution() const { return _BlockExecution; }
  virtual SkillData SkillDataProvided() const { return SkillData::None; }
  virtual SkillData SkillDataRequired() const { return SkillData::None; }
  // Before its first execution in a group; none when it needs no record.
  virtual std::unique_ptr<SkillActivationBase> CreateActivation(SkillGroupActivation& group, int skillIndex);
  // Once a frame for as long as it answers that it runs.
  virtual SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) = 0;
  // When it is done or, if it provides data, when its group is. Also for one that never ran and has no record.
  virtual void SkillExecutionEnded(SkillGroupActivation& /*group*/, int /*skillIndex*/) {}

private:
  bool _BlockExecution = false;
};

}  // namespace Quennet::Skills
