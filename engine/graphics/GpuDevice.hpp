#pragma once

#include "engine/graphics/Color32.hpp"
#include "engine/graphics/Graphics.hpp"

#include <cstdint>
#include <optional>
#include <vector>

namespace engine {

class Mesh;
class RenderTexture;
class Texture;

// The graphics device behind all drawing, for the .cpp files of this folder. Nothing here may be called while it is not
// open, but isOpen and the discards.
class GpuDevice {
public:
  // A picture of this size without any window system; throws std::runtime_error when there is no driver.
  static void openOffscreen(int width, int height, std::optional<int> samples);
  // The window's context is current on this thread.
  static void openInWindow(int width, int height, std::optional<int> samples);
  static void close();
  static bool isOpen();
  static Graphics::Device describe();

  static void resizeScreen(int width, int height);
  static int screenWidth();
  static int screenHeight();
  // The picture that cameras and canvases draw.
  static void bindScreen();
  // Samples a pixel of that picture.
  static int samples();
  // Copies it to these pixels of the window, which shows it after its next swap. The rest is black.
  static void showInWindow(const Rect& area);
  // Rows from the bottom up.
  static std::vector<Color32> readScreen();

  // Names to delete when the device is next used; any thread.
  enum class Kind : std::uint8_t { Texture, FrameBuffer, RenderBuffer, Buffer, VertexArray };
  static void discard(Kind kind, std::uint32_t name);
  static void deleteDiscarded();
};

struct GpuTextures {
  // Hands over what has changed; none binds white. Clamped, whatever the texture says: pictures that are shown once.
  static void bind(int unit, const Texture* texture, bool clamped = false);
  // False when the device cannot make it.
  static bool bindTarget(RenderTexture& target);
  static void release(Texture& texture);
  static void release(RenderTexture& texture);
  static void copy(const Texture& from, Texture& to, int x, int y);
  static std::vector<Color32> read(const RenderTexture& texture);

private:
  static void upload(Texture& texture);
  static bool create(RenderTexture& texture);
};

struct GpuMeshes {
  // Where a vertex's parts and an instance's placement arrive.
  enum Attribute {
    Position,
    Normal,

    Color,
    Uv,
    BoneIndexes = Uv + 2,
    BoneWeights,
    Placement,
    Count = Placement + 3
  };

  // Hands over what has changed and binds it; false when there is nothing to draw.
  static bool bind(const Mesh& mesh);
  static void release(Mesh& mesh);

private:
  static void upload(Mesh& mesh);
};

}  // namespace engine
