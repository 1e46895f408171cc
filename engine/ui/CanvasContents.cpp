/*
 * Turns the graphics below each canvas into draw lists and finds the graphics under a pointer. The
 * work has two stages with a flag for each: updateStructure walks the tree, applies layouts and
 * fills `entries` in drawing order, and updateList turns the entries into vertices, indices and
 * batches. The first stage sets the flag of the second, so they must run in this order. Pointer
 * hits need only the first stage and read the same entries backwards. Canvases that merely group
 * their graphics are left to the one above that draws them.
 */
#include "engine/ui/CanvasContents.hpp"

#include "engine/scene/Scenes.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Layout.hpp"
#include "engine/ui/Screen.hpp"

#include <algorithm>
#include <optional>

namespace engine {
namespace {

// Not owned: Canvas::onEnable adds a canvas and onDisable removes it.
std::vector<Canvas*> canvases;  // enabled ones
// The result of shown(), filled anew by each call. Code that loops over it must not call shown()
// again.
std::vector<Canvas*> shownCanvases;
// Set while layouts are arranged. They change rectangles, and this must not count as another change of the structure.
bool arranging = false;
// Clears the flag also when a layout throws. Must not be nested, because the inner one would clear
// it too early.
struct Arranging {
  Arranging() { arranging = true; }
  ~Arranging() { arranging = false; }
};

// The mode of the topmost canvas counts for all canvases below it.
bool isWorld(Canvas& canvas) { return canvas.rootCanvas().mode() == Canvas::Mode::World; }
bool isOverlay(Canvas& canvas) { return canvas.rootCanvas().mode() == Canvas::Mode::Overlay; }

// Whether `a` comes before `b` in the order of the tree.
bool comesFirst(Transform& a, Transform& b) {
  const auto depthOf = [](Transform& transform) {
    int depth = 0;
    for (Transform* at = &transform; (at = at->parent().get());) ++depth;
    return depth;
  };
  int depthA = depthOf(a), depthB = depthOf(b);
  Transform *atA = &a, *atB = &b;
  // Lifts the deeper of the two until both are at the same depth. If they meet there, one is above
  // the other; otherwise both climb until they are siblings, whose indices decide.
  for (; depthA > depthB; --depthA) atA = atA->parent().get();
  for (; depthB > depthA; --depthB) atB = atB->parent().get();
  if (atA == atB) return &a == atA && &b != atB;  // one is above the other in the tree
  while (atA->parent() != atB->parent()) {
    atA = atA->parent().get();
    atB = atB->parent().get();
  }
  return atA->siblingIndex() < atB->siblingIndex();
}

// Overlays come last and so lie on top, whatever their order. After that the sorting order
// decides, then canvases in the world go behind those at a camera, and finally the tree decides.
// Two world canvases with equal orders count as equal.
bool liesBehind(Canvas* a, Canvas* b) {
  if (isOverlay(*a) != isOverlay(*b)) return isOverlay(*b);
  if (a->sortingOrder() != b->sortingOrder()) return a->sortingOrder() < b->sortingOrder();
  if (isWorld(*a) || isWorld(*b)) return !isWorld(*b) && isWorld(*a);
  return comesFirst(a->transform(), b->transform());
}

// The point in an object's local space at which a ray meets the object's plane. Returns nullopt if they are parallel.
std::optional<Vector2> meet(const Matrix4& placement, const Ray& ray) {
  const Vector3 x{placement.m[0], placement.m[1], placement.m[2]};
  const Vector3 y{placement.m[4], placement.m[5], placement.m[6]};
  const Vector3 toRay = ray.origin - placement.translation();
  // Solves u * x + v * y = toRay + s * direction for u and v by Cramer's rule. The axes contain
  // the object's scale, so the result is in local units: with an x axis of length 2, a point 6 to
  // the right has u = 3. The determinant also vanishes if the object is scaled to nothing.
  const float determinant = x.cross(y).dot(ray.direction);
  if (std::abs(determinant) < 1e-12f) return std::nullopt;
  return Vector2(toRay.cross(y).dot(ray.direction), x.cross(toRay).dot(ray.direction)) / determinant;
}

// Calls `action` for the canvases that may draw the object `where`: from the nearest one upwards to the first with an
// order of its own.
template <class Action> void forEachCanvasOver(const Transform& where, Action action) {
  for (const Transform* at = &where; at; at = at->parent().get()) {
    auto* const canvas = static_cast<Canvas*>(at->object().findComponent(classInfo<Canvas>()));
    if (!canvas) continue;
    // Comes before the test, so that the canvas with its own order is included.
    action(*canvas);
    if (canvas->overrideOrder()) break;
  }
}

// The ray from the eye through a pixel of the screen. Returns nullopt without a camera.
std::optional<Ray> rayThrough(Canvas& canvas, Vector2 pixel) {
  // An overlay is placed in the world with one unit per pixel, so the pixel itself is the origin
  // of the ray.
  if (isOverlay(canvas)) return Ray{Vector3(pixel), Vector3::forward};
  const Ref<Camera> camera = CanvasContents::cameraOf(canvas.rootCanvas());
  return camera ? std::optional(camera->screenPointToRay(pixel)) : std::nullopt;
}

// Pixels per unit, which decides the resolution of text. 0 for a canvas in the world, where it changes all the time.
float pixelsPerUnit(Canvas& canvas) { return isWorld(canvas) ? 0 : canvas.rootCanvas().scaleFactor(); }

bool covers(const Graphic& graphic, const Ray& ray) {
  const auto point = meet(graphic.transform().localToWorld(), ray);
  return point && graphic.area().contains(*point);
}

}  // namespace

void CanvasContents::changeStructure(const Transform& where) {
  if (arranging || where.object().isTemplate()) return;
  // Also marks canvases that only group their graphics, because one of them may draw for itself again.
  forEachCanvasOver(where, [](Canvas& canvas) { of(canvas).structureChanged = true; });
}

// The last canvas visited is the one that draws: the nearest with an order of its own, or else the
// topmost. Null if there is no canvas above.
Canvas* CanvasContents::ownerOf(const Transform& where) {
  Canvas* last = nullptr;
  forEachCanvasOver(where, [&last](Canvas& canvas) { last = &canvas; });
  return last;
}

void CanvasContents::add(Canvas& canvas) {
  // A static is initialised once, so the collector is registered with the first canvas that is
  // enabled.
  static const bool collecting = (setUiCollector(&collectLayers), true);
  (void)collecting;
  canvases.push_back(&canvas);
}
void CanvasContents::remove(Canvas& canvas) { std::erase(canvases, &canvas); }

const std::vector<Canvas*>& CanvasContents::shown() {
  shownCanvases.clear();
  for (Canvas* const canvas : canvases) {
    // Leaves out canvases that only group their graphics.
    if (ownerOf(canvas->transform()) != canvas) continue;
    // Done at every call, so that a new screen size or a moved camera takes effect.
    if (&canvas->rootCanvas() == canvas) fit(*canvas);
    // Inserts behind all equal canvases, which therefore keep the order in which they were
    // enabled.
    shownCanvases.insert(std::ranges::upper_bound(shownCanvases, canvas, liesBehind), canvas);
  }
  return shownCanvases;
}

void CanvasContents::collectLayers(std::vector<UiLayer>& layers) {
  for (Canvas* const canvas : shown()) {
    CanvasContents& contents = of(*canvas);
    // The list is built from the entries, so the structure has to be up to date first.
    contents.updateStructure(*canvas);
    contents.updateList(*canvas);
    if (contents.list.batches.empty()) continue;
    UiLayer layer;
    // Borrowed, not copied: the layer is valid only until this list is rebuilt or the canvas is
    // destroyed.
    layer.list = &contents.list;
    if (!isOverlay(*canvas)) {
      layer.camera = cameraOf(canvas->rootCanvas());
      // Without a camera, a canvas that is not an overlay is left out.
      if (!layer.camera) continue;
    }
    layer.order = canvas->sortingOrder();
    layer.layer = canvas->object().layer();
    layer.position = canvas->transform().position();
    layers.push_back(layer);
  }
}

void CanvasContents::arrangeAll() {
  // Applies the layouts without building draw lists. The mark for the lists stays set for
  // collectLayers.
  for (Canvas* const canvas : shown()) of(*canvas).updateStructure(*canvas);
}

Ref<Camera> CanvasContents::cameraOf(Canvas& canvas) {
  if (canvas.camera()) return canvas.camera();
  // Shared by all canvases that have no camera of their own.
  static Ref<Camera> found;
  static std::int32_t searchedIn = -1;
  if (found && found->activeAndEnabled()) return found;
  // While there is no usable camera, the scenes are searched at most once per frame.
  if (searchedIn == Time::frameCount()) return {};
  searchedIn = Time::frameCount();
  found = {};
  for (const Ref<Camera> camera : Scenes::findAll<Camera>())
    if (camera->activeAndEnabled() && (!found || camera->depth < found->depth)) found = camera;
  return found;
}

// Makes the canvas fill the screen. Expects a topmost canvas, which the callers check; one in the
// world keeps its own place and size.
void CanvasContents::fit(Canvas& canvas) {
  RectTransform* const rect = canvas.rectTransform();
  if (!rect || canvas.mode() == Canvas::Mode::World) return;
  const Vector2 screen(static_cast<float>(Screen::width()), static_cast<float>(Screen::height()));
  const float factor = canvas.scaleFactor();
  const Vector2 middle(0.5f, 0.5f);
  rect->setAnchorMin(middle);
  rect->setAnchorMax(middle);
  rect->setPivot(middle);
  // 1080 x 1920 pixels at factor 2 give 540 x 960 units, which the scale below enlarges to the
  // full screen again.
  rect->setSizeDelta(screen / factor);

  Vector3 position(screen * 0.5f);
  Quaternion rotation;
  float scale = factor;
  if (canvas.mode() == Canvas::Mode::Camera) {
    const Ref<Camera> camera = cameraOf(canvas);
    if (!camera) return;
    const Transform& eye = camera->transform();
    // The height of the visible area at the distance of the canvas, in metres: at 60 degrees and
    // 10 metres, 2 * 10 * tan(30°) = 11.55.
    const float height = camera->orthographic
                             ? 2 * camera->orthographicSize
                             : 2 * canvas.planeDistance() * std::tan(camera->fieldOfView * 0.5f * degreesToRadians);
    position = eye.position() + eye.forward() * canvas.planeDistance();
    rotation = eye.rotation();
    // Metres per pixel times pixels per unit. With 11.55 metres on 1920 pixels and factor 2, one
    // unit is 0.012 metres long.
    scale = height / screen.y * factor;
  }
  // This runs at each call of shown(), so a value that is still right is not written again.
  if (rect->position() != position) rect->setPosition(position);
  if (rect->rotation() != rotation) rect->setRotation(rotation);
  if (const Vector3 size(scale, scale, scale); rect->localScale() != size) rect->setLocalScale(size);
}

// What an object inherits from those above it. collect passes it by value, so whatever a branch
// adds is forgotten when its siblings are visited.
struct CanvasContents::Surroundings {
  float alpha = 1;
  bool takesHits = true;
  GraphicRaycaster* raycaster = nullptr;
  // The index in `entries` of the innermost mask around the object, or -1 without one.
  std::int32_t mask = -1;
  std::uint8_t maskDepth = 0;
  Canvas* canvas = nullptr;  // the one that draws what is found

