#pragma once

#include "engine/scene/Ref.hpp"
#include "game/devtools/skills/ItemAsset.hpp"

#include <memory>
#include <vector>

namespace Quennet::Skills {

class SkillActivationBase;
class SkillExecuterBase;
class SkillGroupActivation;

// A running item, with all runs of its groups. The runs stay in the list until the item ends.
class ItemAssetActivations {
public:
  using GroupPtr = std::shared_ptr<SkillGroupActivation>;

  engine::Asset<ItemAsset> itemAsset;
  engine::Ref<SkillExecuterBase> skillExecuter;
  std::vector<GroupPtr> skillGroupActivations;
  // Comes from the code that starts the item. Provides the data that no skill of a group provides.
  std::shared_ptr<SkillActivationBase> sharedSkillData;
  SkillData skillDataProvided{};
  EnabledSkills skillsEnabled;
  SkillStatus status = SkillStatus::CallAgain;

  bool IsDone() const { return !isRunning(status); }
  // Starts a group; its first skills have run on return. `callerId` is the groupActivationId of the group that starts
  // it, or 0. If `groupActivation` is given, restarts that run. Returns null if the item is done, or if it has no such
  // group, which is logged.
  GroupPtr AddSkillGroupExecution(int skillGroupIndex, int callerId, GroupPtr groupActivation = {});

  // --- called by the executer

  // Runs one frame of the groups. Returns false if none was running.
  bool Process();
  // Ends the running groups without logging errors, then ends the item.
  void Kill();
  // Ends the item and all its skills. A persistent executer logs an error for each skill that was still running.
  void Cleanup();

private:
  GroupPtr activationToStart(int skillGroupIndex, GroupPtr given);
};

}  // namespace Quennet::Skills
