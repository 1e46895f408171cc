/*
 * Aims the object at the target's position; without a target its rotation stays.
 */
#include "game/presentation/followers/CenterOnTarget.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"

COMPONENT(CenterOnTarget, engine::Behaviour);

void CenterOnTarget::onLateFrame() {
  if (Target) transform().lookAt(Target->position());
}
