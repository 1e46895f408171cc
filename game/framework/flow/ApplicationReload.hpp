#pragma once

#include "engine/scene/Behaviour.hpp"

#include <vector>

// Restarts the game without ending the program: saves, closes the database, destroys all objects and loads the boot
// scene. MainBase::doApplicationReload creates this component, which is destroyed when the new start is running.
class ApplicationReload : public engine::Behaviour {
public:
  static inline engine::Ref<ApplicationReload> instance;

  void onCreate() override;
  void onStart() override;

private:
  engine::Routine reload();
  engine::Routine reload_waitLoadingClosed();
  engine::Routine reload_closeNetwork();
  void reload_disableSceneObjects();
  engine::Routine closeDatabase();
  void reload_destroySceneObjects();
  void reload_loadScene();
  engine::Routine reload_finish();
  void pingFinished(std::int64_t ticks);

  std::int64_t ticksWaitPing = 0;  // time stamp of the ping that has not been answered yet; 0: none
  std::vector<engine::Ref<engine::SceneObject>> listDisableDestroy;
};
