/*
 * Works out which part of its texture a sprite shows, in pixels and in texture coordinates.
 */
#include "engine/graphics/Sprite.hpp"

#include "engine/base/Registration.hpp"

namespace engine {

ASSET(Sprite, AssetObject);

Rect Sprite::pixelRect() const {
  if (rect.width > 0 && rect.height > 0) return rect;
  return texture ? Rect(0, 0, static_cast<float>(texture->width()), static_cast<float>(texture->height())) : Rect();
}

Rect Sprite::uv() const {
  // Avoids a division by zero below.
  if (!texture || texture->width() == 0 || texture->height() == 0) return {0, 0, 1, 1};
  const Rect pixels = pixelRect();
  const float u = 1.0f / static_cast<float>(texture->width()), v = 1.0f / static_cast<float>(texture->height());
  // Example: the rectangle 64, 32, 128, 64 on a texture of 256 by 128 becomes 0.25, 0.25, 0.5,
  // 0.5.
  return {pixels.x * u, pixels.y * v, pixels.width * u, pixels.height * v};
}

Asset<Sprite> Sprite::create(const Asset<Texture>& texture, const Rect& rect, Vector2 pivot, float pixelsPerUnit) {
  Asset<Sprite> sprite(new Sprite());
  sprite->texture = texture;
  sprite->rect = rect;
  sprite->pivot = pivot;
  sprite->pixelsPerUnit = pixelsPerUnit;
  return sprite;
}

}  // namespace engine
