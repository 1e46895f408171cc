#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/ui/Image.hpp"

#include <vector>

// Small components that templates place, and that work by themselves.

// Keeps the upper edge of its rectangle below the notch.
class SafeArea : public engine::Behaviour {
public:
  void onStart() override;
};

// Faces the same way as the main camera.
class UILookAt : public engine::Behaviour {
public:
  void onLateFrame() override;

private:
  engine::Ref<engine::Transform> cameraTransform;
};

// Is not mirrored by a parent that is mirrored at its start.
class AdaptToParentScale : public engine::Behaviour {
public:
  bool adaptX = false;
  bool adaptY = false;
  FIELDS(adaptX, adaptY)

  void onStart() override;
};

// Lets the events of a clip switch objects on.
class ActivateObjectByAnimationEvent : public engine::Behaviour {
public:
  std::vector<engine::Ref<engine::SceneObject>> effect;
  FIELDS(effect)

  void ActivateEffect(std::int32_t index);
};

// An image that shows only where the mask above it is not.
class InvertMaskImage : public engine::Image {
public:
  void onCreate() override;
};

// Eases towards a place in the world, and turns to face it.
class MoveObjectToPosition : public engine::Behaviour {
public:
  float speed = 1;
  FIELDS(speed)

  void setNewTarget(const engine::Vector3& position) { targetPos = position; }

  void onCreate() override;
  void onFrame() override;

private:
  engine::Vector3 targetPos;
};
