#pragma once

#include "game/devtools/skills/BaseSkill.hpp"
#include "game/devtools/skills/SkillActivation.hpp"

// Skills that decide when others run.
namespace Quennet::Skills {

// Is done at the first execution that finds `Duration` over.
class WaitSkill : public BaseSkill {
public:
  struct WaitSkillActivation : SkillActivationBase {
    float elapsed = 0;
  };

  float Duration = 1;  // seconds
  bool Unscaled = false;
  FIELDS(Duration, Unscaled)

  SkillMetas Meta() const override { return {{SKILLGROUP::Timing, "Wait"}}; }
  std::unique_ptr<SkillActivationBase> CreateActivation(SkillGroupActivation& group, int skillIndex) override;
  SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) override;
};

// Starts another group of its item, once or several times. With BlockExecution, runs until these groups have ended.
class ActivateSkillGroupSkill : public BaseSkill {
public:
  std::uint8_t skillGroupId = 0;  // counts from 1
  std::uint32_t count = 1;
  STATTYPE getCountFromStat{};               // if set, replaces `count`
  bool blockBetweenEach = true;              // each start waits until the group before it has ended,
  std::uint8_t blockOnlyUntilIdStarted = 0;  // or only until that group has started this many skills
  float delayBetweenActivations = 0;         // seconds
  bool nullActivationIfPossible = true;      // creates no record if there is nothing to wait for
  FIELDS(skillGroupId,
      count,
      getCountFromStat,
      blockBetweenEach,
      blockOnlyUntilIdStarted,
      delayBetweenActivations,
      nullActivationIfPossible)

  SkillMetas Meta() const override { return {{SKILLGROUP::FlowControl, "ActivateGroup"}}; }
  std::unique_ptr<SkillActivationBase> CreateActivation(SkillGroupActivation& group, int skillIndex) override;
  SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) override;

private:
  struct ActivateSkillGroupActivation;

  std::int64_t targetCount(const ItemAsset& item) const;
  bool mayStartNext(ActivateSkillGroupActivation& record) const;
};

// Starts another item on the same executer, several times in a row. Runs until the last one's first group has ended.
class ActivateItem : public BaseSkill {
public:
  std::int32_t countActivations = 1;
  engine::Asset<ItemAsset> itemAsset;
  FIELDS(countActivations, itemAsset)

  SkillMetas Meta() const override { return {{SKILLGROUP::Automation, "ActivateItem"}}; }
  bool BlockExecution() const override { return true; }
  std::unique_ptr<SkillActivationBase> CreateActivation(SkillGroupActivation& group, int skillIndex) override;
  SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) override;
};

// Stops another skill of its group. If that skill is done already, runs its end operation now, before the group ends.
class EndSkillExecutionSkill : public BaseSkill {
public:
  std::int16_t targetSkillIndex = 0;
  bool alsoCleanup = true;
  bool indexIsRelative = false;
  ConditionalCheck conditionalCheck;
  FIELDS(targetSkillIndex, alsoCleanup, indexIsRelative, conditionalCheck)

  SkillMetas Meta() const override { return {{SKILLGROUP::FlowControl, "End skill"}}; }
  SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) override;
};

class SkipNextSkillsSkill : public BaseSkill {
public:
  ConditionalCheck conditionalCheck;
  std::int32_t countToSkip = 1;
  FIELDS(conditionalCheck, countToSkip)

  SkillMetas Meta() const override { return {{SKILLGROUP::FlowControl, "SkipNextSkills"}}; }
  SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) override;
};

class TerminateSkillGroupSkill : public BaseSkill {
public:
  ConditionalCheck conditionalCheck;
  FIELDS(conditionalCheck)

  SkillMetas Meta() const override { return {{SKILLGROUP::FlowControl, "TerminateGroup"}}; }
  SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) override;
};

// A comment for authors.
class DocumentationSkill : public BaseSkill {
public:
  std::string text;
  FIELDS(text)

  SkillMetas Meta() const override { return {{SKILLGROUP::Misc, SKILLTYPE::DocumentationSkill}}; }
  SkillStatus DoExecution(SkillGroupActivation&, int) override { return SkillStatus::Done; }
};

}  // namespace Quennet::Skills
