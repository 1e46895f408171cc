/*
 * Shows the rewards of an event in cells that already exist below the panel and are used again for
 * each build. `ClearCells` hides them and starts the count anew, `TakeCell` hands out the next
 * one, and `Show` makes it visible.
 */
#include "game/meta/screens/events/UiContent_EventPanel.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/RectTransform.hpp"

COMPONENT(UiContent_EventRewardCell, engine::Behaviour);
COMPONENT(UiContent_EventPanel, engine::Behaviour);

void UiContent_EventRewardCell::Show(
    const engine::Asset<engine::Sprite>& picture, bool isCollected, bool isNext, engine::Vector2 size) {
  object().setActive(true);
  completed->setActive(isCollected);
  highlight->setEnabled(isNext);
  icon->setSprite(picture);
  // Without a picture only the icon is hidden; the cell keeps its place.
  icon->setEnabled(static_cast<bool>(picture));
  getComponent<engine::RectTransform>()->setSize(size);
}

void UiContent_EventPanel::onCreate() {
  if (cells.empty()) CacheCells();
}

void UiContent_EventPanel::CacheCells() { cells = object().getComponentsInChildren<UiContent_EventRewardCell>(true); }

void UiContent_EventPanel::ClearCells() {
  prizes = 0;
  for (const auto cell : cells) cell->object().setActive(false);
}

engine::Ref<UiContent_EventRewardCell> UiContent_EventPanel::TakeCell() {
  // The count rises only while a cell is left, so it never exceeds the number of cells.
  return prizes < cells.size() ? cells[prizes++] : nullptr;
}
