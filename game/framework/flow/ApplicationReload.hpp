#pragma once

#include "engine/scene/Behaviour.hpp"

#include <vector>

// Starts the application anew without leaving it: saves, closes the database, takes down everything and loads the boot
// scene. Made by MainBase::doApplicationReload; gone when the new start is under way.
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

  std::int64_t ticksWaitPing = 0;  // of the ping whose answer is awaited; 0: none
  std::vector<engine::Ref<engine::SceneObject>> listDisableDestroy;
};
