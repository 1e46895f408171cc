#pragma once

#include "engine/graphics/Sprite.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>
#include <vector>

namespace engine {
class Animator;
class Image;
}  // namespace engine

// A row of dots around the selected race; some races are still locked. After a move the row still has the race before
// it in its middle, and its clip slides it to the side.
class UiContent_Breadcrumbs : public engine::Behaviour {
public:
  // The race that a dot stands for.
  std::int32_t GetRaceIndex(std::int32_t cell) const;
  // As if the player had so many more likes.
  void SetSprite(std::int32_t likesOffset);
  // The selected race has moved on this far.
  void Move(std::int32_t move);

  FIELDS(_default, _selected, _locked, _anim, cells)

private:
  std::vector<engine::Ref<engine::Image>> cells;
  engine::Asset<engine::Sprite> _default;
  engine::Asset<engine::Sprite> _selected;
  engine::Asset<engine::Sprite> _locked;
  engine::Ref<engine::Animator> _anim;
  std::int32_t _move = 0;
};

// A dot by itself.
class UiContent_BreadCrumb : public engine::Behaviour {
public:
  // Locked below 0, selected above.
  void Set(std::int32_t state);
  void SetSize(float scale);

  FIELDS(_default, _selected, _locked)

private:
  engine::Asset<engine::Sprite> _default;
  engine::Asset<engine::Sprite> _selected;
  engine::Asset<engine::Sprite> _locked;
};
