#pragma once

#include "engine/scene/Behaviour.hpp"

// A cover for the moment between a guide and its race. Nothing needs covering there, so it is never switched.
class TutorialBlocker : public engine::Behaviour {
public:
  static inline engine::Ref<TutorialBlocker> instance;

  static void SetActive(bool) {}

  void onCreate() override { instance = this; }

  FIELDS(blocker)

private:
  engine::Ref<engine::SceneObject> blocker;
};
