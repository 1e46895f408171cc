/*
 * Keeps the state of each finger in a fixed set of slots. A slot is free while its id is
 * badFingerId: a new touch takes the first such slot, and removing the touch resets the slot,
 * which restores that id. numTouches changes together with the slots, so a used slot must be freed
 * through RemoveTouch and not by a direct Reset.
 */
#include "game/framework/input/TouchInfo.hpp"

#include "engine/scene/Transform.hpp"

#include <algorithm>
#include <utility>

namespace Quennet::Input {

void TouchInfo::Reset() {
  std::vector<engine::PointerEvent> keptMemory = std::move(extraPointerEventDatas);
  // clear() keeps the capacity, so the next touch in this slot can reuse the memory.
  keptMemory.clear();
  *this = {};
  extraPointerEventDatas = std::move(keptMemory);
}

bool TouchInfo::CallClickHandlerOverrideDelegate(engine::TouchPhase phase) {
  if (!clickHandlerDel) return false;
  clickHandlerDel(*this, phase);
  return true;
}

TouchInfo* ObjectDragListBase::FindWithId(std::int32_t fingerId) {
  const auto found =
      std::find_if(dragList.begin(), dragList.end(), [&](const TouchInfo& touch) { return touch.touchId == fingerId; });
  return found == dragList.end() ? nullptr : &*found;
}

TouchInfo* ObjectDragListBase::SetNewTouch(engine::Ref<engine::Transform> target,
    std::int32_t fingerId,
    engine::Vector2 startPos,
    const engine::Vector3& worldPos,
    double time) {
  TouchInfo* const touch = FindWithId(badFingerId);
  if (!touch) return nullptr;
  touch->touchId = fingerId;
  touch->targetBegan = target;
  touch->currentPos = touch->lastPos = touch->startPos = startPos;
  touch->currentWorldPos = touch->lastWorldPos = touch->startWorldPos = worldPos;
  touch->timeBegan = touch->timeCurrent = touch->timeLast = time;
  ++numTouches;
  return touch;
}

bool ObjectDragListBase::RemoveTouch(std::int32_t fingerId) {
  bool removed = false;
  // Free slots carry badFingerId themselves. Without this check the loop would find the same reset
  // slot again and never end.
  while (TouchInfo* const touch = fingerId == badFingerId ? nullptr : FindWithId(fingerId)) {
    touch->Reset();
    --numTouches;
    removed = true;
  }
  return removed;
}

std::int32_t ObjectDragListBase::NumObjectsBeingDragged() const {
  return static_cast<std::int32_t>(std::count_if(
      dragList.begin(), dragList.end(), [](const TouchInfo& touch) { return touch.isUsed() && touch.targetBegan; }));
}

}  // namespace Quennet::Input
