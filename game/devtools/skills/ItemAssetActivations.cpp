/*
 * Starts, advances and ends the runs of skill groups that belong to one item. A start picks or
 * creates a run, masks the skills that are not enabled, and walks the first skills at once; later
 * frames continue through `Process`. The item's status guards all this: once it is done, no group
 * can start and the frame loop stops.
 */
#include "game/devtools/skills/ItemAssetActivations.hpp"

#include "game/devtools/skills/BaseSkill.hpp"
#include "game/devtools/skills/SkillExecuter.hpp"
#include "game/devtools/skills/SkillGroupActivation.hpp"
#include "game/devtools/skills/SkillWalk.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/core/Quitting.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>
#include <utility>

namespace Quennet::Skills {

ItemAssetActivations::GroupPtr ItemAssetActivations::AddSkillGroupExecution(
    int skillGroupIndex, int callerId, GroupPtr groupActivation) {
  if (IsDone()) return nullptr;
  if (skillGroupIndex < 0 || skillGroupIndex >= std::ssize(itemAsset->SkillGroups)) {
    Log::WriteError(itemAsset->name() + " skillGroupIndex oob " + std::to_string(skillGroupIndex));
    return nullptr;
  }
  GroupPtr group = activationToStart(skillGroupIndex, std::move(groupActivation));
  // Gives skills of other types the bits that `endSkill` sets, so they count as ended. This must
  // follow `activationToStart`, because a restart clears these bits. Without a set of enabled
  // types, nothing is masked.
  for (int index = 0; skillsEnabled && index < group->skillCount(); ++index) {
    const std::size_t type = engine::toInt(group->GetSkill(index).skillType);
    if (type >= skillsEnabled->size() || !skillsEnabled->test(type))
      group->set(index, SkillGroupActivation::MaskInternal);
  }
  // The caller is known during the first walk alone. Afterwards the id is 0 again, and
  // `CallerSkillGroup` returns null.
  group->callerGroupActivationId = callerId;
  SkillWalk::Start(*group);
  group->callerGroupActivationId = 0;
  return group;
}

// A run handed in takes precedence over the flag, which otherwise picks the earliest run of the
// same group.
ItemAssetActivations::GroupPtr ItemAssetActivations::activationToStart(int skillGroupIndex, GroupPtr given) {
  constexpr auto keep = SkillGroup::SkillGroupFlags::KeepEarlierSkillGroupActivation;
  if (!given && Tools::flagCheck(itemAsset->SkillGroups[skillGroupIndex].skillGroupFlags, keep)) {
    const auto earlier = std::ranges::find(skillGroupActivations, skillGroupIndex, &SkillGroupActivation::groupIndex);
    if (earlier != skillGroupActivations.end()) given = *earlier;
  }
  if (given) {
    given->restart();
    return given;
  }
  // The id is the position in the list plus 1, which leaves 0 for "no caller". Runs must therefore
  // not be removed or reordered while the item lives.
  const int id = static_cast<int>(skillGroupActivations.size()) + 1;
  return skillGroupActivations.emplace_back(std::make_shared<SkillGroupActivation>(*this, skillGroupIndex, id));
}

// A skill may start further groups, which wait for the next frame, or kill the item.
bool ItemAssetActivations::Process() {
  bool wasRunning = false;
  for (std::size_t i = 0, count = skillGroupActivations.size(); i < count && !IsDone(); ++i) {
    // The copied pointer keeps the run alive if one of its skills ends the item and so empties the
    // list.
    const GroupPtr group = skillGroupActivations[i];
    if (!isRunning(group->status)) continue;
    // A group that finishes in this frame still counts, so the item is reported as idle one frame
    // later.
    wasRunning = true;
    const SkillStatus result = SkillWalk::Process(*group);
    if (!isRunning(result)) group->ExecutionEnded();
    // If the item ended meanwhile, `Cleanup` has already set the final status, which a running
    // result must not overwrite.
    if (!IsDone()) group->status = result;
  }
  return wasRunning;
}

void ItemAssetActivations::Kill() {
  // Iterates over a copy, because end operations may change the list.
  for (const GroupPtr& group : std::vector(skillGroupActivations)) group->ExecutionEnded();
  Cleanup();
}

void ItemAssetActivations::Cleanup() {
  // Set first, so that skills ended below cannot start new groups.
  status = SkillStatus::Done;
  const bool complains = skillExecuter && skillExecuter->isPersistent && !programIsQuitting;
  for (const GroupPtr& group : std::exchange(skillGroupActivations, {})) {
    for (int index = 0; index < group->skillCount(); ++index) {
      if (complains && !group->has(index, SkillGroupActivation::MaskInternal))
        Log::WriteError("Cleanup not done " + group->GetDebugString(index));
      group->endSkill(index);
    }
    if (isRunning(group->status)) group->status = SkillStatus::Terminate;  // other code may be waiting for the group
  }
}

}  // namespace Quennet::Skills
