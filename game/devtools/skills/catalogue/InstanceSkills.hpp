#pragma once

#include "game/devtools/skills/BaseSkill.hpp"
#include "game/devtools/skills/SkillActivation.hpp"
#include "game/framework/core/GlobalTypes.hpp"

namespace engine {
class SceneObject;
}

// Skills that create and move objects. A skill that lacks its data logs that, and is done.
namespace Quennet::Skills {

// Creates a copy of a template at the activation position, and destroys it at the end. Its parent is the one that an
// earlier skill provides, otherwise the executer.
class CreateInstanceSkill : public BaseSkill {
public:
  GLOBALTYPE globalType{};
  engine::Ref<engine::SceneObject> EffectTemplate;
  FIELDS(globalType, EffectTemplate)

  SkillMetas Meta() const override { return {{SKILLGROUP::Visuals, "CreateInstance"}}; }
  SkillData SkillDataProvided() const override { return SkillData::ActivationPosition | SkillData::Instance; }
  SkillData SkillDataRequired() const override { return SkillData::ActivationPosition; }
  std::unique_ptr<SkillActivationBase> CreateActivation(SkillGroupActivation& group, int skillIndex) override;
  SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) override;
  void SkillExecutionEnded(SkillGroupActivation& group, int skillIndex) override;
};

// Creates a copy of a template below the executer. Runs for the duration of the copy's particle system.
class ParticleEffectSkill : public BaseSkill {
public:
  engine::Ref<engine::SceneObject> EffectTemplate;
  FIELDS(EffectTemplate)

  SkillMetas Meta() const override { return {{SKILLGROUP::Visuals, "Visual Effect"}}; }
  SkillData SkillDataProvided() const override { return SkillData::Instance; }
  std::unique_ptr<SkillActivationBase> CreateActivation(SkillGroupActivation& group, int skillIndex) override;
  SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) override;
  void SkillExecutionEnded(SkillGroupActivation& group, int skillIndex) override;
};

// Moves the instance until it is `maxDistance` metres from the activation position.
class MoveInstanceSkill : public BaseSkill {
public:
  // The direction is the forward vector of the activation, or that of the instance.
  ENUM_IN_CLASS(MoveType, std::int32_t, Forward, ForwardInstance)

  MoveType moveType{};
  float speed = 10;  // metres per second
  float maxDistance = 100;
  FIELDS(moveType, speed, maxDistance)

  SkillMetas Meta() const override { return {{SKILLGROUP::Instance, "Move"}}; }
  SkillData SkillDataRequired() const override { return SkillData::ActivationPosition | SkillData::Instance; }
  SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) override;
};

// Turns the instance. The types without "Instance" in their name turn the forward vector of the activation.
class RotateInstanceSkill : public BaseSkill {
public:
  // The sine wave types turn only if there is no duration.
  // clang-format off
  ENUM_IN_CLASS(RotateType, std::int32_t,
                SetRotation, SetLocalRotationInstance, SetWorldRotationInstance, LinearInstanceLocal, Linear,
                SineWaveInstanceLocal, SineWave)
  // clang-format on

  RotateType rotateType{};
  float angle = 45;
  float duration = 0.5f;  // seconds; 0: at once
  engine::Vector3 axis = engine::Vector3::up;
  bool unscaledTime = false;  // has no effect
  FIELDS(rotateType, angle, duration, axis, unscaledTime)

  SkillMetas Meta() const override { return {{SKILLGROUP::Instance, "Rotate"}, {SKILLGROUP::SkillData, "Rotate"}}; }
  SkillData SkillDataRequired() const override;
  std::unique_ptr<SkillActivationBase> CreateActivation(SkillGroupActivation& group, int skillIndex) override;
  SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) override;

private:
  // Returns `from` as it is after this frame. `share` is the part of the duration that passes in this frame; nullopt
  // turns by the whole angle at once.
  engine::Quaternion turned(const engine::Quaternion& from, std::optional<float> share) const;
};

// Copies the current position and direction of an instance into an activation position. The group that started this one
// is available only in the frame of that start.
class CopyActivationPositionSkill : public BaseSkill {
public:
  bool provideCopy = false;  // true: provides the copy to later skills; false: writes it into the target
  bool findSourceFromCaller = false;
  bool findTargetFromCaller = false;
  bool modifyOriginal = true;  // also changes the activation position of the source
  bool copyPositionFromInstance = true;
  bool copyForwardFromInstance = true;
  FIELDS(provideCopy,
      findSourceFromCaller,
      findTargetFromCaller,
      modifyOriginal,
      copyPositionFromInstance,
      copyForwardFromInstance)

  SkillMetas Meta() const override { return {{SKILLGROUP::SkillData, "Copy activation position"}}; }
  SkillData SkillDataProvided() const override { return provideCopy ? SkillData::ActivationPosition : SkillData::None; }
  SkillData SkillDataRequired() const override;
  std::unique_ptr<SkillActivationBase> CreateActivation(SkillGroupActivation& group, int skillIndex) override;
  SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) override;

private:
  void copy(SkillGroupActivation& group, int skillIndex) const;
  // Returns false and logs an error if something is missing.
  bool copyFromInstance(SkillActivationBase* from, SkillActivationBase* to) const;
};

}  // namespace Quennet::Skills