  // Enters all objects above `node`, beginning with the root.
  void descendTo(const Transform& node) {
    // `node` itself is not entered, because collect does that. The order from the root down makes
    // the nearest raycaster the one that remains.
    if (!node.parent()) return;
    descendTo(*node.parent());
    enter(node.parent()->object());
  }

  void enter(const SceneObject& object) {
    for (Component* const component : object.components()) {
      if (component->isA<CanvasGroup>()) {
        const auto& group = static_cast<CanvasGroup&>(*component);
        if (!group.enabled()) continue;
        // Groups multiply: 0.5 below 0.5 gives 0.25.
        alpha *= group.alpha();
        takesHits = takesHits && group.blocksHits();
      } else if (component->isA<GraphicRaycaster>()) {
        raycaster = static_cast<GraphicRaycaster*>(component);
        // One disabled raycaster blocks the hits for everything below it, even if a nearer one is
        // enabled.
        takesHits = takesHits && raycaster->enabled();
      }
    }
  }
};

void CanvasContents::updateStructure(Canvas& canvas) {
  if (!structureChanged) return;
  // The groups and raycasters above a canvas also count if the canvas has an order of its own.
  Surroundings around;
  around.canvas = &canvas;
  around.descendTo(canvas.transform());

  entries.clear();
  hasLayout = false;
  {
    const Arranging now;
    collect(canvas.transform(), around, true);
  }
  // Cleared only after the layouts have run.
  structureChanged = false;
  // New entries do not know their batches yet, so the list has to follow.
  looksChanged = true;
}

// The enabled components of one object that matter for drawing.
struct CanvasContents::Found {
  Graphic* graphic = nullptr;
  Mask* mask = nullptr;
  bool outside = false;
};

// Finds the components of an object that matter, and on the way applies its layout components.
bool CanvasContents::look(const SceneObject& object, bool isRoot, Found& found) {
  LayoutGroup* layout = nullptr;
  for (Component* const component : object.components()) {
    if (!component->isA<Behaviour>() || !static_cast<Behaviour*>(component)->enabled()) {
      if (!isRoot && component->isA<Canvas>()) return false;  // disabled, with everything below it
      continue;
    }
    if (component->isA<Graphic>()) {
      found.graphic = static_cast<Graphic*>(component);
    } else if (component->isA<Canvas>()) {
      auto& canvas = static_cast<Canvas&>(*component);
      if (!isRoot && canvas.overrideOrder()) {
        of(canvas).structureChanged = true;  // the groups above it may have changed
        return false;
      }
    } else if (component->isA<Mask>()) {
      found.mask = static_cast<Mask*>(component);
    } else if (component->isA<OutsideMask>()) {
      found.outside = true;
    } else if (component->isA<LayoutGroup>()) {
      layout = static_cast<LayoutGroup*>(component);
    } else if (component->isA<AspectRatioFitter>()) {
      static_cast<AspectRatioFitter*>(component)->apply();
      hasLayout = true;
    } else if (component->isA<ContentSizeFitter>()) {
      static_cast<ContentSizeFitter*>(component)->apply();
      hasLayout = true;
    }
  }
  // Arranged after the loop, so that fitters on the same object have set its size first, whatever
  // the order of the components. The children are visited later and find their rectangles in
  // place.
  if (layout) {
    layout->arrange();
    hasLayout = true;
  }
  if (found.graphic && !found.graphic->listening_) found.graphic = nullptr;  // its onEnable has not been called yet
  return true;
}

// Adds an object before its children, so that they are drawn on top of it. A mask gets a second
// entry behind its children that closes it: a mask at index 3 with two plain children gives 3
// (step 1), 4 and 5 (mask 3) and 6 (step -1, mask 3).
void CanvasContents::collect(Transform& node, Surroundings around, bool isRoot) {
  Found found;
  if (!look(node.object(), isRoot, found)) return;
  // Comes before the entry is made, so that a group also fades the graphic on its own object.
  around.enter(node.object());

  const auto [graphic, mask, outside] = found;
  if (graphic) {
    graphic->canvas_ = around.canvas;
    Entry entry;
    entry.graphic = graphic;
    entry.raycaster = around.takesHits ? around.raycaster : nullptr;
    entry.alpha = around.alpha;
    // Still the outer mask, because a mask does not cut its own graphic.
    entry.mask = around.mask;
    entry.maskDepth = around.maskDepth;
    entry.maskStep = mask ? 1 : 0;
    entry.hidden = mask && !mask->showGraphic();
    entry.outside = outside;
    entries.push_back(entry);
  }
  const auto opened = static_cast<std::int32_t>(entries.size()) - 1;
  // A mask without a graphic has no shape and cuts nothing.
  if (graphic && mask) {
    around.mask = opened;
    ++around.maskDepth;
  }
  for (Transform* const child : node.children())
    if (child->object().activeSelf()) collect(*child, around, false);
  if (graphic && mask) {
    Entry entry;
    entry.graphic = graphic;
    entry.mask = opened;
    entry.maskStep = -1;
    entries.push_back(entry);
  }
}

void CanvasContents::updateList(Canvas& canvas) {
  if (!looksChanged) return;
  // Cleared before drawing, so that a change reported in the meantime counts for the next time.
  looksChanged = false;
  list.clear();
  const float fineness = pixelsPerUnit(canvas);
  for (Entry& entry : entries) draw(entry, fineness);
}

void CanvasContents::draw(Entry& entry, float fineness) {
  // Closes a mask by repeating the batches that opened it, hidden and with step -1. The opening
  // entry comes earlier, so its range is already known. If it drew nothing, the range is empty and
  // there is nothing to close.
  if (entry.maskStep < 0) {
    const Entry& opened = entries[static_cast<std::size_t>(entry.mask)];
    for (std::uint32_t i = opened.firstBatch; i < opened.batchEnd; ++i) {
      list.batches.push_back(list.batches[i]);
      list.batches.back().mask = -1;
      list.batches.back().hidden = true;
    }
    return;
  }

  // An empty range first, because the returns below must not leave an old one behind.
  entry.firstBatch = entry.batchEnd = static_cast<std::uint32_t>(list.batches.size());
  if (!entry.graphic) return;
  Graphic& graphic = *entry.graphic;
  const GraphicMesh& mesh = graphic.currentMesh(fineness);
  const Matrix4& toWorld =
      graphic.transform().localToWorld();  // always read, because the next change is reported only then
  const Color color = graphic.shownColor(entry.alpha);
  // An invisible mask is still drawn, because its shape has to cut its children.
  if (mesh.vertices.empty() || (color.a <= 0 && !entry.maskStep)) return;

  const auto firstVertex = static_cast<std::uint32_t>(list.vertices.size());
  for (const UiVertex& vertex : mesh.vertices) {
    list.vertices.push_back(vertex);
    // Vertices are stored in world space, which lets graphics with different transforms share a
    // batch.
    list.vertices.back().position = toWorld.point(vertex.position);
    list.vertices.back().color = vertex.color * color;
  }
  for (const GraphicMesh::Part& part : mesh.parts) {
    UiDrawList::Batch batch;
    batch.texture = part.texture;
    batch.material = graphic.material();
    batch.firstIndex = static_cast<std::uint32_t>(list.indices.size());
    batch.indexCount = part.indexCount;
    batch.maskDepth = entry.maskDepth;
    batch.mask = entry.maskStep;
    batch.hidden = entry.hidden;
    batch.outside = entry.outside;
    // Moves the indices to where the vertices now lie: index 2 of a mesh whose vertices begin at
    // 100 becomes 102.
    for (std::uint32_t i = part.firstIndex; i < part.firstIndex + part.indexCount; ++i)
      list.indices.push_back(firstVertex + mesh.indices[i]);

    UiDrawList::Batch* const last = list.batches.empty() ? nullptr : &list.batches.back();
    // Joins only the batch directly before, so the drawing order stays and the indices follow on
    // without a gap. Mask batches stay separate, because closing repeats exactly their range.
    // `hidden` needs no comparison, as only masks can be hidden.
    const bool goesOn = last && !batch.mask && !last->mask && last->texture == batch.texture &&
                        last->material == batch.material && last->maskDepth == batch.maskDepth &&
                        last->outside == batch.outside;
    if (goesOn)
      last->indexCount += batch.indexCount;
    else
      list.batches.push_back(std::move(batch));
  }
  // A graphic that was joined completely has an empty range here. This does no harm, because only
  // the ranges of masks are read.
  entry.batchEnd = static_cast<std::uint32_t>(list.batches.size());
}

std::optional<Vector2> CanvasContents::pointOn(const Transform& plane, Vector2 pixel) {
  Canvas* const canvas = ownerOf(plane);
  // Returns nullopt without a canvas, without a camera, or if the plane is seen edge-on.
  const auto ray = canvas ? rayThrough(*canvas, pixel) : std::nullopt;
  return ray ? meet(plane.localToWorld(), *ray) : std::nullopt;
}

const GraphicMesh& CanvasContents::meshOf(Graphic& graphic) {
  Canvas* const canvas = ownerOf(graphic.transform());
  return graphic.currentMesh(canvas ? pixelsPerUnit(*canvas) : 0);
}

void CanvasContents::hit(
    Canvas& canvas, Vector2 pixel, const GraphicRaycaster* raycaster, std::vector<PointerHit>& hits) {
  // Brings the entries up to date, so that hits follow changes made since the last drawing.
  updateStructure(canvas);
  const auto ray = rayThrough(canvas, pixel);
  if (!ray) return;
  // Backwards, so that the topmost graphic comes first in `hits`.
  for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) {
    const Graphic* const graphic = entry->graphic.get();
    const GraphicRaycaster* const above = entry->raycaster.get();
    if (!above || !graphic || entry->maskStep < 0 || !graphic->raycastTarget()) continue;
    // Given a raycaster, only graphics that belong to it or to one below it count; null accepts
    // all.
    if (raycaster && above != raycaster && !above->transform().isChildOf(raycaster->transform())) continue;
    if (!covers(*graphic, *ray)) continue;
    bool cut = false;
    bool outside = entry->outside;  // inverts only the innermost mask
    // Climbs from the innermost mask outwards. A graphic marked as outside, in mask B within mask
    // A, is hit where the ray misses B but meets A.
    for (std::int32_t mask = entry->mask; mask >= 0 && !cut; outside = false) {
      const Entry& around = entries[static_cast<std::size_t>(mask)];
      // Cut if the ray misses a normal mask or meets an inverted one. A mask whose graphic no
      // longer exists is passed over.
      cut = around.graphic && covers(*around.graphic, *ray) == outside;
      mask = around.mask;
    }
    if (!cut) hits.push_back({graphic->object(), entry->raycaster, pixel});
  }
}

}  // namespace engine
