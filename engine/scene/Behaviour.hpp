#pragma once

#include "engine/scene/Component.hpp"
#include "engine/time/RoutineHandle.hpp"

#include <cstdint>
#include <functional>

namespace engine {

class Camera;
class Collider;
class Routine;
struct PointerEvent;

// clang-format off
#define ENGINE_CALLBACKS(X) \
  X(onCreate) X(onEnable) X(onStart) X(onFrame) X(onLateFrame) X(onDisable) X(onDestroy) \
  X(onTrigger) X(onPause) X(onFocus) X(onQuit) X(onBeforeCull) X(onBeforeRender) X(onAfterRender) \
  X(onPointerDown) X(onPointerUp) X(onPointerClick) X(onPointerEnter) X(onPointerExit) \
  X(onInitializePotentialDrag) X(onBeginDrag) X(onDrag) X(onEndDrag) X(onDrop) \
  X(onSelect) X(onDeselect) X(onUpdateSelected)
// clang-format on

enum class Callback : std::uint8_t {
#define ENGINE_CALLBACK_NAME(name) name,
  ENGINE_CALLBACKS(ENGINE_CALLBACK_NAME)
#undef ENGINE_CALLBACK_NAME
};

// A component that the engine calls. Only classes that override a callback are called for it; overrides are public or
// protected. An exception that leaves a callback is logged, everything else goes on.
class Behaviour : public Component {
public:
  bool enabled() const { return enabled_; }
  // A disabled behaviour gets no frame callbacks; its routines go on.
  void setEnabled(bool enabled);
  bool activeAndEnabled() const;

  // Runs at once up to its first wait, then after the per-frame callbacks of every frame. Ends when the object is
  // destroyed or deactivated.
  RoutineHandle startRoutine(Routine routine);
  void stopRoutine(RoutineHandle handle);
  void stopAllRoutines();
  // Calls `action` after `delay` seconds of scaled time and then every `interval` (0: once); ends as a routine does.
  RoutineHandle callDelayed(float delay, std::function<void()> action, float interval = 0);

  // Once, when the object is first active; also for a disabled component. All creation callbacks of a scene or of one
  // instantiate come before any first-frame callback.
  virtual void onCreate() {}
  virtual void onEnable() {}
  // Once, just before its first frame, only when enabled.
  virtual void onStart() {}
  virtual void onFrame() {}
  virtual void onLateFrame() {}
  virtual void onDisable() {}
  virtual void onDestroy() {}
  // A collider of the own object began to touch another.
  virtual void onTrigger(Ref<Collider>) {}
  virtual void onPause(bool) {}
  virtual void onFocus(bool) {}
  // Newest behaviour first, before anything is destroyed.
  virtual void onQuit() {}

  // On the components of a camera's object, while it draws.
  virtual void onBeforeCull(Camera&) {}
  virtual void onBeforeRender(Camera&) {}
  virtual void onAfterRender(Camera&) {}

  // Sent by whoever plays the pointer protocol: see ui/EventSystem.hpp.
  virtual void onPointerDown(PointerEvent&) {}
  virtual void onPointerUp(PointerEvent&) {}
  virtual void onPointerClick(PointerEvent&) {}
  virtual void onPointerEnter(PointerEvent&) {}
  virtual void onPointerExit(PointerEvent&) {}
  virtual void onInitializePotentialDrag(PointerEvent&) {}
  virtual void onBeginDrag(PointerEvent&) {}
  virtual void onDrag(PointerEvent&) {}
  virtual void onEndDrag(PointerEvent&) {}
  virtual void onDrop(PointerEvent&) {}
  virtual void onSelect(PointerEvent&) {}
  virtual void onDeselect(PointerEvent&) {}
  virtual void onUpdateSelected(PointerEvent&) {}

  bool overrides(Callback callback) const { return classInfo().callbacks >> static_cast<int>(callback) & 1u; }

  FIELDS(enabled_)

private:
  friend class ObjectMaker;
  friend class FrameLists;
  friend class FrameList;

  bool enabled_ = true;
  bool created_ = false;       // onCreate has run
  bool enableCalled_ = false;  // between onEnable and onDisable
  bool started_ = false;       // onStart has run
  bool ended_ = false;         // its last callbacks run or have run
  std::int32_t createdInFrame_ = 0;
  std::uint32_t sequence_ = 0;  // counts up with every behaviour made
  // Places in the frame lists, 0 when in none.
  std::uint32_t startIndex_ = 0;
  std::uint32_t frameIndex_ = 0;
  std::uint32_t lateIndex_ = 0;
};

}  // namespace engine
