/*
 * Registers the gizmo components as behaviours; they have data, but no code that runs.
 */
#include "game/devtools/layout/Gizmos.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Mesh.hpp"

namespace Quennet::Base {

COMPONENT(CircleGizmo, engine::Behaviour);
COMPONENT(MeshGizmo, engine::Behaviour);
COMPONENT(MeshNormalGizmo, engine::Behaviour);
COMPONENT(PhysicsTestGizmo, engine::Behaviour);

}  // namespace Quennet::Base
