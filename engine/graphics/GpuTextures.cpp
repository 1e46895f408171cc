/*
 * Brings textures to the device when they are first bound, later sends only the rows that changed,
 * and lets render textures serve as targets. `bind` is the way in for sampling, `bindTarget` the
 * way in for drawing, and both create on first use what is missing. Drawing and copying change
 * only the largest level and set `mipMapsOld_`, so that the next `bind` rebuilds the smaller ones.
 * `release` marks all rows as changed, and the next use uploads the texture again.
 */
#include "engine/graphics/GpuDevice.hpp"
#include "engine/graphics/Texture.hpp"

#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>

#include <bit>

namespace engine {

namespace {

// Counts the halvings down to one pixel: 256 x 64 has bit_width(256) = 9 levels.
int allLevels(int width, int height) { return std::bit_width(static_cast<unsigned>(std::max(width, height))); }

void makeStorage(int width, int height, int levels) {
  // At 256 x 64, level 7 would come out as 2 x 0, so each side is kept at 1 or more.
  for (int level = 0; level < levels; ++level)
    glTexImage2D(GL_TEXTURE_2D,
        level,
        GL_RGBA8,
        std::max(1, width >> level),
        std::max(1, height >> level),
        0,
        GL_RGBA,
        GL_UNSIGNED_BYTE,
        nullptr);
  // OpenGL otherwise expects levels down to 1 x 1, and a texture with fewer is incomplete when its
  // filter reads mip maps.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, levels - 1);
}

GLint wrapMode(Texture::Wrap wrap) {
  switch (wrap) {
    case Texture::Wrap::Clamp: return GL_CLAMP_TO_EDGE;
    case Texture::Wrap::Repeat: return GL_REPEAT;
    case Texture::Wrap::Mirror: return GL_MIRRORED_REPEAT;
  }
  return GL_REPEAT;
}

void setSampling(const Texture& texture, Texture::Wrap wrap) {
  const bool linear = texture.filter == Texture::Filter::Linear;
  // A filter that reads mip maps may be chosen only if the texture has them.
  const GLint smaller = !texture.mipMaps() ? (linear ? GL_LINEAR : GL_NEAREST)
                                           : (linear ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST_MIPMAP_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, smaller);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, linear ? GL_LINEAR : GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrapMode(wrap));
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrapMode(wrap));
}

}  // namespace

// Leaves the texture bound to the active unit, where `bind` goes on to set its sampling.
void GpuTextures::upload(Texture& texture) {
  if (texture.gpuTexture_ == 0) {
    glGenTextures(1, &texture.gpuTexture_);
    glBindTexture(GL_TEXTURE_2D, texture.gpuTexture_);
    const int all = allLevels(texture.width_, texture.height_);
    makeStorage(texture.width_, texture.height_, texture.mipLevels_ == 0 ? all : std::min(all, texture.mipLevels_));
    // A new texture has OpenGL's default sampling. No state computed in `bind` is 0, so `bind`
    // will set it.
    texture.gpuState_ = 0;
  } else {
    glBindTexture(GL_TEXTURE_2D, texture.gpuTexture_);
  }
  // `dirtyTo_` is the row after the last changed one. For rows 10 to 12 at a width of 64, two rows
  // are sent, from pixel 640 on.
  if (texture.dirtyTo_ > texture.dirtyFrom_ && !texture.pixels_.empty()) {
    glTexSubImage2D(GL_TEXTURE_2D,
        0,
        0,
        texture.dirtyFrom_,
        texture.width_,
        texture.dirtyTo_ - texture.dirtyFrom_,
        GL_RGBA,
        GL_UNSIGNED_BYTE,
        texture.pixels_.data() + static_cast<std::size_t>(texture.dirtyFrom_) * texture.width_);
    if (texture.mipMaps()) glGenerateMipmap(GL_TEXTURE_2D);
  }
  // Reset even if there were no pixels to send, or each `bind` would upload again.
  texture.dirtyFrom_ = texture.dirtyTo_ = 0;
}

