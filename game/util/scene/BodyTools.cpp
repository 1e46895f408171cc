/*
 * Compares the speed of a collision times a mass with a limit, and passes an impact on to a
 * ragdoll with some random variation.
 */
#include "game/util/scene/BodyTools.hpp"

#include "engine/base/Random.hpp"
#include "engine/physics/RigidBody.hpp"
#include "engine/scene/Transform.hpp"

using engine::Ref;
using engine::RigidBody;
using engine::Transform;
using engine::Vector3;

namespace Tools {

bool IsCollisionDamagingBasedOnSpeedAndMass(const engine::Collision& collision, float limit) {
  const Ref<RigidBody> body = collision.transform->getComponent<RigidBody>();
  return body && collision.relativeVelocity.length() * body->mass > limit;
}

void randomRagdollForce(Ref<Transform> spine, Ref<Transform> transform, const Vector3& impact) {
  spine->getComponent<RigidBody>()->addForce(impact);
  if (spine->childCount() < 2) return;

  const Vector3 directions[] = {-transform->forward(), transform->forward(), -transform->right(), transform->right()};
  // Draws 0 to 3 pick a direction, and 4 adds no second force. Even draws push child 0 and odd
  // ones child 1, so 3 crosses the right axis with the impact and pushes child 1.
  const int drawn = engine::Random::range(0, 5);
  const float share = engine::Random::range(10.0f, 30.0f) / 100;
  if (drawn == 4) return;
  if (const Ref<RigidBody> limb = spine->child(drawn % 2)->getComponent<RigidBody>())
    limb->addForce(directions[drawn].cross(impact) * share);
}

}  // namespace Tools
