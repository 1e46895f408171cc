#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

#include <vector>

namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

// The reward for one race of an event.
class UiContent_EventRewardCell : public engine::Behaviour {
public:
  void Show(const engine::Asset<engine::Sprite>& picture, bool isCollected, bool isNext, engine::Vector2 size);

  FIELDS(completed, icon, highlight)

private:
  engine::Ref<engine::SceneObject> completed;
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Image> highlight;
};

// One event on the events screen.
class UiContent_EventPanel : public engine::Behaviour {
public:
  engine::Ref<engine::Transform> line;
  engine::Ref<engine::Label> title, description, duration, race;
  engine::Ref<engine::Image> topPrize;

  // Hides all cells.
  void ClearCells();
  // Returns the first unused cell, or null if all are in use.
  engine::Ref<UiContent_EventRewardCell> TakeCell();
  // Finds all cells below this object, in their order. Used if the template lists no cells.
  void CacheCells();

  void onCreate() override;

  FIELDS(line, title, description, duration, race, topPrize, cells)

private:
  std::vector<engine::Ref<UiContent_EventRewardCell>> cells;
  std::size_t prizes = 0;  // cells in use
};
