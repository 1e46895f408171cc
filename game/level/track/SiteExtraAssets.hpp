#pragma once

#include "engine/content/Asset.hpp"

namespace engine {
class Material;
}

// What a site loads only when it is played.
class SiteExtraAssets : public engine::ConfigAsset {
public:
  engine::Asset<engine::Material> terrainMaterial;  // a race may give it another texture

  FIELDS(terrainMaterial)
};
