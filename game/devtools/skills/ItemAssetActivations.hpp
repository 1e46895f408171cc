#pragma once

#include "engine/scene/Ref.hpp"
#include "game/devtools/skills/ItemAsset.hpp"

#include <memory>
#include <vector>

namespace Quennet::Skills {

class SkillActivationBase;
class SkillExecuterBase;
class SkillGroupActivation;

// An item that was started, with all runs of its groups; they stay listed until it ends.
class ItemAssetActivations {
public:
  using GroupPtr = std::shared_ptr<SkillGroupActivation>;

  engine::Asset<ItemAsset> itemAsset;
  engine::Ref<SkillExecuterBase> skillExecuter;
  std::vector<GroupPtr> skillGroupActivations;
  // From its starter: answers what no skill of a group provides.
  std::shared_ptr<SkillActivationBase> sharedSkillData;
  SkillData skillDataProvided{};
  EnabledSkills skillsEnabled;
  SkillStatus status = SkillStatus::CallAgain;

  bool IsDone() const { return !isRunning(status); }
  // Its first skills have run on return. `callerId` is the groupActivationId of the group that starts it, or 0;
  // `groupActivation` one to restart. None for a group that the item lacks, which is logged, and once the item is done.
  GroupPtr AddSkillGroupExecution(int skillGroupIndex, int callerId, GroupPtr groupActivation = {});

  // --- for the executer

  // One frame of its groups; false when none was running.
  bool Process();
  // Ends the running groups without complaint, then itself.
  void Kill();
  // Ends itself. Skills that still run are ended, which a persistent executer takes for an error.
  void Cleanup();

private:
  GroupPtr activationToStart(int skillGroupIndex, GroupPtr given);
};

}  // namespace Quennet::Skills
