/*
 * Controls the order and timing of skills, groups and items. SkillWalk creates a skill's record
 * once, then calls DoExecution each frame while the skill is running; waiting is expressed by
 * returning YieldFrame and keeping progress in the record. Skills that start groups or items watch
 * the status of what they started. The conditional skills finish in one call and act through the
 * status bits of other skills, or through the Terminate result.
 */
#include "game/devtools/skills/catalogue/FlowSkills.hpp"

#include "engine/base/Registration.hpp"
#include "game/devtools/skills/ItemAssetActivations.hpp"
#include "game/devtools/skills/SkillExecuter.hpp"
#include "game/devtools/skills/SkillGroupActivation.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"

#include <algorithm>

namespace Quennet::Skills {

ASSET(WaitSkill, BaseSkill);
ASSET(ActivateSkillGroupSkill, BaseSkill);
ASSET(ActivateItem, BaseSkill);
ASSET(EndSkillExecutionSkill, BaseSkill);
ASSET(SkipNextSkillsSkill, BaseSkill);
ASSET(TerminateSkillGroupSkill, BaseSkill);
ASSET(DocumentationSkill, BaseSkill);

namespace {

// A weak pointer, because a group may wait for itself.
using AwaitedGroup = std::weak_ptr<SkillGroupActivation>;

// A group that has been destroyed counts as ended, as does one whose status is Done or later.
bool stillRuns(const AwaitedGroup& awaited) {
  const auto group = awaited.lock();
  return group && isRunning(group->status);
}

// Takes its arguments by value because the coroutine goes on using them after the call that
// created it has returned. A count of 0 or less starts nothing.
engine::Routine activateInTurn(engine::Ref<SkillExecuterBase> executer, engine::Asset<ItemAsset> item, int count) {
  if (!item) co_return Log::WriteError("No item asset");
  if (!item->GetSkillGroup(ITEMACTION::OnActivate))
    co_return Log::WriteError("No OnActivate skill group found " + item->name());
  for (int i = 0; i < count; ++i) {
    // Only the first group holds up the next start; other groups of the item may still be running
    // by then.
    const auto started = executer->ActivateNewItemAssetSkills(item, ITEMACTION::OnActivate);
    while (!started->IsDone() && isRunning(started->skillGroupActivations.front()->status)) co_await engine::nextFrame;
  }
}

}  // namespace

// --- WaitSkill

std::unique_ptr<SkillActivationBase> WaitSkill::CreateActivation(SkillGroupActivation&, int) {
  return std::make_unique<WaitSkillActivation>();
}

SkillStatus WaitSkill::DoExecution(SkillGroupActivation& group, int skillIndex) {
  float& elapsed = group.recordOf<WaitSkillActivation>(skillIndex)->elapsed;
  // Checked before this frame's time is added, so the skill ends one execution after the time is
  // reached. With Duration 1 and frames of 0.4 s, elapsed becomes 0.4, 0.8 and 1.2, and the fourth
  // execution returns Done. A Duration of 0 ends at once.
  if (elapsed >= Duration) return SkillStatus::Done;
  elapsed += Unscaled ? MainBase::unscaledDeltaTime : MainBase::deltaTime;
  return SkillStatus::YieldFrame;
}

// --- ActivateSkillGroupSkill

struct ActivateSkillGroupSkill::ActivateSkillGroupActivation : SkillActivationBase {
  std::int64_t count = 0;  // the number of groups started so far
  float elapsed = 0;
  AwaitedGroup currentActivation;
  std::vector<AwaitedGroup> activations;  // used only if they run side by side
};

std::unique_ptr<SkillActivationBase> ActivateSkillGroupSkill::CreateActivation(SkillGroupActivation&, int) {
  const bool waits =
      blockBetweenEach || CheckExecutionMode(ExecutionModeType::BlockExecution) || delayBetweenActivations > 0;
  // Without a record, DoExecution starts all groups in a single call and keeps no track of them.
  if (nullActivationIfPossible && !waits) return nullptr;
  return std::make_unique<ActivateSkillGroupActivation>();
}

// Returns 64 bits so that the full range of `count` fits and subtracting the groups already
// started can go below zero. A stat of 2.5 gives 2, and 3.5 gives 4.
std::int64_t ActivateSkillGroupSkill::targetCount(const ItemAsset& item) const {
  if (getCountFromStat == STATTYPE::None) return count;
  return engine::toInt32(engine::roundHalfToEven(item.TryGetStatFlatValue(getCountFromStat, 0)));
}

// Returns true if the next group may start. Subtracts the delay from the elapsed time if it is over.
bool ActivateSkillGroupSkill::mayStartNext(ActivateSkillGroupActivation& record) const {
  // skillIndex is the next skill to start, so a blockOnlyUntilIdStarted of 2 waits until skills 0
  // and 1 have been started.
  if (blockBetweenEach && stillRuns(record.currentActivation) &&
      (blockOnlyUntilIdStarted == 0 || record.currentActivation.lock()->skillIndex < blockOnlyUntilIdStarted))
    return false;
  if (delayBetweenActivations <= 0) return true;
  if (record.elapsed < delayBetweenActivations) return false;
  // Keeps the surplus for the next interval. With a delay of 0.5 and 1.2 elapsed, two calls
  // succeed and leave 0.2, so groups that run side by side catch up after a long frame.
  record.elapsed -= delayBetweenActivations;
  return true;
}

SkillStatus ActivateSkillGroupSkill::DoExecution(SkillGroupActivation& group, int skillIndex) {
  constexpr std::uint8_t allStarted = 1;
  if (skillGroupId == 0) {
    Log::WriteError(group.GetDebugString(skillIndex) + " skillGroupId 0");
    return SkillStatus::Done;
  }
  auto* const record = group.recordOf<ActivateSkillGroupActivation>(skillIndex);
  // Before the first start currentActivation is empty, so the first group starts without a delay.
  // Time also adds up while the previous group blocks, so the delay counts from its start, not its
  // end.
  if (record && !record->currentActivation.expired()) {
    record->elapsed += MainBase::deltaTime;
    if (!mayStartNext(*record)) return SkillStatus::YieldFrame;
  }

  // Kept in the skill's own state bits, so executions that only wait for the groups to end do not
  // start more.
  if (group.GetState(skillIndex) != allStarted) {
    ItemAssetActivations& item = group.itemAssetActivations;
    // Worked out again on each execution, which lets the loop resume after a YieldFrame: with a
    // count of 3 and one group started, 2 are left.
    for (std::int64_t left = targetCount(*item.itemAsset) - (record ? record->count : 0); left > 0; --left) {
      const auto started = item.AddSkillGroupExecution(skillGroupId - 1, group.groupActivationId);
      // Gives up on the remaining groups too, since all of them are then marked as started.
      if (!started) break;
      if (!record) continue;
      record->currentActivation = started;
      // Needed only when groups overlap, because currentActivation remembers just the latest one.
      if (!blockBetweenEach && blockOnlyUntilIdStarted == 0) record->activations.push_back(started);
      ++record->count;
      if (!mayStartNext(*record)) return SkillStatus::YieldFrame;
    }
    group.SetState(skillIndex, allStarted);
  }

  if (!record) return SkillStatus::Done;
  // With blockOnlyUntilIdStarted set, the skill can be done while its groups are still running.
  if (CheckExecutionMode(ExecutionModeType::BlockExecution) && blockOnlyUntilIdStarted == 0 &&
      (stillRuns(record->currentActivation) || std::ranges::any_of(record->activations, stillRuns)))
    return SkillStatus::YieldFrame;
  record->activations.clear();
  record->currentActivation.reset();
  return SkillStatus::Done;
}

// --- ActivateItem

std::unique_ptr<SkillActivationBase> ActivateItem::CreateActivation(SkillGroupActivation& group, int) {
  auto record = std::make_unique<SkillActivationRoutine>();
  record->routine = activateInTurn(group.itemAssetActivations.skillExecuter, itemAsset, countActivations);
  return record;
}

SkillStatus ActivateItem::DoExecution(SkillGroupActivation& group, int skillIndex) {
  return group.recordOf<SkillActivationRoutine>(skillIndex)->GetStatus();
}

// --- skills with a condition

SkillStatus EndSkillExecutionSkill::DoExecution(SkillGroupActivation& group, int skillIndex) {
  // A relative target of -1 in skill 3 means skill 2. The range is checked before the status bits,
  // which are read without a bounds check.
  const int target = targetSkillIndex + (indexIsRelative ? skillIndex : 0);
  if (target < 0 || target >= group.skillCount()) {
    Log::WriteError(group.GetDebugString(skillIndex) + " targetIndex oob " + std::to_string(target));
  } else if (conditionalCheck.Check(group, skillIndex)) {
    // BitDone keeps a running target from being executed again, but its record stays readable and
    // its end operation stays due until the group ends.
    if (!group.has(target, SkillGroupActivation::BitDone))
      group.set(target, SkillGroupActivation::BitDone);
    else if (alsoCleanup)
      group.endSkill(target);
  }
  return SkillStatus::Done;
}

SkillStatus SkipNextSkillsSkill::DoExecution(SkillGroupActivation& group, int skillIndex) {
  if (!conditionalCheck.Check(group, skillIndex)) return SkillStatus::Done;
  // Setting both bits makes SkillWalk pass over the skill and leaves no end operation to run. With
  // countToSkip 2, skill 1 marks skills 2 and 3. Comparing the difference avoids an overflow for a
  // very large countToSkip.
  for (int next = skillIndex + 1; next - skillIndex <= countToSkip && next < group.skillCount(); ++next)
    group.set(next, SkillGroupActivation::MaskInternal);
  return SkillStatus::Done;
}

SkillStatus TerminateSkillGroupSkill::DoExecution(SkillGroupActivation& group, int skillIndex) {
  // On Terminate, SkillWalk ends this skill first, then all others in the group, and starts no
  // more.
  return conditionalCheck.Check(group, skillIndex) ? SkillStatus::Terminate : SkillStatus::Done;
}

}  // namespace Quennet::Skills
