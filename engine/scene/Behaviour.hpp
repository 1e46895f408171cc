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

// A component with callbacks. The engine calls only those that the class overrides; overrides must be public or
// protected. An exception that leaves a callback is logged, and the frame goes on.
class Behaviour : public Component {
public:
  bool enabled() const { return enabled_; }
  // A disabled behaviour gets no frame callbacks; its routines go on.
  void setEnabled(bool enabled);
  bool activeAndEnabled() const;

  // Runs the routine at once up to its first wait, and from the next frame on after all `onFrame` calls. It ends when
  // the object is destroyed or deactivated. On an inactive object nothing starts, and a warning is logged.
  RoutineHandle startRoutine(Routine routine);
  void stopRoutine(RoutineHandle handle);
  void stopAllRoutines();
  // Calls `action` after `delay` seconds of scaled time, and then every `interval` seconds, or only once if `interval`
  // is 0. The calls end when the object is destroyed or deactivated.
  RoutineHandle callDelayed(float delay, std::function<void()> action, float interval = 0);

  // Called once, when the object becomes active for the first time, even if the component is disabled. All `onCreate`
  // calls of a scene or of one `instantiate` come before any `onStart`.
  virtual void onCreate() {}
  virtual void onEnable() {}
  // Called once, just before the first frame in which the component is enabled.
  virtual void onStart() {}
  virtual void onFrame() {}
  virtual void onLateFrame() {}
  virtual void onDisable() {}
  virtual void onDestroy() {}
  // Called when a collider of this object begins to touch the given collider of another object.
  virtual void onTrigger(Ref<Collider>) {}
  virtual void onPause(bool) {}
  virtual void onFocus(bool) {}
  // Called when the program ends, for the newest behaviour first and before anything is destroyed.
  virtual void onQuit() {}

  // Called on the components of a camera's object while the camera draws.
  virtual void onBeforeCull(Camera&) {}
  virtual void onBeforeRender(Camera&) {}
  virtual void onAfterRender(Camera&) {}

  // Called by game code that turns touches into pointer events; see ui/EventSystem.hpp.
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
  bool ended_ = false;         // onDisable and onDestroy are running or have run
  std::int32_t createdInFrame_ = 0;
  std::uint32_t sequence_ = 0;  // the number of this behaviour in the order of creation
  // Positions in the lists of FrameLists; 0 if the behaviour is in none.
  std::uint32_t startIndex_ = 0;
  std::uint32_t frameIndex_ = 0;
  std::uint32_t lateIndex_ = 0;
};

}  // namespace engine
