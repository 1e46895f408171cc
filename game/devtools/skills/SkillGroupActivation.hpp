#pragma once

#include "game/devtools/skills/SkillActivation.hpp"

#include <memory>
#include <string>
#include <vector>

namespace Quennet::Skills {

class ItemAssetActivations;
struct SkillGroup;

// One run of a skill group. Stores how far each skill has come; SkillWalk advances it.
class SkillGroupActivation {
public:
  // The bits of a skill's status byte.
  enum Bits : std::uint8_t {
    BitDone = 128,        // it does not run any more, but its record can still be read
    BitCleanup = 64,      // its end operation has run, or it was skipped
    BitConditional = 32,  // a ConditionalCheck reads this bit
    BitActivated = 16,    // it has run at least once
    MaskInternal = BitDone | BitCleanup,
    MaskInternalAll = 240,
    MaskProjectSpecific = 15,  // the state that the skill sets itself
  };

  struct SkillExecutionData {
    std::uint8_t skillActivationEnded = 0;  // the status byte
    std::unique_ptr<SkillActivationBase> skillActivation;
  };

  SkillGroupActivation(ItemAssetActivations& item, int groupIndex, int id);

  ItemAssetActivations& itemAssetActivations;
  const int groupIndex;             // index in the item asset
  const int groupActivationId;      // its position in the list of the running item, from 1
  int callerGroupActivationId = 0;  // set only while the group is being started; 0 if no group starts it
  SkillStatus status = SkillStatus::CallAgain;
  int skillIndex = 0;               // the next skill to start
  std::uint8_t frameProcessed = 0;  // `MainBase::byteFrameCounter` of its last frame
  std::vector<SkillExecutionData> skillExecutionDatas;

  const SkillGroup& GetSkillGroup() const;
  int skillCount() const { return static_cast<int>(skillExecutionDatas.size()); }
  BaseSkill& GetSkill(int index) const;
  SkillGroupActivation* CallerSkillGroup() const;
  bool SkillExecuterDestroyed() const;
  // For error texts, such as "Sword[0]" and "Sword[0][2]_Wait".
  std::string GetDebugString() const;
  std::string GetDebugString(int index) const;

  // --- the status of a skill

  bool has(int index, Bits bits) const { return (skillExecutionDatas[index].skillActivationEnded & bits) == bits; }
  void set(int index, Bits bits) { skillExecutionDatas[index].skillActivationEnded |= bits; }
  std::uint8_t GetState(int index) const;
  void SetState(int index, std::uint8_t state);
  // Bit k is the BitConditional of skill k. Includes the skills before `index`, but only the first `maxDepth` of them.
  std::int32_t GetConditionals(int index, int maxDepth) const;

  // --- records

  // `Record` must be the class that the skill has created. Returns null if it has created none.
  template <class Record> Record* recordOf(int index) const {
    return static_cast<Record*>(skillExecutionDatas[index].skillActivation.get());
  }
  // Returns the record of the nearest earlier skill that provides all of `flags`. If there is none, returns the record
  // that the starter of the item shares, or null.
  SkillActivationBase* FindSkillActivation(SkillData flags, int index, bool printError, int maxDepth = 100) const;

  // --- ends and restarts

  // Runs the skill's end operation, unless that has run or the skill was skipped.
  void endSkill(int index);
  // Does the same for all skills.
  void ExecutionEnded();
  // Starts the group again. The skills keep their records and their own states.
  void restart();
};
using SkillGroupActivationBase = SkillGroupActivation;

}  // namespace Quennet::Skills
