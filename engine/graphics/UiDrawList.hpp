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
  Vector3 position;  // in pixels for an overlay canvas, otherwise in world space
  Vector2 uv;
  Vector2 uv2;
  Color color;
};

// What a canvas shows in this frame, back to front. The canvas fills it, and the renderer draws it.
struct UiDrawList {
  struct Batch {
    Asset<Texture> texture;    // null: plain colour
    Asset<Material> material;  // null: the standard material
    std::uint32_t firstIndex = 0;
    std::uint32_t indexCount = 0;
    // Masks can be nested: a batch shows only inside the innermost `maskDepth` masks around it. A mask is drawn with
    // `mask` 1 before what it masks, and again with -1 after it.
    std::uint8_t maskDepth = 0;
    std::int8_t mask = 0;
    bool hidden = false;   // a mask that is not shown itself
    bool outside = false;  // shows only outside the innermost mask
  };

  std::vector<UiVertex> vertices;
  std::vector<std::uint32_t> indices;
  std::vector<Batch> batches;

  void clear();
};

// The list of one canvas, and where it belongs in this frame.
struct UiLayer {
  const UiDrawList* list = nullptr;  // does not change until the layers of the next frame are collected
  Ref<Camera> camera;                // null: positions are pixels of the screen, in front of everything
  std::int32_t order = 0;            // a layer with a higher order is in front
  std::int32_t layer = 5;            // of the canvas's object, for the camera's culling mask
  Vector3 position;  // with a camera: its distance decides between canvases and transparent objects of the same order
};

// Called just before a frame is drawn. Layers with the same order stay in the order in which they were added.
using UiCollector = void (*)(std::vector<UiLayer>& layers);
void setUiCollector(UiCollector collector);

}  // namespace engine
