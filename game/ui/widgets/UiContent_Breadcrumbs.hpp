#pragma once

#include "engine/graphics/Sprite.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>
#include <vector>

namespace engine {
class Animator;
class Image;
}  // namespace engine

// A row of dots around the selected race, which the middle one stands for; some races are still locked.
class UiContent_Breadcrumbs : public engine::Behaviour {
public:
  // As if the player had so many more likes.
  void SetSprite(std::int32_t likesOffset);
  // Slides to where the selected race is now: the next one for a positive step, else the previous one.
  void Move(std::int32_t step);

  FIELDS(_default, _selected, _locked, _anim, cells)

private:
  std::vector<engine::Ref<engine::Image>> cells;
  engine::Asset<engine::Sprite> _default;
  engine::Asset<engine::Sprite> _selected;
  engine::Asset<engine::Sprite> _locked;
  engine::Ref<engine::Animator> _anim;
};
