#pragma once

#include "engine/ui/PointerEvent.hpp"
#include "engine/ui/Touches.hpp"

#include <cstdint>
#include <optional>
#include <vector>

namespace engine {
class Transform;
}

namespace Quennet::Input {

struct TouchInfo;

// A handler that gets all events of a finger, instead of InputActions.
using DClickHandler = void (*)(TouchInfo& touch, engine::TouchPhase phase);
// Ignores all further events of a finger.
inline void ignoreTouch(TouchInfo&, engine::TouchPhase) {}

// The movement of a finger on the screen. Positions are in pixels, with y upwards. Times are in unscaled seconds.
// "last" means the event before the present one.
struct TouchInfoBase {
  enum Flag : std::int32_t {
    Flag_HandledThisFrame = 2,
    Flag_PressingGraphicsComponentBegan = 4,  // the touch began on an element of a screen
    Flag_PressingGraphicsComponentEnd = 8,    // the touch ended on an element of a screen
    Flag_UsedOnGesture = 16,                  // the finger is one of a pair for a gesture
  };

  static constexpr std::int32_t badFingerId = -1;  // marks a free slot

  std::int32_t touchId = badFingerId;  // id of the finger
  bool isUsed() const { return touchId != badFingerId; }
  engine::TouchPhase currentPhase = engine::TouchPhase::Canceled;
  std::int32_t CustomFlags = 0;

  engine::Ref<engine::Transform> targetBegan;  // the object that was pressed
  engine::Ref<engine::Transform> targetMoved;  // the object under the finger
  engine::Ref<engine::Transform> targetEnded;  // the object on which the touch ended

  double timeBegan = 0, timeCurrent = 0, timeLast = 0;
  engine::Vector2 currentPos, lastPos, startPos;
  engine::Vector3 currentWorldPos, lastWorldPos, startWorldPos;  // NaN if the finger does not point at the world

  // Created when the screens are first searched for an element.
  std::optional<engine::PointerEvent> pointerEventData;
  // One event for each further element that gets the same press.
  std::vector<engine::PointerEvent> extraPointerEventDatas;
  DClickHandler clickHandlerDel = nullptr;

  void SetFlag(std::int32_t flag, bool on = true) { CustomFlags = on ? CustomFlags | flag : CustomFlags & ~flag; }
  void ClearFlag(std::int32_t flag) { SetFlag(flag, false); }
  bool CheckFlag(std::int32_t flag) const { return (CustomFlags & flag) == flag; }

  float MovedPixelsTotal() const { return (currentPos - startPos).length(); }
  engine::Vector2 MovedPixelsLast() const { return currentPos - lastPos; }
  double TimeSinceBegan() const { return timeCurrent - timeBegan; }
};

struct TouchInfo : TouchInfoBase {
  enum Flag : std::int32_t {
    Flag_FirstSwipeCheckDone = 1024,  // the time is over in which the touch can become a hold
    Flag_InputHolding = 2048,         // the runner is holding because of this touch
  };

  double TimeCooldown = 0;              // the touch makes no swipe before this time
  engine::Vector2 AccumulatedMovement;  // in centimetres, for recognising swipes

  // Frees the slot.
  void Reset();
  // Returns false if the touch has no handler.
  bool CallClickHandlerOverrideDelegate(engine::TouchPhase phase);
};

// A fixed number of slots for fingers. Pointers to slots stay valid.
class ObjectDragListBase {
public:
  static constexpr std::int32_t badFingerId = TouchInfo::badFingerId;
  static constexpr std::int32_t fingerIdMouse = -2;  // for simulated clicks

  explicit ObjectDragListBase(std::int32_t maxTouchCount) : dragList(static_cast<std::size_t>(maxTouchCount)) {}

  // Returns null if all slots are in use.
  TouchInfo* SetNewTouch(engine::Ref<engine::Transform> target,
      std::int32_t fingerId,
      engine::Vector2 startPos,
      const engine::Vector3& worldPos,
      double time);
  TouchInfo* FindWithId(std::int32_t fingerId);
  // Returns false if there is no such finger.
  bool RemoveTouch(std::int32_t fingerId);
  bool hasRoom() const { return numTouches < static_cast<std::int32_t>(dragList.size()); }
  std::int32_t NumTouchesTracked() const { return numTouches; }
  std::int32_t NumObjectsBeingDragged() const;

  std::int32_t numTouches = 0;
  std::vector<TouchInfo> dragList;

  // For counting repeated clicks.
  engine::Ref<engine::SceneObject> LastSelectedSceneObject;
  double TimeLastSelectSceneObject = 0;
  std::int32_t ClickCountLastSelectedSceneObject = 0;
};
using ObjectDragList = ObjectDragListBase;

}  // namespace Quennet::Input
