#pragma once

#include "game/devtools/skills/BaseSkill.hpp"
#include "game/devtools/skills/SkillActivation.hpp"
#include "game/framework/core/GlobalTypes.hpp"

namespace engine {
class SceneObject;
}

// Skills that make objects and move them. One that lacks its data logs that and is done.
namespace Quennet::Skills {

// A copy of a template at the activation position, below the provided parent or else the executer, until its end.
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

// A copy of a template below the executer; it runs for the duration of the copy's particles.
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

// Until the instance is that far from the activation position.
class MoveInstanceSkill : public BaseSkill {
public:
  // Along the forward of the activation, or the instance's own.
  ENUM_IN_CLASS(MoveType, std::int32_t, Forward, ForwardInstance)

  MoveType moveType{};
  float speed = 10;  // metres a second
  float maxDistance = 100;
  FIELDS(moveType, speed, maxDistance)

  SkillMetas Meta() const override { return {{SKILLGROUP::Instance, "Move"}}; }
  SkillData SkillDataRequired() const override { return SkillData::ActivationPosition | SkillData::Instance; }
  SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) override;
};

// Turns the instance or, with the types that do not name one, the forward of the activation.
class RotateInstanceSkill : public BaseSkill {
public:
  // The sine waves turn only without a duration.
  // clang-format off
  ENUM_IN_CLASS(RotateType, std::int32_t,
                SetRotation, SetLocalRotationInstance, SetWorldRotationInstance, LinearInstanceLocal, Linear,
                SineWaveInstanceLocal, SineWave)
  // clang-format on

  RotateType rotateType{};
  float angle = 45;
  float duration = 0.5f;  // seconds; 0: at once
  engine::Vector3 axis = engine::Vector3::up;
  bool unscaledTime = false;  // not heeded
  FIELDS(rotateType, angle, duration, axis, unscaledTime)

  SkillMetas Meta() const override { return {{SKILLGROUP::Instance, "Rotate"}, {SKILLGROUP::SkillData, "Rotate"}}; }
  SkillData SkillDataRequired() const override;
  std::unique_ptr<SkillActivationBase> CreateActivation(SkillGroupActivation& group, int skillIndex) override;
  SkillStatus DoExecution(SkillGroupActivation& group, int skillIndex) override;

private:
  // `from` after this frame, in which `share` of the duration passes; none: all at once.
  engine::Quaternion turned(const engine::Quaternion& from, std::optional<float> share) const;
};

// Takes where an instance is now for an activation position. The group that has started this one can be asked only in
// the frame of that start.
class CopyActivationPositionSkill : public BaseSkill {
public:
  bool provideCopy = false;  // for the skills behind it, instead of writing it into the target's
  bool findSourceFromCaller = false;
  bool findTargetFromCaller = false;
  bool modifyOriginal = true;  // the source's own activation position, too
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
  // False when something is missing, which is logged.
  bool copyFromInstance(SkillActivationBase* from, SkillActivationBase* to) const;
};

}  // namespace Quennet::Skills
