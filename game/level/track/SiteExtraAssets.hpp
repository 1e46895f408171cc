#pragma once

#include "engine/content/Asset.hpp"

namespace engine {
class Material;
}

// The assets that a site loads only when it is played.
class SiteExtraAssets : public engine::ConfigAsset {
public:
  engine::Asset<engine::Material> terrainMaterial;  // a race may replace its texture

  FIELDS(terrainMaterial)
};
