/*
 * Puts the object on the trigger layer when the behaviour starts, unless it is already there.
 */
#include "game/level/objects/LevelTrigger.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "game/util/gameplay/Gval.hpp"

COMPONENT(LevelTrigger, engine::Behaviour);

void LevelTrigger::onStart() {
  if (object().layer() != Gval::layer_Trigger) object().setLayer(Gval::layer_Trigger);
}
