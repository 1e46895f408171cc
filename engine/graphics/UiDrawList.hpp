#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "engine/scene/Ref.hpp"

#include <cstdint>
#include <vector>

namespace engine {

class Camera;
class Material;
class Texture;

struct UiVertex {
  Vector3 position;  // pixels for an overlay canvas, else world space
  Vector2 uv;
  Vector2 uv2;
  Color color;
};

// What a canvas shows in this frame, back to front. Screens fill it, the renderer draws it.
struct UiDrawList {
  struct Batch {
    Asset<Texture> texture;    // none: plain colour
    Asset<Material> material;  // none: the standard one
    std::uint32_t firstIndex = 0;
    std::uint32_t indexCount = 0;
    // Masks nest: a batch shows where this many masks above it have drawn. A mask draws itself with `mask` +1, and once
    // more with -1 when what it masks is done.
    std::uint8_t maskDepth = 0;
    std::int8_t mask = 0;
    bool hidden = false;   // a mask that is not seen itself
    bool outside = false;  // shows only where the innermost mask has not drawn
  };

  std::vector<UiVertex> vertices;
  std::vector<std::uint32_t> indices;
  std::vector<Batch> batches;

  void clear();
};

// One canvas of this frame.
struct UiLayer {
  const UiDrawList* list = nullptr;  // stays as it is until the next frame's collecting
  Ref<Camera> camera;                // none: in pixels of the screen, on top of everything
  std::int32_t order = 0;            // a higher one comes in front
  std::int32_t layer = 5;            // of the canvas's object, for the camera's mask
  Vector3 position;                  // with a camera: decides between canvases and transparent things of one order
};

// Called just before a frame is drawn. Layers of one order keep the order in which they were added.
using UiCollector = void (*)(std::vector<UiLayer>& layers);
void setUiCollector(UiCollector collector);

}  // namespace engine
