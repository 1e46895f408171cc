#pragma once

#include "game/devtools/skills/SkillActivation.hpp"

#include <memory>
#include <string>
#include <vector>

namespace Quennet::Skills {

class ItemAssetActivations;
struct SkillGroup;

// One run of a group of skills: how far each has come. SkillWalk moves it on.
class SkillGroupActivation {
public:
  // Of a skill's status byte.
  enum Bits : std::uint8_t {
    BitDone = 128,        // it is executed no more, but its record still answers
    BitCleanup = 64,      // its end operation has run, or it was skipped
    BitConditional = 32,  // what a ConditionalCheck reads
    BitActivated = 16,    // it was executed
    MaskInternal = BitDone | BitCleanup,
    MaskInternalAll = 240,
    MaskProjectSpecific = 15,  // its own state
  };

  struct SkillExecutionData {
    std::uint8_t skillActivationEnded = 0;  // the status byte
    std::unique_ptr<SkillActivationBase> skillActivation;
  };

  SkillGroupActivation(ItemAssetActivations& item, int groupIndex, int id);

  ItemAssetActivations& itemAssetActivations;
  const int groupIndex;             // in the item asset
  const int groupActivationId;      // its place among those of the running item, from 1 on
  int callerGroupActivationId = 0;  // only while it is being started; 0: from outside
  SkillStatus status = SkillStatus::CallAgain;
  int skillIndex = 0;               // the next one to start
  std::uint8_t frameProcessed = 0;  // MainBase::byteFrameCounter
  std::vector<SkillExecutionData> skillExecutionDatas;

  const SkillGroup& GetSkillGroup() const;
  int skillCount() const { return static_cast<int>(skillExecutionDatas.size()); }
  BaseSkill& GetSkill(int index) const;
  SkillGroupActivation* CallerSkillGroup() const;
  bool SkillExecuterDestroyed() const;
  // "Sword[0]" and "Sword[0][2]_Wait", for error texts.
  std::string GetDebugString() const;
  std::string GetDebugString(int index) const;

  // --- the status of a skill

  bool has(int index, Bits bits) const { return (skillExecutionDatas[index].skillActivationEnded & bits) == bits; }
  void set(int index, Bits bits) { skillExecutionDatas[index].skillActivationEnded |= bits; }
  std::uint8_t GetState(int index) const;
  void SetState(int index, std::uint8_t state);
  // Bit k is BitConditional of skill k, for the first `maxDepth` of those before `index`.
  std::int32_t GetConditionals(int index, int maxDepth) const;

  // --- records

  // Of the class that the skill has made; none when it has made none.
  template <class Record> Record* recordOf(int index) const {
    return static_cast<Record*>(skillExecutionDatas[index].skillActivation.get());
  }
  // Of the nearest earlier skill that provides all of it, else the one that the item's starter shares, else none.
  SkillActivationBase* FindSkillActivation(SkillData flags, int index, bool printError, int maxDepth = 100) const;

  // --- ends and restarts

  // Runs its end operation, unless that has run or it was skipped.
  void endSkill(int index);
  // The same for all.
  void ExecutionEnded();
  // The skills keep their records and their own states.
  void restart();
};
using SkillGroupActivationBase = SkillGroupActivation;

}  // namespace Quennet::Skills
