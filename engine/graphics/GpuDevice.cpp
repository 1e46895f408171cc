/*
 * Keeps the picture into which the engine draws, a frame buffer outside any window, and copies it
 * to the window or back to memory. Both ways of opening end in `start`, which needs a current
 * context, sets the lasting OpenGL state and makes the picture. `close` frees the picture but
 * leaves an offscreen context alive. The state in `device` has no lock, so its users have to stay
 * on the thread of the context. Names of device objects to be deleted take another path: they
 * gather in a locked list until `deleteDiscarded` runs with the context.
 */
#include "engine/graphics/GpuDevice.hpp"

#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/Texture.hpp"

#define GL_GLEXT_PROTOTYPES
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GL/glcorearb.h>

#include <algorithm>
#include <bit>
#include <mutex>
#include <stdexcept>
#include <string>
#include <string_view>

namespace engine {

namespace {

// Used when the caller gives no number, except in a window on a software driver, which gets 1.
constexpr int smoothSamples = 4;

struct ScreenTarget {
  int width = 0, height = 0;
  GLuint frameBuffer = 0, color = 0, depth = 0;
  // A copy with one sample per pixel, for reading and showing a picture that has several. Otherwise 0.
  GLuint plainFrameBuffer = 0, plainColor = 0;
};

struct Device {
  bool open = false;
  EGLDisplay display = EGL_NO_DISPLAY;
  // Set by `openOffscreen` only; a window brings its own context.
  EGLContext context = EGL_NO_CONTEXT;
  bool software = false;
  int samples = 1;
  ScreenTarget screen;
};
Device device;

std::mutex discardedLock;
// Names wait here because OpenGL can delete them only where the context is current.
std::vector<std::pair<GpuDevice::Kind, GLuint>> discarded;

// A `sampleCount` of 0 gives plain storage without multisampling.
GLuint makeRenderBuffer(GLenum format, int width, int height, int sampleCount) {
  GLuint name = 0;
  glGenRenderbuffers(1, &name);
  glBindRenderbuffer(GL_RENDERBUFFER, name);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, sampleCount, format, width, height);
  return name;
}

// `depth` may be 0, for a picture that only receives copied colours. The new frame buffer stays
// bound.
GLuint makeFrameBuffer(GLuint color, GLuint depth) {
  GLuint name = 0;
  glGenFramebuffers(1, &name);
  glBindFramebuffer(GL_FRAMEBUFFER, name);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, color);
  if (depth) glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depth);
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
    throw std::runtime_error("The graphics driver cannot make the screen's picture.");
  return name;
}

// OpenGL ignores the name 0, so this also works when there is no plain copy.
void freeScreen() {
  ScreenTarget& s = device.screen;
  const GLuint frameBuffers[] = {s.frameBuffer, s.plainFrameBuffer};
  const GLuint renderBuffers[] = {s.color, s.depth, s.plainColor};
  glDeleteFramebuffers(2, frameBuffers);
  glDeleteRenderbuffers(3, renderBuffers);
  s = {};
}

void makeScreen(int width, int height) {
  ScreenTarget& s = device.screen;
  s.width = width;
  s.height = height;
  // One sample is stored as 0, because a count of 1 would still make a multisampled buffer, which
  // glReadPixels cannot read.
  const int stored = device.samples > 1 ? device.samples : 0;
  s.color = makeRenderBuffer(GL_RGBA8, width, height, stored);
  s.depth = makeRenderBuffer(GL_DEPTH24_STENCIL8, width, height, stored);
  s.frameBuffer = makeFrameBuffer(s.color, s.depth);
  if (stored == 0) return;
  s.plainColor = makeRenderBuffer(GL_RGBA8, width, height, 0);
  s.plainFrameBuffer = makeFrameBuffer(s.plainColor, 0);
}

// Binds the picture for reading, with one sample per pixel.
void resolveScreen() {
  // The scissor box would cut off the blit below, and also the one that `showInWindow` does
  // afterwards.
  const ScreenTarget& s = device.screen;
  glDisable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, s.frameBuffer);
  if (s.plainFrameBuffer == 0) return;
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, s.plainFrameBuffer);
  // OpenGL cannot scale while it merges samples, so both sizes are equal here and `showInWindow`
  // scales in a second blit.
  glBlitFramebuffer(0, 0, s.width, s.height, 0, 0, s.width, s.height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, s.plainFrameBuffer);
}

