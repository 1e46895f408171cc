/*
 * Copies the target's position for the chosen axes and keeps its own coordinate for the others.
 * Without a target the object stays put.
 */
#include "game/presentation/characters/SimpleTargetFollower.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"

COMPONENT(SimpleTargetFollower, engine::Behaviour);

void SimpleTargetFollower::onLateFrame() {
  if (!Target) return;
  const engine::Vector3 own = transform().position(), target = Target->position();
  transform().setPosition({FollowX ? target.x : own.x, FollowY ? target.y : own.y, FollowZ ? target.z : own.z});
}
