#pragma once

#include "engine/graphics/Renderer.hpp"
#include "engine/graphics/Sprite.hpp"

namespace engine {

// A sprite in the world, facing -z of its object.
class SpriteRenderer : public Renderer {
public:
  const Asset<Sprite>& sprite() const { return sprite_; }
  // Null shows nothing.
  void setSprite(const Asset<Sprite>& sprite);

  Color color;
  bool flipX = false;
  bool flipY = false;

  FIELDS(sprite_, color, flipX, flipY)

protected:
  Bounds shapeBounds() const override;
  void draw(DrawQueue& queue) override;

private:
  Asset<Sprite> sprite_;
};

}  // namespace engine
