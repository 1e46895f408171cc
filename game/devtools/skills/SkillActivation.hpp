#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Ref.hpp"
#include "engine/time/Routine.hpp"
#include "game/devtools/skills/SkillTypes.hpp"

#include <optional>
#include <vector>

class ObjectGlobalInfo;
namespace engine {
class Transform;
}

// The records in which skills keep the data of one run, and from which later skills read it.
namespace Quennet::Skills {

class BaseSkill;
class ItemAsset;
class SkillGroupActivation;

class SkillActivationBase {
public:
  virtual ~SkillActivationBase() = default;

  // Both are set when a group takes the record. A record that the starter of an item shares has no group.
  SkillGroupActivation* skillGroupActivation = nullptr;
  int skillIndex = 0;
  bool VisualOnly = false;

  ItemAsset& MyItemAsset() const;
  BaseSkill& MySkill() const;
  bool ExecutionEnded() const;
  bool CleanupDone() const;
  std::uint8_t State() const;
  void SetState(std::uint8_t state);

  // Returns the record as this kind of data, or null if it does not hold it.
  template <class Data> Data* as() { return dynamic_cast<Data*>(this); }
};

// --- kinds of data. A record has those that its skill provides

struct ISkillData_Source {
  engine::Ref<ObjectGlobalInfo> Source;
};

struct ISkillData_ActivationPosition {
  engine::Vector3 activationPos;
  engine::Vector3 activationForward = engine::Vector3::forward;
};

struct ISkillData_Instance {
  engine::Ref<engine::Transform> Instance;
};

struct ISkillData_Parent {
  engine::Ref<engine::Transform> Parent;
};

struct ISkillData_TargetInstanceList {
  std::vector<engine::Ref<engine::Transform>> TargetInstances;
};

// --- records

class SkillActivationInstancePosition : public SkillActivationBase,
                                        public ISkillData_Instance,
                                        public ISkillData_ActivationPosition {};

class SkillActivationRoutine : public SkillActivationBase {
public:
  std::optional<engine::Routine> routine;

  // Runs one step of the routine. Returns YieldFrame until it has ended, then Done.
  SkillStatus GetStatus() { return routine && routine->step() ? SkillStatus::YieldFrame : SkillStatus::Done; }
};

class SkillActivation : public SkillActivationRoutine, public ISkillData_Instance {
public:
  std::int32_t Level = 0;
};

}  // namespace Quennet::Skills
