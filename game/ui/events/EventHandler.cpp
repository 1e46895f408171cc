/*
 * Connects ids to handlers at the start, closes the screen that an object belongs to, and measures
 * loading time.
 */
#include "game/ui/events/EventHandler.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/level/LevelController.hpp"
#include "game/ui/screens/GUIPanels.hpp"

COMPONENT(EventHandler, EventHandlerBase);

void EventHandler::onCreate() {
  EventHandlerBase::onCreate();
  instance = this;
}

void EventHandler::onStart() {
  // The handlers of the game come first, so that SetHandlersBase can log those that it is about to
  // replace.
  SetHandlers();
  SetHandlersBase();
}

void EventHandler::Button_ClosePanel(engine::Ref<engine::SceneObject> instance) {
  // The parameter hides the static member `instance` here.
  const auto screen = instance ? instance->getComponentInParents<GUIPanelBase>() : nullptr;
  if (screen) GUIPanels::instance->CloseGUIPanel(screen->panelType);
}

bool EventHandler::CallCloseButtonFromHierarchy(engine::Ref<engine::SceneObject> instance) {
  const auto screen = instance ? instance->getComponentInParents<GUIPanelBase>() : nullptr;
  if (screen) screen->closeButton_Clicked();
  return static_cast<bool>(screen);
}

engine::Routine EventHandler::LoadTimeTrackerRoutine() {
  for (bool levelSeen = false;; co_await engine::nextFrame) {
    const engine::Ref<LevelController> level = LevelController::instance;
    // Before a level exists the routine waits. It ends when the level is initialized, or when a
    // level that it has seen is gone again, as it would otherwise count on.
    if (level ? level->InitializeDone() : levelSeen) co_return;
    levelSeen = static_cast<bool>(level);
    Main::instance->RuntimeStatisticsValues->loadTimeSeconds += MainBase::unscaledDeltaTime;
  }
}
