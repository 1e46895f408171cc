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

// What a canvas keeps from one frame to the next: its graphics in drawing order, and the list of what is drawn. Used
// only in this folder.
struct CanvasContents {
  // Called when something below the nearest canvas was added, removed, resized or moved in the tree.
  static void changeStructure(const Transform& where);
  // The canvas that draws the object `where`: going upwards, the first one with an order of its own, otherwise the
  // topmost. Null if there is no canvas above.
  static Canvas* ownerOf(const Transform& where);
  static CanvasContents& of(Canvas& canvas) { return *canvas.contents_; }

  // All canvases that draw something in this frame, back to front.
  static const std::vector<Canvas*>& shown();
  // Arranges the layouts of all canvases, once a frame, even if nothing is drawn.
  static void arrangeAll();
  // Collects the layers that the renderer draws.
  static void collectLayers(std::vector<UiLayer>& layers);
  static void add(Canvas& canvas);
  static void remove(Canvas& canvas);

  // Places the canvas so that it fills the screen, or the view of its camera.
  static void fit(Canvas& canvas);
  static Ref<Camera> cameraOf(Canvas& canvas);
  // Converts a screen position to a point in the local space of `plane`, on its plane. Returns nullopt if the object
  // has no canvas, its canvas no camera, or the plane is seen from its edge.
  static std::optional<Vector2> pointOn(const Transform& plane, Vector2 pixel);
  static const GraphicMesh& meshOf(Graphic& graphic);

  void updateStructure(Canvas& canvas);
  void updateList(Canvas& canvas);
  // Adds the graphics under `pixel`, front to back: those below `raycaster`, or below any if it is null.
  void hit(Canvas& canvas, Vector2 pixel, const GraphicRaycaster* raycaster, std::vector<PointerHit>& hits);

  struct Entry {
    Ref<Graphic> graphic;
    Ref<GraphicRaycaster> raycaster;  // the nearest one above; null: the graphic cannot be hit
    float alpha = 1;
    std::int32_t mask = -1;  // index of the innermost mask's entry; -1: no mask
    std::uint8_t maskDepth = 0;
    std::int8_t maskStep = 0;  // 1 opens a mask, -1 closes the one at the index `mask`
    bool hidden = false;       // a mask that is not shown itself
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
  // Returns false if another canvas draws the object and everything below it, or if its canvas is disabled.
  bool look(const SceneObject& object, bool isRoot, Found& found);
  void collect(Transform& node, Surroundings around, bool isRoot);
  void draw(Entry& entry, float pixelsPerUnit);
};

}  // namespace engine
