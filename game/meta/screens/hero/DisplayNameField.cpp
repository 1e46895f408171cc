/*
 * Fills an input field with the saved display name and stores each finished edit, unless it is
 * blank.
 */
#include "game/meta/screens/hero/DisplayNameField.hpp"

#include "engine/ui/Controls.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/util/text/StringExtensions.hpp"

static void ChangeDisplayName(engine::InputField& field, std::string_view name) {
  PlayerProgress::PlayerCustomization& saved = *PlayerProgressModule::instance()->customization;
  // Trimming serves the blank test alone: " Bo " is passed on with its spaces, while "  " brings
  // back the saved name.
  if (stringExtensions::Trim(name).empty()) return field.setText(saved.value.DisplayName());
  saved.value.SetDisplayName(std::string(name));
  saved.Save();
}

void editDisplayNameIn(engine::InputField& field) {
  field.setText(PlayerProgressModule::instance()->customization->value.DisplayName());
  field.endEdit.listen(&field, [&field](std::string_view name) { ChangeDisplayName(field, name); });
}
