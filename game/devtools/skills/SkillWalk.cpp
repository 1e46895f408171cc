#include "game/devtools/skills/SkillWalk.hpp"

#include "game/devtools/skills/BaseSkill.hpp"
#include "game/devtools/skills/SkillGroupActivation.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"

#include <algorithm>

namespace Quennet::Skills::SkillWalk {
namespace {

using Mode = BaseSkill::ExecutionModeType;
using enum SkillStatus;
using enum SkillGroupActivation::Bits;

// One pass over the skills of a group.
class Walk {
public:
  explicit Walk(SkillGroupActivation& group_) : group(group_) {}

  // Returns the status of the last skill that it started. Returns Done only if more than `most` skills in a row let the
  // next one start, which is logged as an endless loop.
  SkillStatus startSkills(int most) {
    for (int started = 0; started <= most; ++started) {
      const SkillStatus result = ActivateNextSkillInGroup();
      if (result != Done) return result;
    }
    Log::WriteError("endless loop " + group.GetDebugString(group.skillIndex));
    return Done;
  }

  SkillStatus frame() {
    constexpr int mostInAFrame = 100;
    for (int index = 0, started = group.skillIndex; index < started; index = lastOfChain(index) + 1) {
      const SkillStatus result = is(index, Mode::NextSkillChained) ? continueChain(index) : continueSkill(index);
      if (result == YieldFrame) return YieldFrame;
      if (result == Terminate) return Done;
    }
    const SkillStatus result = startSkills(mostInAFrame);
    return skillsOngoing ? YieldFrame : result;
  }

private:
  bool is(int index, Mode mode) const { return group.GetSkill(index).CheckExecutionMode(mode); }

  // Returns `index` for a skill that is not in a chain.
  int lastOfChain(int index) const {
    while (index + 1 < group.skillCount() && is(index, Mode::NextSkillChained)) ++index;
    return index;
  }

  // --- These three return YieldFrame if the rest of the group must wait, and Done if it may go on.

  SkillStatus ActivateNextSkillInGroup() {
    const int index = group.skillIndex;
    if (index >= group.skillCount()) return AtEnd;
    if (isSkipped(index)) {
      const int last = inChain ? index : lastOfChain(index);
      for (int member = index; member <= last; ++member) group.set(member, MaskInternal);
      inChain = inChain && is(last, Mode::NextSkillChained);
      group.skillIndex = last + 1;
      return Done;
    }

    const bool isMember = inChain || is(index, Mode::NextSkillChained);
    inChain = is(index, Mode::NextSkillChained);
    const SkillStatus result = execute(index);
    group.skillIndex = index + 1;
    if (!isRunning(result)) return result;
    const bool blocks = is(index, Mode::BlockExecution) || (isMember && is(index, Mode::BlockUntilAllChainedActivated));
    return blocks ? YieldFrame : Done;
  }

  SkillStatus continueSkill(int index) {
    if (group.has(index, BitDone)) return Done;
    const SkillStatus result = execute(index);
    if (result == Terminate) return Terminate;
    return isRunning(result) && is(index, Mode::BlockExecution) ? YieldFrame : Done;
  }

  // Also starts the members of the chain that have not run yet.
  SkillStatus continueChain(int head) {
    const int last = lastOfChain(head);
    for (int member = head; member <= last; ++member) {
      if (isSkipped(member)) continue;
      const SkillStatus result = continueSkill(member);
      if (result == Terminate) return Terminate;
      if (result != YieldFrame) continue;
      if (member == head || is(head, Mode::BlockUntilAllChainedActivated)) return YieldFrame;
      break;
    }
    group.skillIndex = std::max(group.skillIndex, last + 1);
    return Done;
  }

  // --- one skill

  bool isSkipped(int index) {
    if (!group.GetSkill(index).Enabled) group.set(index, MaskInternal);
    return group.has(index, MaskInternal);
  }

  SkillStatus execute(int index) {
    BaseSkill& skill = group.GetSkill(index);
    if (!group.has(index, BitActivated)) activate(skill, index);
    const SkillStatus result = skill.DoExecution(group, index);
    if (isRunning(result))
      skillsOngoing = true;
    else if (result == Terminate)
      EarlyEndGroupActivation(index);
    else if (skill.SkillDataProvided() != SkillData::None)
      group.set(index, BitDone);
    else
      group.endSkill(index);
    return result;
  }

  void activate(BaseSkill& skill, int index) {
    std::unique_ptr<SkillActivationBase>& record = group.skillExecutionDatas[index].skillActivation;
    if (!record) record = skill.CreateActivation(group, index);
    if (record) {
      record->skillGroupActivation = &group;
      record->skillIndex = index;
    }
    group.set(index, BitActivated);
  }

  void EarlyEndGroupActivation(int terminating) {
    group.endSkill(terminating);
    group.ExecutionEnded();
    skillsOngoing = false;
  }

  SkillGroupActivation& group;
  bool skillsOngoing = false;  // a skill that ran in this pass is not done yet
  bool inChain = false;        // the next skill to start is chained to the one before it
};

// Counts nested starts: a group that starts itself at once would overflow the stack.
struct NestedStart {
  static constexpr int most = 32;
  static inline int depth = 0;
  NestedStart() { ++depth; }
  ~NestedStart() { --depth; }
};

}  // namespace

void Start(SkillGroupActivation& group) {
  constexpr int mostAtTheStart = 200;
  const NestedStart nested;
  if (NestedStart::depth <= NestedStart::most) {
    Walk(group).startSkills(mostAtTheStart);
  } else {
    Log::WriteError("endless loop " + group.GetDebugString(group.skillIndex));
    group.ExecutionEnded();
  }
  group.frameProcessed = MainBase::byteFrameCounter;
}

SkillStatus Process(SkillGroupActivation& group) {
  if (group.frameProcessed == MainBase::byteFrameCounter) return YieldFrame;
  group.frameProcessed = MainBase::byteFrameCounter;
  return Walk(group).frame();
}

}  // namespace Quennet::Skills::SkillWalk
