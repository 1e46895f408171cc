#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Ref.hpp"

namespace engine {
class Transform;
struct Collision;
}  // namespace engine

// Helpers for what has a rigid body. Main thread.
namespace Tools {

// The speed of the meeting times the mass of what was hit is above the limit; never for what has no body.
bool IsCollisionDamagingBasedOnSpeedAndMass(const engine::Collision& collision, float limit);
// Pushes the spine, and mostly one of its first two children a little across that, as seen from `transform`.
void randomRagdollForce(
    engine::Ref<engine::Transform> spine, engine::Ref<engine::Transform> transform, const engine::Vector3& impact);

}  // namespace Tools
