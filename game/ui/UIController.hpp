#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/ui/GUIPANEL.hpp"

#include <string_view>

// The counters of the top bar.
class UIController : public engine::Behaviour {
public:
  static inline engine::Ref<UIController> instance;  // none without a top bar

  ENUM_IN_CLASS(UIUpdateType, std::int32_t, None, GUIPanelActivation, Notification, ShowDifferentResources)

  void UpdateEverything() {}
  // A screen has opened, say: which counters show depends on it.
  void UpdateUI(UIUpdateType, GUIPANEL, std::string_view /*arg*/) {}

  void onCreate() override { instance = this; }
};