// A driver that passes its work on to a software driver contains that one's name, too.
bool drawsInSoftware() {
  // glGetString returns null on an error, and a string_view must not be made from null.
  const auto* const name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  const std::string_view renderer = name ? name : "";
  return std::ranges::any_of(std::initializer_list<std::string_view>{"llvmpipe", "softpipe", "Software Rasterizer"},
      [&](std::string_view software) { return renderer.find(software) != renderer.npos; });
}

// The attribute values belong to the context and not to a vertex array, so setting them once
// serves all meshes.
void start(int width, int height, int samples) {
  // The values of attributes that a mesh does not have: white, facing upwards, not moved.
  glVertexAttrib3f(GpuMeshes::Normal, 0, 1, 0);
  glVertexAttrib4f(GpuMeshes::Color, 1, 1, 1, 1);
  for (int i = 0; i < 2; ++i) glVertexAttrib2f(GpuMeshes::Uv + i, 0, 0);
  // The rows become (1, 0, 0, 0), (0, 1, 0, 0) and (0, 0, 1, 0), an identity matrix without its
  // last row.
  for (int row = 0; row < 3; ++row) glVertexAttrib4f(GpuMeshes::Placement + row, row == 0, row == 1, row == 2, 0);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  // Corners that run clockwise make a front face; OpenGL's default is the opposite.
  glFrontFace(GL_CW);
  // `makeScreen` reads the samples, so they have to be set before it.
  device.samples = samples;
  device.software = drawsInSoftware();
  makeScreen(width, height);
  // Comes last, so the device does not count as open if `makeScreen` throws.
  device.open = true;
}

}  // namespace

void GpuDevice::openOffscreen(int width, int height, std::optional<int> samples) {
  const int chosen = samples.value_or(smoothSamples);
  // The context of an earlier call is used again, and only the picture is new.
  if (device.context != EGL_NO_CONTEXT) return start(width, height, chosen);
  const auto fail = [](const char* step) {
    throw std::runtime_error(std::string("Drawing offscreen needs a graphics driver: ") + step + " failed.");
  };
  // The surfaceless platform needs no display server. Where it is not available, the default
  // display is tried.
  device.display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
  if (device.display == EGL_NO_DISPLAY || !eglInitialize(device.display, nullptr, nullptr)) {
    device.display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    if (!eglInitialize(device.display, nullptr, nullptr)) fail("eglInitialize");
  }
  // EGL creates contexts for the API bound last, and starts with OpenGL ES, so this has to precede
  // eglCreateContext.
  if (!eglBindAPI(EGL_OPENGL_API)) fail("eglBindAPI");
  const EGLint wanted[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_RENDERABLE_TYPE, EGL_OPENGL_BIT, EGL_NONE};
  EGLConfig config = nullptr;
  EGLint count = 0;
  // The call succeeds even if no configuration matches, so the count is checked as well.
  if (!eglChooseConfig(device.display, wanted, &config, 1, &count) || count == 0) fail("eglChooseConfig");
  const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION,
      3,
      EGL_CONTEXT_MINOR_VERSION,
      3,
      EGL_CONTEXT_OPENGL_PROFILE_MASK,
      EGL_CONTEXT_OPENGL_CORE_PROFILE_BIT,
      EGL_NONE};
  device.context = eglCreateContext(device.display, config, EGL_NO_CONTEXT, version);
  if (device.context == EGL_NO_CONTEXT) fail("eglCreateContext");
  // Drawing goes to frame buffer objects, so a surface is not needed.
  if (!eglMakeCurrent(device.display, EGL_NO_SURFACE, EGL_NO_SURFACE, device.context)) {
    // Drivers that cannot do without a surface get a small one.
    const EGLint size[] = {EGL_WIDTH, 1, EGL_HEIGHT, 1, EGL_NONE};
    const EGLSurface surface = eglCreatePbufferSurface(device.display, config, size);
    if (!eglMakeCurrent(device.display, surface, surface, device.context)) fail("eglMakeCurrent");
  }
  start(width, height, chosen);
}

