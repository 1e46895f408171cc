#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>

namespace engine {
class Material;
}

// A picture in the world that faces the camera. It plays the frames of a sheet, row by row. The first frame depends on
// its position along the track, so that neighbours do not move in step.
class BillboardSprite : public engine::Behaviour {
public:
  float AnimDuration = 0.033333335f;  // seconds per frame
  std::int32_t AnimationImages = 36;
  std::int32_t TilingX = 1, TilingY = 1;  // columns and rows of the sheet
  float AnimationLengthWorldSpaceZ = 5;   // metres after which the first frames repeat

  void onEnable() override;
  void onFrame() override;

  FIELDS(AnimDuration, AnimationImages, TilingX, TilingY, AnimationLengthWorldSpaceZ)

private:
  void animate();

  float Elapsed = 0;
  std::int32_t Index = 0;
  std::int32_t ResetIndex = 0;  // frames until the object is at its final position
  engine::Asset<engine::Material> material;
};
