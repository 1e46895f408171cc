#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Ref.hpp"

#include <vector>

namespace engine {

class GraphicRaycaster;
class SceneObject;

// An object under a pointer.
struct PointerHit {
  Ref<SceneObject> object;
  Ref<GraphicRaycaster> raycaster;
  Vector2 position;

  explicit operator bool() const { return static_cast<bool>(object); }
};

// The state of one finger on the screens. The game's input code keeps it and sends it with the pointer callbacks.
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

  Ref<SceneObject> pressTarget;     // the object that handled the press
  Ref<SceneObject> rawPressTarget;  // the object under the press, whoever handled it
  Ref<SceneObject> dragTarget;
  Ref<SceneObject> entered;
  PointerHit raycast;

  bool isMoving() const { return delta.lengthSquared() > 0; }
  void use() { used = true; }
  // Only clears `used`. Everything else belongs to the code that sends the events.
  void reset() { used = false; }
};

}  // namespace engine
