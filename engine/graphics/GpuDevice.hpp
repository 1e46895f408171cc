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

// The graphics device behind all drawing, only for the .cpp files of this folder. While it is not open, only isOpen and
// what discards device objects may be called.
class GpuDevice {
public:
  // Draws to a picture of this size without any window system. Throws std::runtime_error if there is no driver.
  static void openOffscreen(int width, int height, std::optional<int> samples);
  // The graphics context of the window must be current on this thread.
  static void openInWindow(int width, int height, std::optional<int> samples);
  static void close();
  static bool isOpen();
  static Graphics::Device describe();

  static void resizeScreen(int width, int height);
  static int screenWidth();
  static int screenHeight();
  // Lets a software driver colour the triangles given so far while the rest follows. Its threads would wait for the
  // whole picture otherwise. Does nothing on other drivers.
  static void drawEarly();
  // Binds the picture into which cameras and canvases draw.
  static void bindScreen();
  // Samples per pixel of that picture.
  static int samples();
  // Copies the picture to `area` of the window, in pixels, and makes the rest black. The window shows it after its next
  // swap.
  static void showInWindow(const Rect& area);
  // Returns the rows of the picture from the bottom up.
  static std::vector<Color32> readScreen();

  // Notes device objects that are deleted when the device is next used; any thread.
  enum class Kind : std::uint8_t { Texture, FrameBuffer, RenderBuffer, Buffer, VertexArray };
  static void discard(Kind kind, std::uint32_t name);
  static void deleteDiscarded();
};

struct GpuTextures {
  // Uploads what has changed, then binds the texture; null binds a white one. `clamped` replaces the texture's own
  // `wrap`, for pictures that are not repeated.
  static void bind(int unit, const Texture* texture, bool clamped = false);
  // Returns false if the device cannot create the target.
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
  // The attribute locations of a vertex's values and of an instance's placement.
  enum Attribute { Position, Normal, Color, Uv, BoneIndexes = Uv + 2, BoneWeights, Placement, Count = Placement + 3 };

  // Uploads what has changed and binds the mesh. Returns false if there is nothing to draw.
  static bool bind(const Mesh& mesh);
  static void release(Mesh& mesh);

private:
  static void upload(Mesh& mesh);
};

}  // namespace engine
