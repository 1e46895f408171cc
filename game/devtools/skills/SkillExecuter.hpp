#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/devtools/skills/SkillTypes.hpp"
#include "game/framework/core/GlobalTypes.hpp"

#include <memory>
#include <vector>

namespace engine {
class Scheduler;
}

namespace Quennet::Skills {

class ItemAsset;
class ItemAssetActivations;
class SkillActivationBase;

// Runs the skills of items, one step of each running group per frame. XFiles/Items/Examples.list has examples.
class SkillExecuterBase : public engine::Behaviour {
public:
  using ItemPtr = std::shared_ptr<ItemAssetActivations>;

  bool isPersistent = false;  // true: should outlive its skills, so it logs those that are left at its end
  bool destroyed = false;
  engine::Scheduler* routineScheduler = nullptr;
  std::vector<ItemPtr> itemAssetActivations;

  // Starts all groups of the item that have this action, in their order. The shared record provides the data of
  // `skillDataProvided` if no skill does.
  ItemPtr ActivateNewItemAssetSkills(const engine::Asset<ItemAsset>& itemAsset,
      ITEMACTION action,
      std::shared_ptr<SkillActivationBase> sharedSkillActivationData = {},
      EnabledSkills skillsEnabled = {},
      SkillData skillDataProvided = SkillData::None);
  virtual std::vector<ItemPtr> FindItemAssetActivations(GLOBALTYPE globalType) const;
  // These call the end operations of the skills.
  virtual void KillAllSkills();
  virtual void KillItemAssetActivation(int index);

  void onFrame() override;
  void onDestroy() override;
};

class SkillExecuter : public SkillExecuterBase {};

}  // namespace Quennet::Skills

using Quennet::Skills::SkillExecuter;
