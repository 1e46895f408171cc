/*
 * Lets a record answer questions about its own skill by forwarding them, with its index, to the
 * group that holds the status bits. A record must have been taken by a group before these methods
 * are called, as they use the group pointer unchecked.
 */
#include "game/devtools/skills/SkillActivation.hpp"

#include "game/devtools/skills/ItemAssetActivations.hpp"
#include "game/devtools/skills/SkillGroupActivation.hpp"

namespace Quennet::Skills {

ItemAsset& SkillActivationBase::MyItemAsset() const { return *skillGroupActivation->itemAssetActivations.itemAsset; }
BaseSkill& SkillActivationBase::MySkill() const { return skillGroupActivation->GetSkill(skillIndex); }

bool SkillActivationBase::ExecutionEnded() const {
  return skillGroupActivation->has(skillIndex, SkillGroupActivation::BitDone);
}

bool SkillActivationBase::CleanupDone() const {
  return skillGroupActivation->has(skillIndex, SkillGroupActivation::BitCleanup);
}

std::uint8_t SkillActivationBase::State() const { return skillGroupActivation->GetState(skillIndex); }
void SkillActivationBase::SetState(std::uint8_t state) { skillGroupActivation->SetState(skillIndex, state); }

}  // namespace Quennet::Skills
