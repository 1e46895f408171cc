#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/Texture.hpp"

namespace engine {

// A part of a texture, for screens and SpriteRenderers.
class Sprite : public AssetObject {
public:
  Asset<Texture> texture;
  Rect rect;                  // pixels from the lower left corner; with a size of 0: the whole texture
  Vector2 pivot{0.5f, 0.5f};  // as a fraction of the size
  float pixelsPerUnit = 100;
  Vector4 border;  // left, bottom, right and top in pixels: the parts that slicing does not stretch

  // The part that is shown, in pixels.
  Rect pixelRect() const;
  // The same part in texture coordinates, from 0 to 1.
  Rect uv() const;
  Vector2 size() const { return pixelRect().size(); }

  static Asset<Sprite> create(
      const Asset<Texture>& texture, const Rect& rect = {}, Vector2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = 100);

  FIELDS(texture, rect, pivot, pixelsPerUnit, border)
};

}  // namespace engine
