/*
 * Draws a sprite as one quad in the plane z = 0 of its object. Bounds and drawing both take their
 * rectangle from `areaOf`, so they agree.
 */
#include "engine/graphics/SpriteRenderer.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/DrawQueue.hpp"

namespace engine {

COMPONENT(SpriteRenderer, Renderer);

namespace {

// The rectangle of a sprite in metres, relative to its pivot.
Rect areaOf(const Sprite& sprite) {
  // Example: 200 by 100 pixels at 100 per unit, with the pivot in the middle, give -1, -0.5, 2, 1.
  const float unit = 1 / std::max(sprite.pixelsPerUnit, 0.001f);
  const Vector2 size = sprite.size() * unit;
  return {-sprite.pivot.x * size.x, -sprite.pivot.y * size.y, size.x, size.y};
}

}  // namespace

void SpriteRenderer::setSprite(const Asset<Sprite>& sprite) {
  sprite_ = sprite;
  shapeChanged();
}

Bounds SpriteRenderer::shapeBounds() const {
  if (!sprite_) return {};
  const Rect area = areaOf(*sprite_);
  return {{area.x, area.y, 0}, {area.right(), area.top(), 0}};
}

void SpriteRenderer::draw(DrawQueue& queue) {
  if (!sprite_) return;
  const Rect area = areaOf(*sprite_), uv = sprite_->uv();
  const Matrix4& placement = transform().localToWorld();
  const auto corners =
      queue.addQuads(1, materialFor(0, "Sprite"), sprite_->texture.get(), transform().position(), sortingOrder);
  constexpr Vector2 sides[4] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  for (std::size_t i = 0; i < 4; ++i) {
    const Vector2 side = sides[i];
    // Flipping changes only the texture coordinates. The corners keep their places and order, so
    // the bounds still fit and the quad does not turn its back.
    const Vector2 shown(flipX ? 1 - side.x : side.x, flipY ? 1 - side.y : side.y);
    corners[i] = {placement.point({area.x + side.x * area.width, area.y + side.y * area.height, 0}),
        {uv.x + shown.x * uv.width, uv.y + shown.y * uv.height},
        color};
  }
}

}  // namespace engine
