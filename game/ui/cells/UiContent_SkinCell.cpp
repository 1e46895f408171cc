/*
 * Shows a skin as locked, with grey icon and background, or as available; a fade time of 0 applies
 * the colour at once.
 */
#include "game/ui/cells/UiContent_SkinCell.hpp"

#include "engine/base/Registration.hpp"

COMPONENT(UiContent_SkinCell, engine::Behaviour);

void UiContent_SkinCell::appear(bool locked) {
  constexpr engine::Color grey{0.5f, 0.5f, 0.5f};
  obtainFrom->setEnabled(locked);
  for (const auto image : {icon, background}) image->crossFadeColor(locked ? grey : engine::Color::white, 0);
}
