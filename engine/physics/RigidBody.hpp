#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

namespace engine {

class Transform;

// Moves its object like a point mass. It does not rotate, and nothing stops it: the code that handles onTrigger decides
// what a contact does.
class RigidBody : public Behaviour {
public:
  static constexpr Vector3 gravity{0, -9.81f, 0};

  float mass = 1;    // kilograms, above 0
  Vector3 velocity;  // in the world, metres a second
  bool useGravity = true;

  // Applies a force in newtons, along the world's axes, for the length of one physics step.
  void addForce(const Vector3& force);

  void onFrame() override;

  FIELDS(mass, velocity, useGravity)
};

// A contact of one object with another.
struct Collision {
  // An object without a RigidBody counts as standing still.
  static Collision between(const Transform& own, const Transform& other);

  Ref<Transform> transform;  // of the other object
  Vector3 relativeVelocity;  // velocity of `other` minus that of `own`
};

}  // namespace engine
