#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/PointerEvent.hpp"

#include <vector>

namespace engine {

class GraphicRaycaster;
class InputModule;

// Keeps the selected object, and has the tools for sending pointer events. It sends none by itself: the game's input
// code finds what lies under a finger, and executes press, drag, click, enter and exit.
class EventSystem : public Behaviour {
public:
  // The first one that was enabled, until another one is set. Null if there is none.
  static Ref<EventSystem> current();
  static void setCurrent(Ref<EventSystem> system);

  // Pixels that a finger may move before it drags.
  int dragThreshold() const { return dragThreshold_; }
  void setDragThreshold(int pixels) { dragThreshold_ = pixels; }

  Ref<SceneObject> selected() const { return selected_; }
  // Calls `onDeselect` of the old object, then `onSelect` of the new one.
  void setSelected(Ref<SceneObject> object);

  // Replaces the contents of `hits` by what lies under the event's position, front to back, below enabled raycasters.
  static void raycastAll(const PointerEvent& event, std::vector<PointerHit>& hits);
  // Adds only what lies below `raycaster`.
  static void raycast(const GraphicRaycaster& raycaster, const PointerEvent& event, std::vector<PointerHit>& hits);

  // Calls one of the pointer callbacks on all enabled behaviours of `object` itself that override it. Returns whether
  // there was one.
  static bool execute(Ref<SceneObject> object, PointerEvent& event, Callback kind);
  // Does the same on the nearest object that handles the event: `object` or one above it. Returns that object, or null.
  static Ref<SceneObject> executeUp(Ref<SceneObject> object, PointerEvent& event, Callback kind);
  // Returns the same object as `executeUp`, or null, without calling anything.
  static Ref<SceneObject> handlerOf(Ref<SceneObject> object, Callback kind);
  // Calls `onPointerExit` on the objects that the pointer has left, then `onPointerEnter` on those that it has entered,
  // each time from the innermost one upwards. Objects that contain both places get no call. Stores `target` in the
  // event.
  static void exitAndEnter(PointerEvent& event, Ref<SceneObject> target);

  void onEnable() override;
  void onDisable() override;
  void onFrame() override;

  FIELDS(dragThreshold_)

private:
  std::int32_t dragThreshold_ = 10;
  Ref<SceneObject> selected_;
  bool selecting_ = false;
};

// A component on the object of the current event system, which calls `process` once a frame.
class InputModule : public Behaviour {
public:
  virtual bool isSupported() const { return true; }
  virtual bool shouldActivate() const { return activeAndEnabled(); }
  // Calls only `onUpdateSelected` of the selected object.
  virtual void process();

protected:
  PointerEvent baseEvent_;
};

}  // namespace engine
