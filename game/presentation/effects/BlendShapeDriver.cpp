/*
 * Turns a position coordinate or the rotation angle of a bone into a blend shape weight, anew in
 * each frame.
 */
#include "game/presentation/effects/BlendShapeDriver.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/SkinnedMeshRenderer.hpp"
#include "engine/scene/Transform.hpp"

COMPONENT(BlendShapeDriver, engine::Behaviour);

static float drivingValue(const engine::Transform& bone, BlendShapeDriver::DriveMode mode) {
  using enum BlendShapeDriver::DriveMode;
  switch (mode) {
    case LocalPositionZ: return bone.localPosition().z;
    case LocalPositionY: return bone.localPosition().y;
    case LocalPositionX: return bone.localPosition().x;
    default: return engine::angleBetween(bone.localRotation(), {});
  }
}

void BlendShapeDriver::onFrame() {
  const auto renderer = getComponent<engine::SkinnedMeshRenderer>();
  // Equal limits would divide by zero below.
  if (!renderer || !bone || minValue == maxValue) return;
  // With limits of 0.2 and 0.6, a value of 0.3 gives 25. A `minValue` above `maxValue` reverses
  // the direction.
  renderer->setBlendShapeWeight(shapeIndex, (drivingValue(*bone, driveMode) - minValue) / (maxValue - minValue) * 100);
}
