#pragma once

#include "engine/graphics/Camera.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/UiDrawList.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/PointerEvent.hpp"

#include <optional>
#include <vector>

namespace engine {

class Graphic;
struct GraphicMesh;

// What a canvas keeps from one frame to the next: its graphics in drawing order, and the list that shows them. Inside
// screens only.
struct CanvasContents {
  // Something below the nearest canvas came, went, changed its size or its place in the tree.
  static void changeStructure(const Transform& where);
  // The canvas that draws what stands here: the nearest upward that has an order of its own; none outside of all.
  static Canvas* ownerOf(const Transform& where);
  static CanvasContents& of(Canvas& canvas) { return *canvas.contents_; }

  // All that draw something in this frame, back to front.
  static const std::vector<Canvas*>& shown();
  // Layouts of all canvases, once a frame, also when nothing is drawn.
  static void arrangeAll();
  // What the renderer gets.
  static void collectLayers(std::vector<UiLayer>& layers);
  static void add(Canvas& canvas);
  static void remove(Canvas& canvas);

  // Fills the screen, or stands in front of its camera.
  static void fit(Canvas& canvas);
  static Ref<Camera> cameraOf(Canvas& canvas);
  // A screen position on the plane of something on a canvas, in its own space; none when it cannot be seen there.
  static std::optional<Vector2> pointOn(const Transform& plane, Vector2 pixel);
  static const GraphicMesh& meshOf(Graphic& graphic);

  void updateStructure(Canvas& canvas);
  void updateList(Canvas& canvas);
  // Front to back; none for the raycaster: below any.
  void hit(Canvas& canvas, Vector2 pixel, const GraphicRaycaster* raycaster, std::vector<PointerHit>& hits);

  struct Entry {
    Ref<Graphic> graphic;
    Ref<GraphicRaycaster> raycaster;  // the nearest above; none: takes no hits
    float alpha = 1;
    std::int32_t mask = -1;  // the entry of the innermost mask around it
    std::uint8_t maskDepth = 0;
    std::int8_t maskStep = 0;  // 1 opens a mask, -1 closes the one in `mask`
    bool hidden = false;       // a mask that is not seen itself
    bool outside = false;
    std::uint32_t firstBatch = 0, batchEnd = 0;
  };
  std::vector<Entry> entries;
  UiDrawList list;
  bool structureChanged = true;
  bool looksChanged = true;
  bool hasLayout = false;

private:
  struct Surroundings;
  struct Found;
  // False when the object and all below it are not this canvas's to draw.
  bool look(const SceneObject& object, bool isRoot, Found& found);
  void collect(Transform& node, Surroundings around, bool isRoot);
  void draw(Entry& entry, float pixelsPerUnit);
};

}  // namespace engine
