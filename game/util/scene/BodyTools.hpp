#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Ref.hpp"

namespace engine {
class Transform;
struct Collision;
}  // namespace engine

// Helpers for objects with a rigid body. Main thread only.
namespace Tools {

// Returns true if the speed of the collision times the mass of the object that was hit is above `limit`. Returns false
// if that object has no rigid body.
bool IsCollisionDamagingBasedOnSpeedAndMass(const engine::Collision& collision, float limit);
// Applies `impact` to the spine, and mostly a smaller force across it to one of the spine's first two children. The
// axes of `transform` set the direction of that force.
void randomRagdollForce(
    engine::Ref<engine::Transform> spine, engine::Ref<engine::Transform> transform, const engine::Vector3& impact);

}  // namespace Tools
