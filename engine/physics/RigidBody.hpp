#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

namespace engine {

class Transform;

// A point mass that carries its object along. It does not turn, and nothing stops it: whoever hears of a contact in
// onTrigger decides what follows.
class RigidBody : public Behaviour {
public:
  static constexpr Vector3 gravity{0, -9.81f, 0};

  float mass = 1;    // kilograms, above 0
  Vector3 velocity;  // in the world, metres a second
  bool useGravity = true;

  // Newtons in the world, for the length of one physics step.
  void addForce(const Vector3& force);

  void onFrame() override;

  FIELDS(mass, velocity, useGravity)
};

// One object has run into another.
struct Collision {
  // An object without a body stands still.
  static Collision between(const Transform& own, const Transform& other);

  Ref<Transform> transform;  // of the other one
  Vector3 relativeVelocity;  // of the other one, as the own one sees it
};

}  // namespace engine
