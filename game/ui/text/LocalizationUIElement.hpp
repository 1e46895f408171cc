#pragma once

#include "engine/scene/Behaviour.hpp"
#include "engine/ui/Alignment.hpp"
#include "game/ui/text/Loc.hpp"

#include <string>

namespace engine {
class Label;
}

// Shows a text on the label of its object, in the language that is set.
class LocalizationUIElement : public engine::Behaviour {
public:
  Loc::ID id{};            // `loc_none`: the label keeps its text
  bool isANumber = false;  // SetText groups the digits

  // Only when the language has changed, or when forced.
  void refresh(bool force = false);
  // All there are, on hidden screens too.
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
  std::int32_t currentLang = 0;  // the one that was last written
};