void GpuTextures::bind(int unit, const Texture* asked, bool clamped) {
  // A texture without width is replaced by white, just like null.
  Texture& texture = const_cast<Texture&>(asked && asked->width_ > 0 ? *asked : *Texture::white());
  // Comes first because the calls below act on the active unit.
  glActiveTexture(GL_TEXTURE0 + unit);
  if (texture.gpuTexture_ == 0 || texture.dirtyTo_ > texture.dirtyFrom_)
    upload(texture);
  else
    glBindTexture(GL_TEXTURE_2D, texture.gpuTexture_);
  if (texture.mipMapsOld_) {
    glGenerateMipmap(GL_TEXTURE_2D);
    texture.mipMapsOld_ = false;
  }
  const Texture::Wrap wrap = clamped ? Texture::Wrap::Clamp : texture.wrap;
  // Packs both settings into one number to compare. A filter of 1 and a wrap of 2 give 1 + 16 +
  // 512 = 529.
  const std::uint32_t state =
      1u + (static_cast<std::uint32_t>(texture.filter) << 4) + (static_cast<std::uint32_t>(wrap) << 8);
  if (texture.gpuState_ != state) {
    setSampling(texture, wrap);
    texture.gpuState_ = state;
  }
}

bool GpuTextures::create(RenderTexture& texture) {
  upload(texture);
  glGenFramebuffers(1, &texture.frameBuffer_);
  glBindFramebuffer(GL_FRAMEBUFFER, texture.frameBuffer_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.gpuTexture_, 0);
  if (texture.depthBits_ > 0) {
    glGenRenderbuffers(1, &texture.depthBuffer_);
    glBindRenderbuffer(GL_RENDERBUFFER, texture.depthBuffer_);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, texture.width_, texture.height_);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, texture.depthBuffer_);
  }
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
    // Gives back what was made so far and sets `frameBuffer_` to 0, so the next `bindTarget` tries
    // again.
    release(texture);
    return false;
  }
  // New storage has undefined contents. The scissor box and the colour mask would keep glClear
  // from reaching all of it.
  glDisable(GL_SCISSOR_TEST);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  return true;
}

bool GpuTextures::bindTarget(RenderTexture& target) {
  if (target.frameBuffer_ == 0 && !create(target)) return false;
  glBindFramebuffer(GL_FRAMEBUFFER, target.frameBuffer_);
  target.mipMapsOld_ = target.mipMaps();
  return true;
}

// Forgets the name at once, while the object itself waits for `deleteDiscarded`.
void GpuTextures::release(Texture& texture) {
  GpuDevice::discard(GpuDevice::Kind::Texture, texture.gpuTexture_);
  texture.gpuTexture_ = 0;
  texture.dirtyFrom_ = 0;
  texture.dirtyTo_ = texture.height_;
}

void GpuTextures::release(RenderTexture& texture) {
  GpuDevice::discard(GpuDevice::Kind::FrameBuffer, texture.frameBuffer_);
  GpuDevice::discard(GpuDevice::Kind::RenderBuffer, texture.depthBuffer_);
  texture.frameBuffer_ = texture.depthBuffer_ = 0;
  // The cast chooses the other overload; without it, this one would call itself without end.
  release(static_cast<Texture&>(texture));
}

void GpuTextures::copy(const Texture& from, Texture& to, int x, int y) {
  bind(0, &from);
  GLuint source = 0;
  glGenFramebuffers(1, &source);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
  glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, from.gpuTexture_, 0);
  // Pending rows of `to` have to be uploaded before the copy, or a later upload would overwrite
  // it.
  bind(0, &to);
  // Cuts the copy to what lies inside `to`. A source 32 wide at x = -10 fills columns 0 to 21 from
  // its own columns 10 to 31.
  const int left = std::max(0, x), bottom = std::max(0, y);
  const int right = std::min(to.width_, x + from.width_), top = std::min(to.height_, y + from.height_);
  if (right > left && top > bottom)
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, left, bottom, left - x, bottom - y, right - left, top - bottom);
  glDeleteFramebuffers(1, &source);
  to.mipMapsOld_ = to.mipMaps();
}

std::vector<Color32> GpuTextures::read(const RenderTexture& texture) {
  // A target that was never bound for drawing has no frame buffer and gives an empty list.
  if (texture.frameBuffer_ == 0) return {};
  std::vector<Color32> pixels(static_cast<std::size_t>(texture.width_) * texture.height_);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, texture.frameBuffer_);
  glReadPixels(0, 0, texture.width_, texture.height_, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return pixels;
}

}  // namespace engine