void GpuDevice::openInWindow(int width, int height, std::optional<int> samples) {
  // The driver is asked before `start` because the default depends on it: 1 sample in software,
  // otherwise 4.
  start(width, height, samples.value_or(drawsInSoftware() ? 1 : smoothSamples));
}

// An offscreen context stays for the next application in this process, because programs and standard assets belong to
// it.
void GpuDevice::close() {
  if (!device.open) return;
  freeScreen();
  deleteDiscarded();
  device.open = false;
}

bool GpuDevice::isOpen() { return device.open; }

Graphics::Device GpuDevice::describe() {
  GLint layers = 0, major = 0, minor = 0;
  glGetIntegerv(GL_MAX_ARRAY_TEXTURE_LAYERS, &layers);
  glGetIntegerv(GL_MAJOR_VERSION, &major);
  glGetIntegerv(GL_MINOR_VERSION, &minor);
  const auto* const version = reinterpret_cast<const char*>(glGetString(GL_VERSION));
  // Version 4.0 passes by `major > 3`, 3.3 by the second condition, and 3.2 fails both.
  return {"OpenGL " + std::string(version ? version : ""), layers > 1, major > 3 || (major == 3 && minor >= 3)};
}

int GpuDevice::samples() { return device.samples; }
int GpuDevice::screenWidth() { return device.screen.width; }
int GpuDevice::screenHeight() { return device.screen.height; }

void GpuDevice::resizeScreen(int width, int height) {
  if (width == device.screen.width && height == device.screen.height) return;
  // The old contents are lost, and the new picture is undefined until something is drawn.
  freeScreen();
  makeScreen(width, height);
}

void GpuDevice::drawEarly() {
  if (device.software) glFlush();
}

void GpuDevice::bindScreen() { glBindFramebuffer(GL_FRAMEBUFFER, device.screen.frameBuffer); }

void GpuDevice::showInWindow(const Rect& area) {
  resolveScreen();
  const ScreenTarget& s = device.screen;
  const auto pixel = [](float at) { return static_cast<int>(std::lround(at)); };
  const int left = pixel(area.x), bottom = pixel(area.y), width = pixel(area.width), height = pixel(area.height);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  // The scissor test is off since `resolveScreen`, so the clear reaches the whole window.
  if (area.x > 0 || area.y > 0) {
    constexpr float black[] = {0, 0, 0, 1};
    glClearBufferfv(GL_COLOR, 0, black);
  }
  // Equal sizes copy pixel by pixel; showing 800 x 600 in an area of 1600 x 1200 blends
  // neighbours.
  glBlitFramebuffer(0,
      0,
      s.width,
      s.height,
      left,
      bottom,
      left + width,
      bottom + height,
      GL_COLOR_BUFFER_BIT,
      width == s.width && height == s.height ? GL_NEAREST : GL_LINEAR);
}

std::vector<Color32> GpuDevice::readScreen() {
  resolveScreen();
  std::vector<Color32> pixels(static_cast<std::size_t>(device.screen.width) * device.screen.height);
  // Writes straight into the vector, so a Color32 has to be four bytes in the order red, green,
  // blue, alpha.
  glReadPixels(0, 0, device.screen.width, device.screen.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return pixels;
}

void GpuDevice::discard(Kind kind, std::uint32_t name) {
  // OpenGL gives no object the name 0, so callers can pass fields that were never filled in.
  if (name == 0) return;
  const std::lock_guard lock(discardedLock);
  discarded.emplace_back(kind, name);
}

void GpuDevice::deleteDiscarded() {
  // Held until the list is cleared, so a name from another thread waits and is not dropped
  // undeleted.
  const std::lock_guard lock(discardedLock);
  for (const auto& [kind, name] : discarded) {
    switch (kind) {
      case Kind::Texture: glDeleteTextures(1, &name); break;
      case Kind::FrameBuffer: glDeleteFramebuffers(1, &name); break;
      case Kind::RenderBuffer: glDeleteRenderbuffers(1, &name); break;
      case Kind::Buffer: glDeleteBuffers(1, &name); break;
      case Kind::VertexArray: glDeleteVertexArrays(1, &name); break;
    }
  }
  discarded.clear();
}

}  // namespace engine
