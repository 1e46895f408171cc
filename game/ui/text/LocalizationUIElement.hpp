#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/Alignment.hpp"
#include "game/ui/text/Loc.hpp"

#include <string>

namespace engine {
class Label;
}

// Shows a text on the label of its object, in the player's language.
class LocalizationUIElement : public engine::Behaviour {
public:
  Loc::ID id{};            // `loc_none`: the label keeps its text
  bool isANumber = false;  // `SetText` separates groups of digits

  // Without `force`, does nothing unless the language has changed.
  void refresh(bool force = false);
  // Refreshes all elements, also on hidden screens.
  static void refreshAll();

  std::string text() const;
  void SetText(std::string_view text);
  float fontSize() const;
  void setFontSize(float size);
  engine::Alignment alignment() const;
  void setAlignment(engine::Alignment alignment);

  void onEnable() override { refresh(true); }

  FIELDS(id, isANumber)

private:
  std::int32_t currentLang = 0;  // the language of the text that is shown
};
