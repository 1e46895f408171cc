#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/Color32.hpp"

#include <cstdint>
#include <vector>

namespace engine {

// A picture for materials, sprites and screens. Its pixels are in rows, beginning in the lower left corner.
class Texture : public AssetObject {
public:
  ENUM_IN_CLASS(Filter, std::uint8_t, Point, Linear)
  ENUM_IN_CLASS(Wrap, std::uint8_t, Clamp, Repeat, Mirror)

  Filter filter = Filter::Linear;
  Wrap wrap = Wrap::Repeat;

  Texture() = default;
  ~Texture() override;
  // Missing pixels are white.
  static Asset<Texture> create(int width, int height, bool mipMaps = false, std::vector<Color32> pixels = {});
  static Asset<Texture> white();

  int width() const { return width_; }
  int height() const { return height_; }
  bool mipMaps() const { return mipLevels_ != 1; }

  // Empty for render textures.
  const std::vector<Color32>& pixels() const { return pixels_; }
  void setPixels(std::vector<Color32> pixels);
  // Replaces a part of the picture. Pixels outside of the texture are ignored.
  void setPixels(int x, int y, int width, int height, const Color32* pixels);

protected:
  friend struct GpuTextures;
  int width_ = 0;
  int height_ = 0;
  int mipLevels_ = 1;  // 0: as many as fit
  std::vector<Color32> pixels_;
  int dirtyFrom_ = 0, dirtyTo_ = 0;  // rows that must be uploaded
  std::uint32_t gpuTexture_ = 0;
  std::uint32_t gpuState_ = 0;  // filter and wrap that the device has
  bool mipMapsOld_ = false;
};

// A texture that is drawn into: by a camera, or through Graphics::setActiveTarget.
class RenderTexture : public Texture {
public:
  ~RenderTexture() override;
  // Returns null if the device cannot create it. With 0 `depthBits` it has no depth, with 0 `mipLevels` it has as many
  // as fit.
  static Asset<RenderTexture> create(int width, int height, int depthBits = 24, int mipLevels = 1);
  // Frees the picture. It is created again, empty, when it is next drawn into.
  void release();
  // Returns the present picture; empty without a display.
  std::vector<Color32> readPixels() const;

private:
  friend struct GpuTextures;
  int depthBits_ = 0;
  std::uint32_t frameBuffer_ = 0;
  std::uint32_t depthBuffer_ = 0;
};

}  // namespace engine
