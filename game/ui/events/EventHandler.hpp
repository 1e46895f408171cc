#pragma once

#include "engine/time/Routine.hpp"
#include "game/ui/events/EventHandlerBase.hpp"

// The game's switchboard; its table of handlers is EventTable.cpp.
class EventHandler : public EventHandlerBase {
public:
  static inline engine::Ref<EventHandler> instance;

  // Closes the screen that the object belongs to; the home screen opens when none is left.
  static void Button_ClosePanel(engine::Ref<engine::SceneObject> instance);
  // False when the object belongs to no screen.
  static bool CallCloseButtonFromHierarchy(engine::Ref<engine::SceneObject> instance);
  // Counts in the run record how long the level takes to load.
  static engine::Routine LoadTimeTrackerRoutine();

  void onCreate() override;
  void onStart() override;

private:
  void SetHandlers();
};
