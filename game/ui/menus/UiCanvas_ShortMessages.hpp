#pragma once

#include "engine/scene/Behaviour.hpp"

#include <string_view>
#include <vector>

namespace engine {
class Label;
}

// Shows one-line messages over the menu, which fade out by themselves. This is not a screen, and takes no touches.
class UiCanvas_ShortMessages : public engine::Behaviour {
public:
  static inline engine::Ref<UiCanvas_ShortMessages> instance;

  // Does nothing outside the menu.
  static void Show(std::string_view text);

  void onCreate() override;

  FIELDS(sustainInSeconds, decayInSeconds, texts)

private:
  engine::Routine fade(engine::Ref<engine::Label> label);

  float sustainInSeconds = 1;
  float decayInSeconds = 0.5f;
  std::vector<engine::Ref<engine::Label>> texts;  // used in turn

  std::vector<engine::RoutineHandle> routines;  // one for each label
  std::size_t i = 0;
};
