#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>

namespace engine {
class Material;
}

// A picture in the world that faces the camera and plays a sheet of frames, row by row. Where it begins depends on its
// place along the track, so that neighbours are not in step.
class BillboardSprite : public engine::Behaviour {
public:
  float AnimDuration = 0.033333335f;  // seconds a frame
  std::int32_t AnimationImages = 36;
  std::int32_t TilingX = 1, TilingY = 1;  // columns and rows of the sheet
  float AnimationLengthWorldSpaceZ = 5;   // metres after which the starting frames repeat

  void onEnable() override;
  void onFrame() override;

  FIELDS(AnimDuration, AnimationImages, TilingX, TilingY, AnimationLengthWorldSpaceZ)

private:
  void animate();

  float Elapsed = 0;
  std::int32_t Index = 0;
  std::int32_t ResetIndex = 0;  // frames until it stands in its place
  engine::Asset<engine::Material> material;
};
