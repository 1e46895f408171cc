#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Ref.hpp"

#include <vector>

namespace engine {

class GraphicRaycaster;
class SceneObject;

// What lies under a pointer.
struct PointerHit {
  Ref<SceneObject> object;
  Ref<GraphicRaycaster> raycaster;
  Vector2 position;

  explicit operator bool() const { return static_cast<bool>(object); }
};

// One finger's way through the screens, kept by who plays the pointer protocol.
struct PointerEvent {
  enum class Button : std::uint8_t { Left, Right, Middle };

  int pointerId = -1;
  Vector2 position;  // pixels, y up
  Vector2 pressPosition;
  Vector2 delta;
  Button button = Button::Left;
  bool clickPossible = false;
  int clickCount = 0;
  bool dragging = false;
  bool used = false;

  Ref<SceneObject> pressTarget;     // took the press
  Ref<SceneObject> rawPressTarget;  // lay under it, whoever took it
  Ref<SceneObject> dragTarget;
  Ref<SceneObject> entered;
  PointerHit raycast;

  bool isMoving() const { return delta.lengthSquared() > 0; }
  void use() { used = true; }
  // Only makes it unused; the rest belongs to who plays the protocol.
  void reset() { used = false; }
};

}  // namespace engine
