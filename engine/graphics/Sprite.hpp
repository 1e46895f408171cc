#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/Texture.hpp"

namespace engine {

// A part of a texture, for screens and SpriteRenderers.
class Sprite : public AssetObject {
public:
  Asset<Texture> texture;
  Rect rect;                  // pixels from the lower left corner; without a size: the whole texture
  Vector2 pivot{0.5f, 0.5f};  // fraction of the size
  float pixelsPerUnit = 100;
  Vector4 border;  // left, bottom, right, top in pixels: what slicing doesn't stretch

  // The part that is shown, in pixels.
  Rect pixelRect() const;
  // The same as a part of the texture, 0 to 1.
  Rect uv() const;
  Vector2 size() const { return pixelRect().size(); }

  static Asset<Sprite> create(
      const Asset<Texture>& texture, const Rect& rect = {}, Vector2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = 100);

  FIELDS(texture, rect, pivot, pixelsPerUnit, border)
};

}  // namespace engine
