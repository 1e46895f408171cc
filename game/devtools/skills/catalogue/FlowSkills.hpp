#pragma once

#include "game/devtools/skills/BaseSkill.hpp"
#include "game/devtools/skills/SkillActivation.hpp"

// Skills that decide when others run.
namespace Quennet::Skills {

// Runs until its first execution that finds the time over.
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

// Starts another group of its item, several times if wanted. With BlockExecution it runs until they have ended.
class ActivateSkillGroupSkill : public BaseSkill {
public:
  std::uint8_t skillGroupId = 0;  // from 1 on
  std::uint32_t count = 1;
  STATTYPE getCountFromStat{};               // takes the place of `count`
  bool blockBetweenEach = true;              // each waits for the end of the one before it,
  std::uint8_t blockOnlyUntilIdStarted = 0;  // or only until that has started so many skills
  float delayBetweenActivations = 0;         // seconds
  bool nullActivationIfPossible = true;      // no record where nothing is waited for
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

// Starts another item on the same executer, several times in a row, and runs until the first group of the last is over.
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

// Stops another skill of its group or, when that is done already, runs its end operation ahead of the group's.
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

// A note for authors.
class DocumentationSkill : public BaseSkill {
public:
  std::string text;
  FIELDS(text)

  SkillMetas Meta() const override { return {{SKILLGROUP::Misc, SKILLTYPE::DocumentationSkill}}; }
  SkillStatus DoExecution(SkillGroupActivation&, int) override { return SkillStatus::Done; }
};

}  // namespace Quennet::Skills
