#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/Sprite.hpp"

#include <vector>

// Sprites that are always at hand.
class SpritesLinkerAsset : public engine::ConfigAsset {
public:
  std::vector<engine::Asset<engine::Sprite>> LoadedImages;  // by ResLoad::LoadedImages; the first one is for None
  FIELDS(LoadedImages)
};
