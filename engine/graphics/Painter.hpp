#pragma once

#include "engine/graphics/Graphics.hpp"
#include "engine/graphics/ShaderSource.hpp"

#include <cstdint>

namespace engine {

class DrawQueue;
class RenderTexture;
struct UiLayer;

// Draws queues and canvases with the graphics device, which must be open.
class Painter {
public:
  // Begins to draw into a part of `target`, in pixels from its lower left corner; null is the screen. Returns false if
  // the target cannot be drawn into.
  static bool begin(RenderTexture* target, const Rect& pixels);
  // Draws a queue into the shadow map, which the shadowed items of later queues use.
  static void drawShadows(DrawQueue& queue, const WorldBlock& world);
  static void clear(bool color, bool depth, const Color& background);
  // Sorts the queue and draws it. Returns false if a material could not be used.
  static bool draw(DrawQueue& queue, const WorldBlock& world);
  static void draw(const UiLayer& layer, const WorldBlock& world);

  static constexpr int shadowMapSize = 1024;
  static Graphics::Statistics statistics;
  static bool invertCulling;
};

}  // namespace engine
