#pragma once

#include "engine/graphics/Graphics.hpp"
#include "engine/graphics/ShaderSource.hpp"

#include <cstdint>

namespace engine {

class DrawQueue;
class RenderTexture;
struct UiLayer;

// Hands queues and canvases to the graphics device; only while it is open.
class Painter {
public:
  // A part of a target in pixels from its lower left corner; none: the screen. False when it cannot be drawn into.
  static bool begin(RenderTexture* target, const Rect& pixels);
  // Draws what throws shadows into the map that the shadowed items of later queues read.
  static void drawShadows(DrawQueue& queue, const WorldBlock& world);
  static void clear(bool color, bool depth, const Color& background);
  // Sorts the queue first. False when a material could not be drawn with.
  static bool draw(DrawQueue& queue, const WorldBlock& world);
  static void draw(const UiLayer& layer, const WorldBlock& world);

  static constexpr int shadowMapSize = 1024;
  static Graphics::Statistics statistics;
  static bool invertCulling;
};

}  // namespace engine
