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

// Takes all that a finger does in place of the gestures.
using DClickHandler = void (*)(TouchInfo& touch, engine::TouchPhase phase);
// For a finger that shall do nothing more.
inline void ignoreTouch(TouchInfo&, engine::TouchPhase) {}

// A finger on its way over the screen. Screen positions are pixels with y up, times are seconds of real time; "last"
// is the event before the one that is being handled.
struct TouchInfoBase {
  enum Flag : std::int32_t {
    Flag_HandledThisFrame = 2,
    Flag_PressingGraphicsComponentBegan = 4,  // it came down on a screen's element
    Flag_PressingGraphicsComponentEnd = 8,    // it was lifted from one
    Flag_UsedOnGesture = 16,                  // it is one of two fingers that belong together
  };

  static constexpr std::int32_t badFingerId = -1;  // of a free slot

  std::int32_t touchId = badFingerId;  // the finger's
  bool isUsed() const { return touchId != badFingerId; }
  engine::TouchPhase currentPhase = engine::TouchPhase::Canceled;
  std::int32_t CustomFlags = 0;

  engine::Ref<engine::Transform> targetBegan;  // what was pressed
  engine::Ref<engine::Transform> targetMoved;  // what lies under it
  engine::Ref<engine::Transform> targetEnded;  // what it was lifted from

  double timeBegan = 0, timeCurrent = 0, timeLast = 0;
  engine::Vector2 currentPos, lastPos, startPos;
  engine::Vector3 currentWorldPos, lastWorldPos, startWorldPos;  // not-a-number where the world was not hit

  // Made when the screens are first asked.
  std::optional<engine::PointerEvent> pointerEventData;
  // One for each further element that the same press reaches.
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
    Flag_FirstSwipeCheckDone = 1024,  // the time in which it may become a hold is over
    Flag_InputHolding = 2048,         // the runner holds because of it
  };

  double TimeCooldown = 0;              // until then it makes no swipe
  engine::Vector2 AccumulatedMovement;  // centimetres that may become a swipe

  // Frees the slot.
  void Reset();
  // False when there is none.
  bool CallClickHandlerOverrideDelegate(engine::TouchPhase phase);
};

// A fixed number of slots for fingers; they don't move while others come and go.
class ObjectDragListBase {
public:
  static constexpr std::int32_t badFingerId = TouchInfo::badFingerId;
  static constexpr std::int32_t fingerIdMouse = -2;  // of clicks that no finger makes

  explicit ObjectDragListBase(std::int32_t maxTouchCount) : dragList(static_cast<std::size_t>(maxTouchCount)) {}

  // None when all slots are taken.
  TouchInfo* SetNewTouch(engine::Ref<engine::Transform> target,
      std::int32_t fingerId,
      engine::Vector2 startPos,
      const engine::Vector3& worldPos,
      double time);
  TouchInfo* FindWithId(std::int32_t fingerId);
  // False when there was none.
  bool RemoveTouch(std::int32_t fingerId);
  bool hasRoom() const { return numTouches < static_cast<std::int32_t>(dragList.size()); }
  std::int32_t NumTouchesTracked() const { return numTouches; }
  std::int32_t NumObjectsBeingDragged() const;

  std::int32_t numTouches = 0;
  std::vector<TouchInfo> dragList;

  // For counting repeated presses.
  engine::Ref<engine::SceneObject> LastSelectedSceneObject;
  double TimeLastSelectSceneObject = 0;
  std::int32_t ClickCountLastSelectedSceneObject = 0;
};
using ObjectDragList = ObjectDragListBase;

}  // namespace Quennet::Input
