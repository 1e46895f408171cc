/*
 * Keeps the marked area of a skill and, independently of it, a list of targets.
 * updateRadiousEffect only stores the position and radius and activates the marker; onFrame
 * applies them until resetValues sets the radius back to 0.
 */
#include "game/ui/widgets/InputEffects.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/ParticleSystem.hpp"
#include "engine/scene/Transform.hpp"

#include <algorithm>

COMPONENT(InputEffects, engine::Behaviour);

void InputEffects::InputEffectIcon::setPosition(const engine::Vector3& position) const {
  if (instance_inputeffectIcon) instance_inputeffectIcon->setPosition(position);
}

void InputEffects::updateRadiousEffect(const engine::Vector3& position, float radius) {
  InputEffectAreaRadiusComp->object().setActive(true);
  skillTargetingEffectAreaRadius = radius;
  targetPosition = position;
}

void InputEffects::resetValues() {
  skillTargetingEffectAreaRadius = 0;
  InputEffectAreaRadiusComp->object().setActive(false);
}

void InputEffects::onFrame() {
  // A radius of 0 is the idle state.
  if (skillTargetingEffectAreaRadius <= 0) return;
  const engine::Ref<engine::Transform> outer = InputEffectAreaRadiusComp->child(0);
  // The particle size is a diameter, so a radius of 3 becomes a start size of 6 for both nested
  // rings.
  for (const engine::Ref<engine::Transform> ring : {outer, outer->child(0)})
    ring->getComponent<engine::ParticleSystem>()->startSize = 2 * skillTargetingEffectAreaRadius;
  // The height is fixed just above zero, whatever the height of the target position.
  InputEffectAreaRadiusComp->setPosition({targetPosition.x, 0.1f, targetPosition.z});
}

void InputEffects::showInputEffectIcon(engine::Ref<engine::Transform> target, INPUTEFFECTICONTYPE) {
  // Entries are compared by target alone, so repeated calls for one target do not lengthen the
  // list.
  if (std::ranges::find(instakillsList, target, &InputEffectIcon::target) == instakillsList.end())
    instakillsList.push_back({target, {}});
}

void InputEffects::destroyInstakillsInfo() {
  // Entries may have no icon, and these are only dropped from the list.
  for (const InputEffectIcon& entry : instakillsList)
    if (entry.instance_inputeffectIcon) engine::destroy(&entry.instance_inputeffectIcon->object());
  instakillsList.clear();
}
