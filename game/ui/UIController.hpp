#pragma once

#include "engine/scene/Behaviour.hpp"

// The counters of the top bar.
class UIController : public engine::Behaviour {
public:
  static inline engine::Ref<UIController> instance;  // none without a top bar

  void UpdateEverything() {}

  void onCreate() override { instance = this; }
};
