/*
 * Keeps the pixels of textures in memory and notes which rows the graphics device still lacks.
 * Both forms of `setPixels` mark rows from `dirtyFrom_` up to, but without, `dirtyTo_`; equal
 * values mean that nothing waits. Render textures are read back from the device instead.
 */
#include "engine/graphics/Texture.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/GpuDevice.hpp"

#include <algorithm>
#include <stdexcept>

namespace engine {

ASSET(Texture, AssetObject);
ASSET(RenderTexture, Texture);

Texture::~Texture() { GpuDevice::discard(GpuDevice::Kind::Texture, gpuTexture_); }

Asset<Texture> Texture::create(int width, int height, bool mipMaps, std::vector<Color32> pixels) {
  Asset<Texture> texture(new Texture());
  texture->width_ = std::max(1, width);
  texture->height_ = std::max(1, height);
  texture->mipLevels_ = mipMaps ? 0 : 1;
  texture->setPixels(std::move(pixels));
  return texture;
}

Asset<Texture> Texture::white() {
  static const Asset<Texture> texture = create(1, 1);
  return texture;
}

void Texture::setPixels(std::vector<Color32> pixels) {
  // The list must match the size exactly, because the other `setPixels` computes positions from
  // it.
  pixels.resize(static_cast<std::size_t>(width_) * height_);
  pixels_ = std::move(pixels);
  dirtyFrom_ = 0;
  dirtyTo_ = height_;
}

void Texture::setPixels(int x, int y, int width, int height, const Color32* pixels) {
  if (pixels_.empty()) return;
  const int left = std::max(0, x), right = std::min(width_, x + width);
  const int bottom = std::max(0, y), top = std::min(height_, y + height);
  if (left >= right || bottom >= top) return;
  for (int row = bottom; row < top; ++row) {
    // Source rows keep their full `width` even if the left edge is cut off: with x = -3, copying
    // starts at a row's fourth pixel.
    const Color32* from = pixels + static_cast<std::ptrdiff_t>(row - y) * width + (left - x);
    std::copy_n(from, right - left, pixels_.begin() + static_cast<std::ptrdiff_t>(row) * width_ + left);
  }
  const bool clean = dirtyFrom_ == dirtyTo_;
  // One range covers all changes: rows 2 to 4, then 10 to 12, become 2 to 12.
  dirtyFrom_ = clean ? bottom : std::min(dirtyFrom_, bottom);
  dirtyTo_ = clean ? top : std::max(dirtyTo_, top);
}

RenderTexture::~RenderTexture() {
  // The base destructor runs afterwards and discards the texture itself.
  GpuDevice::discard(GpuDevice::Kind::FrameBuffer, frameBuffer_);
  GpuDevice::discard(GpuDevice::Kind::RenderBuffer, depthBuffer_);
}

Asset<RenderTexture> RenderTexture::create(int width, int height, int depthBits, int mipLevels) {
  if (width <= 0 || height <= 0) return nullptr;
  Asset<RenderTexture> texture(new RenderTexture());
  texture->width_ = width;
  texture->height_ = height;
  texture->depthBits_ = depthBits;
  texture->mipLevels_ = mipLevels;
  texture->wrap = Wrap::Clamp;
  // With an open device the target is made at once, so that a failure shows here.
  if (GpuDevice::isOpen() && !GpuTextures::bindTarget(*texture)) return nullptr;
  return texture;
}

void RenderTexture::release() { GpuTextures::release(*this); }

std::vector<Color32> RenderTexture::readPixels() const {
  return GpuDevice::isOpen() ? GpuTextures::read(*this) : std::vector<Color32>();
}

}  // namespace engine
