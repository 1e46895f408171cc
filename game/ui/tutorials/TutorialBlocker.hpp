#pragma once

#include "engine/scene/Behaviour.hpp"

// A cover for the time between a guide and its race. At present nothing needs to be covered, so `SetActive` does
// nothing.
class TutorialBlocker : public engine::Behaviour {
public:
  static inline engine::Ref<TutorialBlocker> instance;

  static void SetActive(bool) {}

  void onCreate() override { instance = this; }

  FIELDS(blocker)

private:
  engine::Ref<engine::SceneObject> blocker;
};
