#pragma once

#include "engine/scene/Behaviour.hpp"

#include <string_view>
#include <vector>

namespace engine {
class Label;
}

// One-line messages over the menu that fade by themselves. It is no screen, and takes no touches.
class UiCanvas_ShortMessages : public engine::Behaviour {
public:
  static inline engine::Ref<UiCanvas_ShortMessages> instance;

  // Nothing outside the menu.
  static void Show(std::string_view text);

  void onCreate() override;

  FIELDS(sustainInSeconds, decayInSeconds, texts)

private:
  engine::Routine fade(engine::Ref<engine::Label> label);

  float sustainInSeconds = 1;
  float decayInSeconds = 0.5f;
  std::vector<engine::Ref<engine::Label>> texts;  // used in turn

  std::vector<engine::RoutineHandle> routines;  // of each
  std::size_t i = 0;
};
