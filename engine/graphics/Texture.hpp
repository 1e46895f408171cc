#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/Color32.hpp"

#include <cstdint>
#include <vector>

namespace engine {

// A picture for materials, sprites and screens. Pixels lie row by row from the lower left corner.
class Texture : public AssetObject {
public:
  ENUM_IN_CLASS(Filter, std::uint8_t, Point, Linear)
  ENUM_IN_CLASS(Wrap, std::uint8_t, Clamp, Repeat, Mirror)

  Filter filter = Filter::Linear;
  Wrap wrap = Wrap::Repeat;

  Texture() = default;
  ~Texture() override;
  // White where it is given no pixels.
  static Asset<Texture> create(int width, int height, bool mipMaps = false, std::vector<Color32> pixels = {});
  static Asset<Texture> white();

  int width() const { return width_; }
  int height() const { return height_; }
  bool mipMaps() const { return mipLevels_ != 1; }

  // Empty for render textures.
  const std::vector<Color32>& pixels() const { return pixels_; }
  void setPixels(std::vector<Color32> pixels);
  // A part of the picture; what lies outside is left out.
  void setPixels(int x, int y, int width, int height, const Color32* pixels);

protected:
  friend struct GpuTextures;
  int width_ = 0;
  int height_ = 0;
  int mipLevels_ = 1;  // 0: all
  std::vector<Color32> pixels_;
  int dirtyFrom_ = 0, dirtyTo_ = 0;  // rows to hand over
  std::uint32_t gpuTexture_ = 0;
  std::uint32_t gpuState_ = 0;  // filter and wrap as the device knows them
  bool mipMapsOld_ = false;
};

// A texture that is drawn into: by a camera, or through Graphics::setActiveTarget.
class RenderTexture : public Texture {
public:
  ~RenderTexture() override;
  // None when the device cannot make it. depthBits 0: no depth; mipLevels 0: all that fit.
  static Asset<RenderTexture> create(int width, int height, int depthBits = 24, int mipLevels = 1);
  // Gives the picture back; it is made anew, empty, when it is drawn into again.
  void release();
  // What it shows now; empty without a display.
  std::vector<Color32> readPixels() const;

private:
  friend struct GpuTextures;
  int depthBits_ = 0;
  std::uint32_t frameBuffer_ = 0;
  std::uint32_t depthBuffer_ = 0;
};

}  // namespace engine
