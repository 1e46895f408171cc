#pragma once

#include "engine/graphics/Sprite.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>
#include <vector>

namespace engine {
class Animator;
class Image;
}  // namespace engine

// A row of dots for the selected race and those around it. While the animation after a move runs, the middle dot still
// stands for the race that was selected before.
class UiContent_Breadcrumbs : public engine::Behaviour {
public:
  // The index of the race for which a dot stands.
  std::int32_t GetRaceIndex(std::int32_t cell) const;
  // Updates the dots as if the player had `likesOffset` more likes.
  void SetSprite(std::int32_t likesOffset);
  // Call this when the selected race has changed by `move`.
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

// A single dot.
class UiContent_BreadCrumb : public engine::Behaviour {
public:
  // A `state` below 0 means locked, above 0 selected.
  void Set(std::int32_t state);
  void SetSize(float scale);

  FIELDS(_default, _selected, _locked)

private:
  engine::Asset<engine::Sprite> _default;
  engine::Asset<engine::Sprite> _selected;
  engine::Asset<engine::Sprite> _locked;
};
