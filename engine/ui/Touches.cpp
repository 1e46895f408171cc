#include "engine/ui/Touches.hpp"

#include "engine/ui/DeviceInput.hpp"

#include <algorithm>
#include <utility>

namespace engine {
namespace {

struct DeviceState {
  std::vector<TouchEvent> current;
  std::vector<TouchEvent> arrived;  // in the order of the device
  std::uint32_t keysDown = 0, keysUp = 0, keysHeld = 0;
  std::uint32_t keysDownArrived = 0, keysUpArrived = 0, keysHeldArrived = 0;
  WheelEvent wheel, wheelArrived;
  std::string text, textArrived;
} state;

bool isOver(const TouchEvent& touch) { return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled; }

// Adds an event to this frame. Returns false if it must wait, because the finger already has one in this frame that
// must not be lost.
bool take(const TouchEvent& event) {
  const auto found = std::find_if(
      state.current.begin(), state.current.end(), [&](auto& touch) { return touch.finger == event.finger; });
  if (found == state.current.end()) {
    if (event.phase == TouchPhase::Began) state.current.push_back(event);
    return true;  // a finger that never came down has no events
  }
  if (found->phase == TouchPhase::Began || isOver(*found)) return false;
  if (event.phase == TouchPhase::Began) {  // the event that should have ended the last touch was lost
    found->phase = TouchPhase::Canceled;
    return false;
  }
  if (event.phase == TouchPhase::Stationary) return true;
  if (event.phase == TouchPhase::Moved && event.position == found->position) return true;
  *found = event;
  return true;
}

void takeTouches() {
  std::erase_if(state.current, isOver);
  for (TouchEvent& touch : state.current) touch.phase = TouchPhase::Stationary;

  std::size_t kept = 0;
  for (const TouchEvent event : state.arrived) {
    // An event also waits if an earlier one of the same finger waits.
    const bool mustWait = std::any_of(state.arrived.begin(),
        state.arrived.begin() + static_cast<std::ptrdiff_t>(kept),
        [&](const TouchEvent& waiting) { return waiting.finger == event.finger; });
    if (mustWait || !take(event)) state.arrived[kept++] = event;
  }
  state.arrived.resize(kept);
}

std::uint32_t bit(Key key) { return 1u << toInt(key); }

}  // namespace

const std::vector<TouchEvent>& touches() { return state.current; }
const WheelEvent& mouseWheel() { return state.wheel; }
bool backKeyWentDown() { return keyWentDown(Key::Escape); }
bool keyWentDown(Key key) { return state.keysDown & bit(key); }
bool keyWentUp(Key key) { return state.keysUp & bit(key); }
bool keyIsDown(Key key) { return state.keysHeld & bit(key); }
const std::string& typedText() { return state.text; }

namespace device {

void addTouch(const TouchEvent& touch) { state.arrived.push_back(touch); }
void addWheel(const WheelEvent& wheel) {
  state.wheelArrived = {state.wheelArrived.notches + wheel.notches, wheel.position};
}
void addKey(Key key, bool down) {
  (down ? state.keysDownArrived : state.keysUpArrived) |= bit(key);
  state.keysHeldArrived = down ? state.keysHeldArrived | bit(key) : state.keysHeldArrived & ~bit(key);
}
void addText(std::string_view text) { state.textArrived += text; }

void cancelTouches() {
  // Also cancels touches that no frame has seen yet. If a finger has ended already, the second end is dropped.
  std::vector<TouchEvent> down = state.current;
  for (const TouchEvent& touch : state.arrived)
    if (touch.phase == TouchPhase::Began) down.push_back(touch);
  for (const TouchEvent& touch : down)
    if (!isOver(touch)) state.arrived.push_back({TouchPhase::Canceled, touch.position, touch.finger});
}

void beginFrame() {
  takeTouches();
  state.wheel = std::exchange(state.wheelArrived, {});
  state.keysDown = std::exchange(state.keysDownArrived, 0);
  state.keysUp = std::exchange(state.keysUpArrived, 0);
  state.keysHeld = state.keysHeldArrived;
  state.text.swap(state.textArrived);
  state.textArrived.clear();
}

}  // namespace device
}  // namespace engine
