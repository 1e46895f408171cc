/*
 * Counts the start in the preferences, then runs a routine that places the balls half a second
 * apart and changes the scene while it goes on running.
 */
#include "game/devtools/demo/DemoDirector.hpp"

#include "engine/base/Log.hpp"
#include "engine/base/Registration.hpp"
#include "engine/content/Preferences.hpp"
#include "engine/scene/Scenes.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Routine.hpp"

COMPONENT(DemoDirector, engine::Behaviour);

void DemoDirector::onStart() {
  const int starts = engine::Preferences::getInt("demo starts") + 1;
  engine::Preferences::setInt("demo starts", starts);
  engine::logInfo("demo: start " + std::to_string(starts));
  // The routine has to outlive its scene to report on it after the change.
  engine::keepAcrossScenes(&object());
  startRoutine(show());
}

engine::Routine DemoDirector::show() {
  // The loop holds a reference into `places` across each wait, so the list must not change
  // meanwhile.
  for (const auto& place : places) {
    const auto placed = engine::instantiate(ball, place);
    placed->setName(place->name() + " ball");
    co_await engine::seconds(0.5f);
  }
  engine::SceneLoad next = engine::Scenes::loadAsync(nextScene);
  co_await engine::seconds(1);
  engine::logInfo("demo: " + std::to_string(places.size()) + " balls, the next scene waits");
  next.allowActivation();
  while (!next.done()) co_await engine::nextFrame;
  // A reference into the old scene tells whether that scene is gone; this needs at least one
  // place.
  const bool left = !places.front();
  engine::logInfo(std::string("demo: the old scene is ") + (left ? "gone" : "still there"));
}
