/*
 * Holds the progress of one run of a skill group. Each skill has a byte of flags, divided between
 * the bits of the skill system and a small state that the skill itself may use. Skills find data
 * of earlier skills through the run, and ending goes through `endSkill`, which makes sure that
 * each skill is ended once per start.
 */
#include "game/devtools/skills/SkillGroupActivation.hpp"

#include "game/devtools/skills/BaseSkill.hpp"
#include "game/devtools/skills/ItemAssetActivations.hpp"
#include "game/devtools/skills/SkillExecuter.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>

namespace Quennet::Skills {

// For example "ActivationPosition, Instance".
static std::string namesOf(SkillData flags) {
  std::string names;
  for (const auto& [name, bit] : engine::enumTable<SkillData>().entries())
    if (engine::toInt(flags) & bit) names.append(names.empty() ? "" : ", ").append(name);
  return names.empty() ? "None" : names;
}

// Makes one slot per skill. `GetSkillGroup` already reads the item and the group index here, so
// both members must be declared before `skillExecutionDatas`.
SkillGroupActivation::SkillGroupActivation(ItemAssetActivations& item, int groupIndex_, int id)
    : itemAssetActivations(item),
      groupIndex(groupIndex_),
      groupActivationId(id),
      skillExecutionDatas(GetSkillGroup().Skills.size()) {}

const SkillGroup& SkillGroupActivation::GetSkillGroup() const {
  return itemAssetActivations.itemAsset->SkillGroups[groupIndex];
}

BaseSkill& SkillGroupActivation::GetSkill(int index) const { return *GetSkillGroup().Skills[index]; }

SkillGroupActivation* SkillGroupActivation::CallerSkillGroup() const {
  const auto& groups = itemAssetActivations.skillGroupActivations;
  // Ids count from 1: id 3 is entry 2, and id 0 becomes -1 and gives null. The upper check also
  // covers a list that `Cleanup` has emptied.
  const int index = callerGroupActivationId - 1;
  return index >= 0 && index < std::ssize(groups) ? groups[index].get() : nullptr;
}

bool SkillGroupActivation::SkillExecuterDestroyed() const {
  return !itemAssetActivations.skillExecuter || itemAssetActivations.skillExecuter->destroyed;
}

std::string SkillGroupActivation::GetDebugString() const {
  return itemAssetActivations.itemAsset->name() + "[" + std::to_string(groupIndex) + "]";
}

std::string SkillGroupActivation::GetDebugString(int index) const {
  // Accepts any index, so that error messages can be built for wrong ones too.
  return GetDebugString() + "[" + std::to_string(index) + "]_" +
         (index >= 0 && index < skillCount() ? GetSkill(index).name() : "oob");
}

std::uint8_t SkillGroupActivation::GetState(int index) const {
  return skillExecutionDatas[index].skillActivationEnded & MaskProjectSpecific;
}

void SkillGroupActivation::SetState(int index, std::uint8_t state) {
  std::uint8_t& bits = skillExecutionDatas[index].skillActivationEnded;
  // Replaces the skill's own state and keeps the system's bits; bits of `state` outside the mask
  // are dropped.
  bits = (bits & MaskInternalAll) | (state & MaskProjectSpecific);
}

std::int32_t SkillGroupActivation::GetConditionals(int index, int maxDepth) const {
  std::int32_t conditions = 0;
  // Counts from the start of the group, not back from `index`: index 5 with `maxDepth` 3 looks at
  // skills 0, 1 and 2.
  for (int k = 0; k < std::min(index, maxDepth); ++k)
    if (has(k, BitConditional)) conditions |= Tools::intToFlag(k);
  return conditions;
}

SkillActivationBase* SkillGroupActivation::FindSkillActivation(
    SkillData flags, int index, bool printError, int maxDepth) const {
  // Goes backwards, so the nearest earlier skill wins: index 5 with `maxDepth` 2 tries 4, then 3.
  for (int k = index - 1; k >= std::max(0, index - maxDepth); --k) {
    SkillActivationBase* const record = recordOf<SkillActivationBase>(k);
    // One skill must provide all the requested flags; data spread over two skills does not match.
    if (record && Tools::flagCheck(GetSkill(k).SkillDataProvided(), flags)) return record;
  }
  // Falls back on the starter's record, and returns null without an error if the flags are
  // declared but no record was given.
  if (Tools::flagCheck(itemAssetActivations.skillDataProvided, flags))
    return itemAssetActivations.sharedSkillData.get();
  if (printError) Log::WriteError(GetDebugString(index) + " no data found for " + namesOf(flags));
  return nullptr;
}

void SkillGroupActivation::endSkill(int index) {
  if (has(index, BitCleanup)) return;
  set(index, MaskInternal);
  // The bits are set before this call, so an end operation that ends the group again does not get
  // here twice.
  GetSkill(index).SkillExecutionEnded(*this, index);
}

void SkillGroupActivation::ExecutionEnded() {
  for (int index = 0; index < skillCount(); ++index) endSkill(index);
}

void SkillGroupActivation::restart() {
  skillIndex = 0;
  frameProcessed = 0;
  status = SkillStatus::YieldFrame;
  // Clears the system's bits so that the skills can run again, while state from `SetState`
  // survives the restart.
  for (SkillExecutionData& skill : skillExecutionDatas) skill.skillActivationEnded &= MaskProjectSpecific;
}

}  // namespace Quennet::Skills
