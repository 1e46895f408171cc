#pragma once

#include "engine/time/Routine.hpp"
#include "game/ui/events/EventHandlerBase.hpp"

// Handles the events of the game's screens. EventTable.cpp defines what each event does.
class EventHandler : public EventHandlerBase {
public:
  static inline engine::Ref<EventHandler> instance;

  // Closes the screen to which the object belongs.
  static void Button_ClosePanel(engine::Ref<engine::SceneObject> instance);
  // Returns false if the object does not belong to a screen.
  static bool CallCloseButtonFromHierarchy(engine::Ref<engine::SceneObject> instance);
  // Measures how long the level takes to load, and stores it in RuntimeStatistics.
  static engine::Routine LoadTimeTrackerRoutine();

  void onCreate() override;
  void onStart() override;

private:
  void SetHandlers();
};
