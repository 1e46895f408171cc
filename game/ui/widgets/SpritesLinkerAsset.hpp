#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/Sprite.hpp"

#include <vector>

// Sprites that stay loaded all the time.
class SpritesLinkerAsset : public engine::ConfigAsset {
public:
  // Indexed by ResLoad::LoadedImages; the first one is for None.
  std::vector<engine::Asset<engine::Sprite>> LoadedImages;
  FIELDS(LoadedImages)
};
