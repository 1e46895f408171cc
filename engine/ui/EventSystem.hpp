#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/PointerEvent.hpp"

#include <vector>

namespace engine {

class GraphicRaycaster;
class InputModule;

// Selection and the tools for playing the pointer protocol. It sends no pointer event by itself: the game's input code
// tests what lies under a finger and executes press, drag, click, enter and exit.
class EventSystem : public Behaviour {
public:
  // None when there is none; the first to be enabled, until another is set.
  static Ref<EventSystem> current();
  static void setCurrent(Ref<EventSystem> system);

  // Pixels that a finger may move before it drags.
  int dragThreshold() const { return dragThreshold_; }
  void setDragThreshold(int pixels) { dragThreshold_ = pixels; }

  Ref<SceneObject> selected() const { return selected_; }
  // Tells the old one, then the new one.
  void setSelected(Ref<SceneObject> object);

  // Empties the list, then what lies under the event's position, front to back, below enabled raycasters.
  static void raycastAll(const PointerEvent& event, std::vector<PointerHit>& hits);
  // Adds only what lies below this one.
  static void raycast(const GraphicRaycaster& raycaster, const PointerEvent& event, std::vector<PointerHit>& hits);

  // Calls one of the pointer callbacks on all enabled behaviours of this very object that override it. True when there
  // was one.
  static bool execute(Ref<SceneObject> object, PointerEvent& event, Callback kind);
  // The same for the nearest object upward that has one: returns it, or none.
  static Ref<SceneObject> executeUp(Ref<SceneObject> object, PointerEvent& event, Callback kind);
  // The nearest object upward with an enabled behaviour for it, or none; sends nothing.
  static Ref<SceneObject> handlerOf(Ref<SceneObject> object, Callback kind);
  // Exit up the old chain to what both share, enter up the new one; stores the entered object.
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

// Beside the current event system, stepped once a frame.
class InputModule : public Behaviour {
public:
  virtual bool isSupported() const { return true; }
  virtual bool shouldActivate() const { return activeAndEnabled(); }
  // Only tells the selected object that it is still selected.
  virtual void process();

protected:
  PointerEvent baseEvent_;
};

}  // namespace engine
