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

// Runs the skills of items, each running group once a frame. XFiles/Items/Examples.list shows how one is written.
class SkillExecuterBase : public engine::Behaviour {
public:
  using ItemPtr = std::shared_ptr<ItemAssetActivations>;

  bool isPersistent = false;  // meant to outlive its skills: what is left over at an end is logged
  bool destroyed = false;
  engine::Scheduler* routineScheduler = nullptr;
  std::vector<ItemPtr> itemAssetActivations;

  // Starts the item's groups for this action, in their order. Where no skill provides `skillDataProvided`, the shared
  // record answers.
  ItemPtr ActivateNewItemAssetSkills(const engine::Asset<ItemAsset>& itemAsset,
      ITEMACTION action,
      std::shared_ptr<SkillActivationBase> sharedSkillActivationData = {},
      EnabledSkills skillsEnabled = {},
      SkillData skillDataProvided = SkillData::None);
  virtual std::vector<ItemPtr> FindItemAssetActivations(GLOBALTYPE globalType) const;
  // Their skills get their end operations.
  virtual void KillAllSkills();
  virtual void KillItemAssetActivation(int index);

  void onFrame() override;
  void onDestroy() override;
};

class SkillExecuter : public SkillExecuterBase {};

}  // namespace Quennet::Skills

using Quennet::Skills::SkillExecuter;
