#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/ui/Image.hpp"

#include <vector>

// Small components for use in templates, which need no code that controls them.

// Keeps the upper edge of its rectangle below the notch.
class SafeArea : public engine::Behaviour {
public:
  void onStart() override;
};

// Turns its object in the direction in which the main camera looks.
class UILookAt : public engine::Behaviour {
public:
  void onLateFrame() override;

private:
  engine::Ref<engine::Transform> cameraTransform;
};

// Prevents that a parent with a negative scale mirrors this object. The parent's scale is read only at the start.
class AdaptToParentScale : public engine::Behaviour {
public:
  bool adaptX = false;
  bool adaptY = false;
  FIELDS(adaptX, adaptY)

  void onStart() override;
};

// Lets the events of an animation clip activate objects.
class ActivateObjectByAnimationEvent : public engine::Behaviour {
public:
  std::vector<engine::Ref<engine::SceneObject>> effect;
  FIELDS(effect)

  void ActivateEffect(std::int32_t index);
};

// An image that is visible only outside the mask above it.
class InvertMaskImage : public engine::Image {
public:
  void onCreate() override;
};

// Moves smoothly to a position in the world, and turns towards it.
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
