#pragma once

#include "engine/scene/Behaviour.hpp"

// Starts the application anew without leaving it: saves, closes the database, takes down everything and loads the boot
// scene. Made by MainBase::doApplicationReload; gone when the new start is under way.
class ApplicationReload : public engine::Behaviour {
public:
  static inline engine::Ref<ApplicationReload> instance;

  void onCreate() override;
  void onStart() override;

private:
  engine::Routine reload();
  engine::Routine closeNetwork();
  engine::Routine closeDatabase();
  void pingFinished(std::int64_t ticks);

  std::int64_t ticksWaitPing = 0;  // of the ping whose answer is awaited; 0: none
};
