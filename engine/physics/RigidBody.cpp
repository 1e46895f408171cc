#include "engine/physics/RigidBody.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"

namespace engine {

COMPONENT(RigidBody, Behaviour);

void RigidBody::addForce(const Vector3& force) {
  if (mass > 0) velocity += force * (Time::physicsStep() / mass);
}

// Moves by the mean velocity of the frame, so that the path is the same at every frame rate.
void RigidBody::onFrame() {
  const float seconds = Time::frameTime();
  const Vector3 before = velocity;
  if (useGravity) velocity += gravity * seconds;
  transform().setPosition(transform().position() + (before + velocity) * (seconds / 2));
}

Collision Collision::between(const Transform& own, const Transform& other) {
  const auto velocityOf = [](const Transform& transform) {
    const Ref<RigidBody> body = transform.getComponent<RigidBody>();
    return body ? body->velocity : Vector3::zero;
  };
  return {other, velocityOf(other) - velocityOf(own)};
}

}  // namespace engine
