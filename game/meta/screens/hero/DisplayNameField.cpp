#include "game/meta/screens/hero/DisplayNameField.hpp"

#include "engine/ui/Controls.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"

void editDisplayNameIn(engine::InputField& field) {
  const engine::Asset<PlayerProgress::PlayerCustomization> saved = PlayerProgressModule::instance()->customization;
  field.setText(saved->value.DisplayName());
  field.endEdit.listen(&field, [&field, saved](std::string_view name) {
    if (name.empty()) return field.setText(saved->value.DisplayName());
    saved->value.SetDisplayName(std::string(name));
    saved->Save();
  });
}
