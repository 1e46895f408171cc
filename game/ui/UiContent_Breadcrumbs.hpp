#pragma once

#include "engine/graphics/Sprite.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>
#include <vector>

namespace engine {
class Image;
}

// A row of dots around the selected race, which the middle one stands for; some races are still locked.
class UiContent_Breadcrumbs : public engine::Behaviour {
public:
  // As if the player had so many more likes.
  void SetSprite(std::int32_t likesOffset);

  FIELDS(_default, _selected, _locked, cells)

private:
  std::vector<engine::Ref<engine::Image>> cells;
  engine::Asset<engine::Sprite> _default;
  engine::Asset<engine::Sprite> _selected;
  engine::Asset<engine::Sprite> _locked;
};
