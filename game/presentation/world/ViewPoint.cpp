/*
 * Publishes the object's position as a global shader vector late in the frame, with z moved 0.01
 * ahead and w zero.
 */
#include "game/presentation/world/ViewPoint.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Graphics.hpp"
#include "engine/scene/Transform.hpp"

COMPONENT(ViewPoint, engine::Behaviour);

void ViewPoint::onLateFrame() {
  constexpr float ahead = 0.01f;
  const engine::Vector3 position = transform().position();
  engine::Graphics::setGlobalVector(
      engine::Graphics::propertyId("_ViewPoint"), {position.x, position.y, position.z + ahead, 0});
}
