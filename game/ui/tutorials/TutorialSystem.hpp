#pragma once

#include "engine/scene/Behaviour.hpp"

// Leads through the first runs. There are no tutorials yet, so it only stands there.
class TutorialSystem : public engine::Behaviour {
public:
  // None outside of a tutorial.
  static inline engine::Ref<TutorialSystem> instance;

  void CancelAllTutorials() {}
};
