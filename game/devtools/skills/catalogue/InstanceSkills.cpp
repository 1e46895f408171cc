/*
 * Runs five skills that create, move and turn objects, or copy their position and direction. A
 * skill gets its input from FindSkillActivation, by the kind of data it requires, and keeps its
 * results in its own record, which recordOf returns. DoExecution does the work of one frame:
 * YieldFrame means that the skill needs another frame, Done that it has finished. What must last
 * between frames is therefore in a record and not in the skill. The two skills that instantiate a
 * template also destroy their copy in SkillExecutionEnded.
 */
#include "game/devtools/skills/catalogue/InstanceSkills.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/ParticleSystem.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include "game/devtools/skills/ItemAssetActivations.hpp"
#include "game/devtools/skills/SkillExecuter.hpp"
#include "game/devtools/skills/SkillGroupActivation.hpp"
#include "game/devtools/skills/catalogue/FlowSkills.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/level/effects/EffectPlayer.hpp"
#include "game/util/Tools.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <algorithm>

using engine::Quaternion;
using engine::Ref;
using engine::Transform;
using engine::Vector3;

namespace Quennet::Skills {

ASSET(CreateInstanceSkill, BaseSkill);
ASSET(ParticleEffectSkill, BaseSkill);
ASSET(MoveInstanceSkill, BaseSkill);
ASSET(RotateInstanceSkill, BaseSkill);
ASSET(CopyActivationPositionSkill, BaseSkill);

namespace {

// The creating skills set this state before they instantiate, so a further execution with the same
// record makes no second object.
constexpr std::uint8_t instanceCreated = 1;

// With these defaults a template without a particle system, or no template at all, ends the skill
// in its first frame.
struct ParticleEffectActivation : SkillActivation {
  Ref<engine::ParticleSystem> particleSystem;
  float particleSystemDuration = 0;
  float elapsed = 0;
};

// These return null if `record` is null or does not hold this data.
ISkillData_ActivationPosition* placeIn(SkillActivationBase* record) {
  return record ? record->as<ISkillData_ActivationPosition>() : nullptr;
}

// A record can exist while its Instance is still null, for example before the copy is created.
// Callers cover both cases with one null check.
Ref<Transform> instanceIn(SkillActivationBase* record) {
  const auto* const data = record ? record->as<ISkillData_Instance>() : nullptr;
  return data ? data->Instance : nullptr;
}

Ref<Transform> parentIn(SkillActivationBase* record) {
  const auto* const data = record ? record->as<ISkillData_Parent>() : nullptr;
  return data ? data->Parent : nullptr;
}

// The executer is dereferenced without a check, so the group must still have one when a skill
// runs.
Ref<Transform> executerOf(const SkillGroupActivation& group) {
  return group.itemAssetActivations.skillExecuter->transform();
}

// Logs an error if there is no template.
bool hasTemplate(Ref<engine::SceneObject> source, const SkillGroupActivation& group, int skillIndex) {
  if (!source) Log::WriteError(group.GetDebugString(skillIndex) + " EffectTemplate null");
  return static_cast<bool>(source);
}

// Clearing the reference makes a second call do nothing and keeps other skills from finding the
// destroyed object. The state stays as it is, so the record does not create another copy.
void destroyInstance(ISkillData_Instance* record) {
  if (!record || !record->Instance) return;
  Tools::Destroy(&record->Instance->object());
  record->Instance = {};
}

}  // namespace

// --- CreateInstanceSkill

std::unique_ptr<SkillActivationBase> CreateInstanceSkill::CreateActivation(SkillGroupActivation&, int) {
  return std::make_unique<SkillActivationInstancePosition>();
}

SkillStatus CreateInstanceSkill::DoExecution(SkillGroupActivation& group, int skillIndex) {
  const auto* const place = placeIn(group.FindSkillActivation(SkillDataRequired(), skillIndex, true));
  if (!place) return SkillStatus::Done;
  // CreateActivation returns a record in every case for this skill, so the result needs no null
  // check. The activation position is copied before the template is tested: later skills find it
  // here even if there is nothing to instantiate.
  auto& record = *group.recordOf<SkillActivationInstancePosition>(skillIndex);
  *placeIn(&record) = *place;
  if (record.State() == instanceCreated || !hasTemplate(EffectTemplate, group, skillIndex)) return SkillStatus::Done;

  record.SetState(instanceCreated);
  const engine::Placement placement{place->activationPos, Quaternion::look(place->activationForward)};
  record.Instance = engine::instantiate(EffectTemplate, placement)->transform();
  // The parent is optional, unlike the activation position. If there is none, the executer takes
  // its place and the skill goes on.
  const Ref<Transform> parent = parentIn(group.FindSkillActivation(SkillData::Parent, skillIndex, false));
  record.Instance->setParent(parent ? parent : executerOf(group));
  return SkillStatus::Done;
}

void CreateInstanceSkill::SkillExecutionEnded(SkillGroupActivation& group, int skillIndex) {
  destroyInstance(group.recordOf<SkillActivationInstancePosition>(skillIndex));
}

// --- ParticleEffectSkill

std::unique_ptr<SkillActivationBase> ParticleEffectSkill::CreateActivation(SkillGroupActivation&, int) {
  return std::make_unique<ParticleEffectActivation>();
}

SkillStatus ParticleEffectSkill::DoExecution(SkillGroupActivation& group, int skillIndex) {
  auto& record = *group.recordOf<ParticleEffectActivation>(skillIndex);
  if (record.State() != instanceCreated && hasTemplate(EffectTemplate, group, skillIndex)) {
    record.SetState(instanceCreated);
    record.Instance = engine::instantiate(EffectTemplate)->transform();
    record.Instance->setParent(executerOf(group));
    // The duration of this one system decides how long the skill runs. The copy itself stays until
    // SkillExecutionEnded, even when the skill is done at once because no system was found.
    record.particleSystem = record.Instance->getComponentInChildren<engine::ParticleSystem>();
    if (record.particleSystem) record.particleSystemDuration = record.particleSystem->duration;
    if (const auto player = record.Instance->getComponent<EffectPlayer>()) player->setEnabled(false);
  }
  if (!record.particleSystem || record.elapsed >= record.particleSystemDuration) return SkillStatus::Done;
  record.elapsed += MainBase::deltaTime;
  return SkillStatus::YieldFrame;
}

void ParticleEffectSkill::SkillExecutionEnded(SkillGroupActivation& group, int skillIndex) {
  destroyInstance(group.recordOf<ParticleEffectActivation>(skillIndex));
}

// --- MoveInstanceSkill

SkillStatus MoveInstanceSkill::DoExecution(SkillGroupActivation& group, int skillIndex) {
  // Both flags go into one search, and the position and the instance are then read from the same
  // record.
  SkillActivationBase* const data = group.FindSkillActivation(SkillDataRequired(), skillIndex, true);
  const auto* const place = placeIn(data);
  const Ref<Transform> instance = instanceIn(data);
  if (!place || !instance) return SkillStatus::Done;
  if (moveType != MoveType::Forward && moveType != MoveType::ForwardInstance) {
    Log::WriteError("Unhandled case " + Tools::numberAndName(moveType));
    return SkillStatus::Done;
  }
  // The vector is read again in each frame, so the path bends if the activation or the instance is
  // turned meanwhile.
  const Vector3 forward = moveType == MoveType::Forward ? place->activationForward : instance->forward();
  instance->setPosition(instance->position() + forward * (speed * MainBase::deltaTime));
  // Comparing squares avoids a square root. The test comes after the step, so the last step can
  // end beyond the limit. With speed 10, frames of 0.5 seconds and a forward vector of length 1, a
  // step is 5 metres; from the activation position the 20th reaches 100, and 10000 < 10000 is
  // false, so the skill is done.
  const bool isNear = (instance->position() - place->activationPos).lengthSquared() < maxDistance * maxDistance;
  return isNear ? SkillStatus::YieldFrame : SkillStatus::Done;
}

// --- RotateInstanceSkill

SkillData RotateInstanceSkill::SkillDataRequired() const {
  // The answer also selects the branch in DoExecution: Instance turns the object,
  // ActivationPosition turns the stored direction. A value outside the enum falls through to None,
  // and the skill ends without a change.
  switch (rotateType) {
    case RotateType::SetLocalRotationInstance:
    case RotateType::SetWorldRotationInstance:
    case RotateType::LinearInstanceLocal:
    case RotateType::SineWaveInstanceLocal: return SkillData::Instance;
    case RotateType::SetRotation:
    case RotateType::Linear:
    case RotateType::SineWave: return SkillData::ActivationPosition;
  }
  return SkillData::None;
}

std::unique_ptr<SkillActivationBase> RotateInstanceSkill::CreateActivation(SkillGroupActivation&, int) {
  // DoExecution takes a missing record as the sign to turn at once. This also keeps its divisions
  // by the duration away from 0.
  if (duration <= 0) return nullptr;
  return std::make_unique<WaitSkill::WaitSkillActivation>();
}

// The linear types multiply onto `from`, so their turns add up over the frames: angle 45 with
// share 0.4 turns by 18. The Set types ignore both arguments and give the same rotation in each
// frame, so they reach their result in the first one.
Quaternion RotateInstanceSkill::turned(const Quaternion& from, std::optional<float> share) const {
  const Quaternion whole = Quaternion::aroundAxis(axis, angle);
  switch (rotateType) {
    case RotateType::LinearInstanceLocal:
    case RotateType::Linear: return from * Quaternion::aroundAxis(axis, share.value_or(1) * angle);
    case RotateType::SineWaveInstanceLocal:
    case RotateType::SineWave: return share ? from : from * whole;
    default: return whole;
  }
}

SkillStatus RotateInstanceSkill::DoExecution(SkillGroupActivation& group, int skillIndex) {
  const SkillData required = SkillDataRequired();
  if (required == SkillData::None) return SkillStatus::Done;
  SkillActivationBase* const data = group.FindSkillActivation(required, skillIndex, true);
  // At most one of the two is set, since a rotate type requires either an instance or an
  // activation position.
  const Ref<Transform> instance = required == SkillData::Instance ? instanceIn(data) : nullptr;
  auto* const place = required == SkillData::ActivationPosition ? placeIn(data) : nullptr;
  if (!instance && !place) return SkillStatus::Done;

  auto* const clock = group.recordOf<WaitSkill::WaitSkillActivation>(skillIndex);
  std::optional<float> share;
  if (clock) {
    // The share is the difference of two clamped fractions, so all shares add up to 1 however long
    // the frames are. With duration 0.5 and frames of 0.2 seconds they are 0.4, 0.4 and 0.2, which
    // turns an angle of 45 by 18, 18 and 9. Without the clamp the last frame would turn too far.
    const float before = std::min(1.0f, clock->elapsed / duration);
    clock->elapsed += MainBase::deltaTime;
    share = std::min(1.0f, clock->elapsed / duration) - before;
  }
  if (instance) {
    instance->setLocalRotation(turned(instance->localRotation(), share));
  } else {
    // SetRotation starts from the fixed forward vector, so its result does not depend on the old
    // direction and repeating it changes nothing. The other types turn what the previous frame
    // left in the record.
    const Vector3 from = rotateType == RotateType::SetRotation ? Vector3::forward : place->activationForward;
    place->activationForward = turned({}, share) * from;
  }
  return clock && clock->elapsed < duration ? SkillStatus::YieldFrame : SkillStatus::Done;
}

// --- CopyActivationPositionSkill

SkillData CopyActivationPositionSkill::SkillDataRequired() const {
  // A target that is only written to is not part of this, because copy() looks it up separately.
  // With modifyOriginal and both copy flags off, provideCopy needs just the activation position
  // and makes a plain copy.
  const bool needsInstance = modifyOriginal || copyPositionFromInstance || copyForwardFromInstance;
  return (modifyOriginal || provideCopy ? SkillData::ActivationPosition : SkillData::None) |
         (needsInstance ? SkillData::Instance : SkillData::None);
}

std::unique_ptr<SkillActivationBase> CopyActivationPositionSkill::CreateActivation(SkillGroupActivation&, int) {
  // Without a copy to provide there is no record, so copy() asks for its own one only if
  // provideCopy is set.
  if (!provideCopy) return nullptr;
  return std::make_unique<SkillActivationInstancePosition>();
}

SkillStatus CopyActivationPositionSkill::DoExecution(SkillGroupActivation& group, int skillIndex) {
  copy(group, skillIndex);
  return SkillStatus::Done;
}

void CopyActivationPositionSkill::copy(SkillGroupActivation& group, int skillIndex) const {
  SkillGroupActivation* const sourceGroup = findSourceFromCaller ? group.CallerSkillGroup() : &group;
  SkillGroupActivation* const targetGroup = findTargetFromCaller ? group.CallerSkillGroup() : &group;
  if (!sourceGroup || !targetGroup) return Log::WriteError("No caller group");
  const auto findIn = [&](SkillGroupActivation* where, SkillData flags) {
    // In its own group the search starts from this skill's index, in the calling group from the
    // index that group holds itself.
    return where->FindSkillActivation(flags, where == &group ? skillIndex : where->skillIndex, true);
  };
  SkillActivationBase* const source = findIn(sourceGroup, SkillDataRequired());
  // Source and target are the same record here, so it must hold both an activation position and an
  // instance. If not, the skill stops before it writes a copy.
  if (modifyOriginal && !copyFromInstance(source, source)) return;

  if (!provideCopy) {
    // Within one group the source record is also the target. Another group is searched for an
    // activation position only, since the instance still comes from the source.
    copyFromInstance(source, targetGroup == sourceGroup ? source : findIn(targetGroup, SkillData::ActivationPosition));
  } else if (const auto* const place = placeIn(source)) {
    auto* const own = group.recordOf<SkillActivationInstancePosition>(skillIndex);
    // The whole activation position is copied first and then overwritten from the instance, so a
    // vector whose copy flag is off keeps the source's value. The instance is checked before the
    // first write, so that a missing one leaves the own record unchanged.
    const bool fromInstance = SkillDataRequired() != SkillData::ActivationPosition;
    if (fromInstance && !instanceIn(source)) return;
    *placeIn(own) = *place;
    if (fromInstance) copyFromInstance(source, own);
  }
}

// Both records must hold their data even if both copy flags are off; the call then changes nothing
// and returns true. Either argument may be null.
bool CopyActivationPositionSkill::copyFromInstance(SkillActivationBase* from, SkillActivationBase* to) const {
  auto* const place = placeIn(to);
  const Ref<Transform> instance = instanceIn(from);
  if (!place || !instance) {
    Log::WriteError(from && place ? "instance null" : "no data found");
    return false;
  }
  if (copyForwardFromInstance) place->activationForward = instance->forward();
  if (copyPositionFromInstance) place->activationPos = instance->position();
  return true;
}

}  // namespace Quennet::Skills
