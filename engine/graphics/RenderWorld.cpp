/*
 * Keeps the lists of enabled renderers, cameras, lights and groups, and turns them into queues
 * that `Painter` draws. `stepFrame` comes first in a frame: it moves the counter on and sorts the
 * cameras into `drawn`, which `lookFrame` and `showFrame` then walk through. Both pass each usable
 * camera to `draw`, which calls its callbacks and, if asked, `paint`. There the shadow map is
 * drawn first, then whatever the camera sees is queued and painted. All cameras share the same two
 * queues, so one must be finished before the next begins.
 */
#include "engine/graphics/RenderWorld.hpp"

#include "engine/base/Log.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/DrawQueue.hpp"
#include "engine/graphics/GlobalValues.hpp"
#include "engine/graphics/GpuDevice.hpp"
#include "engine/graphics/Light.hpp"
#include "engine/graphics/LodGroup.hpp"
#include "engine/graphics/Material.hpp"
#include "engine/graphics/Mesh.hpp"
#include "engine/graphics/Painter.hpp"
#include "engine/graphics/ParticleSystem.hpp"
#include "engine/graphics/UiDrawList.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Screen.hpp"

#include <algorithm>
#include <cmath>
#include <optional>

namespace engine {

namespace {

struct FreeMesh {
  Asset<Mesh> mesh;
  int subMesh;
  Matrix4 placement;
  Asset<Material> material;
  int layer;
  Ref<Camera> camera;
  // The last frame in which the mesh is kept. One queued in frame 10 gets 11, survives the step to
  // 11 and is erased at the step to 12.
  std::int32_t beforeFrame;
};

struct World {
  // These pointers own nothing. A component has to be removed before it is destroyed.
  std::vector<Renderer*> renderers;
  std::vector<Camera*> cameras;
  std::vector<Light*> lights;
  std::vector<LodGroup*> lodGroups;
  std::vector<FreeMesh> freeMeshes;
  std::vector<UiLayer> uiLayers;
  std::vector<Ref<Camera>> drawn;
  DrawQueue queue;
  // Separate from `queue`, whose eye and directions are already set for the camera when the
  // shadows are drawn.
  DrawQueue shadowQueue;
  std::int32_t frame = 0;
  bool frameShown = true;  // the picture shows the present frame
  UiCollector collectUi = nullptr;
};
World& world() {
  static World world;
  return world;
}

// A stable sort for short lists. Unlike that of the library it allocates no memory.
template <class T, class Key> void sortFew(std::vector<T>& list, Key key) {
  // Insertion sort: each entry is rotated to just behind the last one whose key is not greater,
  // which keeps equal keys in order. With keys 1, 3, 2, the 2 finds the 3 and the rotation gives
  // 1, 2, 3.
  for (auto next = list.begin(); next != list.end(); ++next)
    std::rotate(std::ranges::upper_bound(list.begin(), next, key(*next), {}, key), next, next + 1);
}

// Whether the camera fills the whole screen with its background color, so that `showFrame` need
// not blacken it first.
bool clearsScreen(const Ref<Camera>& camera) {
  return camera && camera->activeAndEnabled() && !camera->targetTexture && camera->clearFlags == Camera::Clear::Color &&
         camera->viewport == Rect(0, 0, 1, 1);
}

// Mask 5 has bits 0 and 2 set and so sees layers 0 and 2; mask -1 sees all. The `& 31` keeps the
// shift in range.
bool sees(std::int32_t mask, int layer) { return mask >> (layer & 31) & 1; }

// The part of the world that a matrix maps into the picture.
class Frustum {
public:
  // A point lies inside if -w <= x <= w, and likewise for y and z. Each half of that is a plane:
  // the matrix's last row plus or minus the row of the axis. The matrix is stored column by
  // column, hence the steps of 4. The planes are not normalized, as `touches` needs only the sign.
  explicit Frustum(const Matrix4& matrix) {
    const auto row = [&](int r) { return Vector4(matrix.m[r], matrix.m[4 + r], matrix.m[8 + r], matrix.m[12 + r]); };
    const Vector4 w = row(3);
    for (int axis = 0; axis < 3; ++axis) {
      const Vector4 a = row(axis);
      planes_[axis * 2] = {w.x + a.x, w.y + a.y, w.z + a.z, w.w + a.w};
      planes_[axis * 2 + 1] = {w.x - a.x, w.y - a.y, w.z - a.z, w.w - a.w};
    }
  }
  bool touches(const Bounds& box) const {
    const Vector3 center = box.center(), half = box.size() * 0.5f;
    for (const Vector4& p : planes_) {
      // How far the box extends from its center towards the plane's inner side. For the plane (1,
      // 0, 0, 1) and a center at x = -3, a half width of 1 gives -3 + 1 + 1 = -1, which is
      // outside; 2.5 gives 0.5, which is kept. A box near a corner may be kept although it is
      // outside, but none that is partly inside is lost.
      const float reach = std::abs(p.x) * half.x + std::abs(p.y) * half.y + std::abs(p.z) * half.z;
      if (p.xyz().dot(center) + p.w + reach < 0) return false;
    }
    return true;
  }

private:
  Vector4 planes_[6];
};

// The bounds at which a box is drawn: the bend of the world moves its near and far ends differently.
Bounds bent(const WorldBlock& block, const Bounds& box) {
  const Vector3 center = box.center();
  Bounds result = box;
  Vector3 low, high;
  for (int i = 0; i < 3; ++i) {
    const Vector3 o = bendOffset(block, {center.x, center.y, i == 0 ? box.min.z : i == 1 ? center.z : box.max.z});
    // Starting from the first offset instead of zero makes the box move, not just grow. Offsets in
    // y of -1, -2 and -4 turn the range 0..2 into -4..1.
    if (i == 0) low = high = o;
    low = {std::min(low.x, o.x), std::min(low.y, o.y), 0};
    high = {std::max(high.x, o.x), std::max(high.y, o.y), 0};
  }
  result.min += low;
  result.max += high;
  return result;
}

// Lets `paint` skip the work of `bent` for each renderer when nothing would move.
bool isBent(const WorldBlock& block) {
  if (GlobalValues::keywords() & bit(Keyword::FlatWorld)) return false;
  bool any = block.bend.x != 0 || block.bend.y != 0;
  for (const Vector4& window : block.windows) any = any || window.z != 0;
  return any;
}

// Whether the fog hides the renderer completely, and its material has DISSOLVE, so that nothing of it remains.
bool hasDissolved(const Renderer& renderer, const WorldBlock& block) {
  constexpr float thickest = 1.88f;  // density times distance at which the fog covers 97 %
  const Bounds& box = renderer.bounds();
  // The distance along z from the eye to the nearer end of the box, less the start of the fog.
  // With a start of 10 and a density of 0.05, a box 60 away gives 50 * 0.05 = 2.5 and is hidden;
  // at 40 it gives 1.5 and is drawn.
  const float away = std::max(box.min.z - block.eye.z, block.eye.z - box.max.z) - block.fog.x;
  if (away * block.fog.y < thickest || GlobalValues::keywords() & bit(Keyword::ImageBasedFog)) return false;
  const auto& materials = renderer.sharedMaterials();
  // With several materials, one without the keyword could still be visible.
  return materials.size() == 1 && materials[0] && materials[0]->isKeywordEnabled("DISSOLVE");
}

// The matrix with which the sun sees the part of the world in front of the camera. It moves in steps of whole dots of
// the shadow map, so that the edges of shadows stand still when the camera moves.
Matrix4 sunMatrix(const Light& light, const DrawQueue& view, float& dot) {
  // The area is centered 0.8 radii ahead, because little is needed behind the camera. A shadow
  // distance of 100 gives a radius of 60 and a center 48 ahead, so it reaches about 108 forward
  // and 12 back.
  const float radius = light.shadowDistance * 0.6f;
  dot = radius * 2 / Painter::shadowMapSize;
  const Quaternion turn = light.transform().rotation();
  const Vector3 ahead = Vector3(view.forward.x, 0, view.forward.z).normalized();
  // Rounding has to follow the axes of the shadow map, so the center is turned into the sun's axes
  // and back again below. With dots of 0.1, 3.47 becomes 3.4. Depth needs no rounding.
  Vector3 center = turn.inverse() * (view.eye + ahead * (radius * 0.8f));
  center = {std::floor(center.x / dot) * dot, std::floor(center.y / dot) * dot, center.z};
  const Matrix4 toSun = Matrix4::placement(turn * center, turn, Vector3::one).inverse();
  const float reach = radius * 2 + 50;  // objects between the sun and that part also cast shadows into it
  return Matrix4::orthographic(-radius, radius, -radius, radius, -reach, reach) * toSun;
}

template <void (Behaviour::*callback)(Camera&)> void tell(Camera& camera, Callback kind) {
  const std::vector<Component*>& components = camera.object().components();
  // A callback may add components, so the loop uses an index and reads the size anew. Whether a
  // behaviour is enabled is asked right before its call, so an earlier callback can still switch
  // it off.
  for (std::size_t i = 0; i < components.size(); ++i) {
    if (!components[i]->isA<Behaviour>()) continue;
    auto& behaviour = static_cast<Behaviour&>(*components[i]);
    if (!behaviour.overrides(kind) || !behaviour.activeAndEnabled()) continue;
    try {
      (behaviour.*callback)(camera);
    } catch (...) {
      logCurrentException("a camera callback");
    }
  }
}

}  // namespace

void setUiCollector(UiCollector collector) { world().collectUi = collector; }

// The stored index lets `remove` work without a search. A renderer must not be added twice.
void RenderWorld::add(Renderer& renderer) {
  renderer.worldIndex_ = static_cast<std::int32_t>(world().renderers.size());
  world().renderers.push_back(&renderer);
}
void RenderWorld::remove(Renderer& renderer) {
  if (renderer.worldIndex_ < 0) return;
  std::vector<Renderer*>& all = world().renderers;
  // The last renderer fills the gap, so the order of the list is not kept: removing index 1 of
  // five moves index 4 to 1. The index is reset at the very end because the renderer may itself be
  // the last one.
  all.back()->worldIndex_ = renderer.worldIndex_;
  all[static_cast<std::size_t>(renderer.worldIndex_)] = all.back();
  all.pop_back();
  renderer.worldIndex_ = -1;
}
void RenderWorld::add(Camera& camera) { world().cameras.push_back(&camera); }
void RenderWorld::remove(Camera& camera) { std::erase(world().cameras, &camera); }
// Unlike renderers, lights must keep their order, since `light` searches from the back for the one
// added last.
void RenderWorld::add(Light& light) { world().lights.push_back(&light); }
void RenderWorld::remove(Light& light) { std::erase(world().lights, &light); }
void RenderWorld::add(LodGroup& group) { world().lodGroups.push_back(&group); }
void RenderWorld::remove(LodGroup& group) { std::erase(world().lodGroups, &group); }

const Light* RenderWorld::light(std::int32_t cullingMask) {
  const std::vector<Light*>& lights = world().lights;
  const auto found = std::find_if(
      lights.rbegin(), lights.rend(), [&](const Light* light) { return (light->cullingMask & cullingMask) != 0; });
  return found == lights.rend() ? nullptr : *found;
}

void RenderWorld::drawNextFrame(const Asset<Mesh>& mesh,
    int subMesh,
    const Matrix4& placement,
    const Asset<Material>& material,
    int layer,
    Ref<Camera> camera) {
  // Null meshes and materials are turned away here, so `paint` can use both without a check.
  if (GpuDevice::isOpen() && mesh && material)
    world().freeMeshes.push_back({mesh, subMesh, placement, material, layer, camera, world().frame + 1});
}

void RenderWorld::stepFrame() {
  World& w = world();
  ++w.frame;
  w.frameShown = false;
  if (GpuDevice::isOpen()) GpuDevice::deleteDiscarded();
  std::erase_if(w.freeMeshes, [&w](const FreeMesh& mesh) { return mesh.beforeFrame < w.frame; });
  for (std::size_t i = 0; i < w.renderers.size(); ++i)
    if (w.renderers[i]->restless_) w.renderers[i]->advanceFrame();

  // Callbacks may enable and disable cameras while the list is used.
  w.drawn.clear();
  for (Camera* camera : w.cameras) w.drawn.emplace_back(camera);
  // Cameras with a lower depth are drawn first and lie beneath the others; equal depths keep the
  // order in which they were enabled.
  sortFew(w.drawn, [](const Ref<Camera>& camera) { return camera->depth; });
  // The first camera decides the level of detail for all of them.
  if (!w.drawn.empty())
    for (LodGroup* group : w.lodGroups) group->choose(*w.drawn.front());
}

void RenderWorld::lookFrame() {
  // A camera may have gone or been disabled since `stepFrame`, hence the checks.
  for (const Ref<Camera>& camera : world().drawn)
    if (camera && camera->activeAndEnabled()) draw(*camera, GpuDevice::isOpen() && camera->targetTexture);
}

void RenderWorld::showFrame() {
  World& w = world();
  if (w.frameShown || !GpuDevice::isOpen()) return;
  // Set before drawing, so that a callback that calls `showFrame` again returns at once.
  w.frameShown = true;
  Painter::statistics = {};
  GpuDevice::resizeScreen(Screen::width(), Screen::height());
  w.uiLayers.clear();
  if (w.collectUi) w.collectUi(w.uiLayers);
  sortFew(w.uiLayers, [](const UiLayer& layer) { return layer.order; });

  const Rect screen(0, 0, static_cast<float>(Screen::width()), static_cast<float>(Screen::height()));
  if (std::ranges::none_of(w.drawn, clearsScreen)) {
    Painter::begin(nullptr, screen);
    Painter::clear(true, true, Color::black);
  }
  for (const Ref<Camera>& camera : w.drawn)
    if (camera && camera->activeAndEnabled()) draw(*camera, true);

  // The cameras may have left another target or area set. What follows lies on top of them.
  Painter::begin(nullptr, screen);
  WorldBlock block;
  GlobalValues::fill(block, -1);
  // One unit is one pixel, with the origin in a corner of the screen.
  block.viewProjection = Matrix4::orthographic(0, screen.width, 0, screen.height, -10000, 10000);
  for (const UiLayer& layer : w.uiLayers)
    if (!layer.camera) Painter::draw(layer, block);
}

// Fills in the shadow values of `block`. It reads the eye and direction from the camera's queue,
// so `paint` has to set them before.
Matrix4 RenderWorld::drawShadows(const Light& sun, std::int32_t mask, WorldBlock& block) {
  World& w = world();
  DrawQueue& casters = w.shadowQueue;
  casters.clear();
  casters.eye = w.queue.eye;
  casters.forward = sun.transform().forward();
  float dot = 0;
  // A copy, because the camera's own matrix in `block` must survive.
  WorldBlock sunBlock = block;
  sunBlock.viewProjection = sunMatrix(sun, w.queue, dot);
  const Frustum frustum(sunBlock.viewProjection);
  for (Renderer* renderer : w.renderers)
    if (renderer->castsShadow && !renderer->hiddenByLod_ && sees(mask, renderer->object().layer()) &&
        frustum.touches(renderer->bounds()))
      renderer->draw(casters);
  casters.keepSolid();
  Painter::drawShadows(casters, sunBlock);
  // Converts coordinates from -1..1 to 0..1.
  block.shadowMatrix = Matrix4::placement({0.5f, 0.5f, 0.5f}, {}, {0.5f, 0.5f, 0.5f}) * sunBlock.viewProjection;
  block.shadow = {sun.shadowStrength, dot, 1.0f / Painter::shadowMapSize, 0};
  return sunBlock.viewProjection;
}

// The first two callbacks run before `paint` reads the camera, so what they change shows in the
// same picture.
void RenderWorld::draw(Camera& camera, bool paint) {
  tell<&Behaviour::onBeforeCull>(camera, Callback::onBeforeCull);
  tell<&Behaviour::onBeforeRender>(camera, Callback::onBeforeRender);
  if (paint) RenderWorld::paint(camera);
  tell<&Behaviour::onAfterRender>(camera, Callback::onAfterRender);
}

void RenderWorld::paint(Camera& camera) {
  World& w = world();
  const Transform& transform = camera.transform();
  const std::int32_t mask = camera.cullingMask;
  WorldBlock block;
  GlobalValues::fill(block, mask);
  block.viewProjection = camera.projection() * camera.worldToCamera();
  block.eye = {transform.position(), 1};

  DrawQueue& queue = w.queue;
  queue.clear();
  queue.eye = transform.position();
  queue.right = transform.right();
  queue.up = transform.up();
  queue.forward = transform.forward();

  const Light* sun = light(mask);
  std::optional<Frustum> shadows;
  // Draws into the shadow map, so it must come before `Painter::begin` selects the camera's
  // target. `shadows` stays empty if there are none.
  if (sun && sun->shadowStrength > 0 && !camera.orthographic) shadows.emplace(drawShadows(*sun, mask, block));

  const bool bend = isBent(block);
  const Frustum frustum(camera.cullingMatrix());
  for (Renderer* renderer : w.renderers) {
    if (renderer->hiddenByLod_ || !sees(mask, renderer->object().layer())) continue;
    const Bounds& bounds = renderer->bounds();
    if (!frustum.touches(bend ? bent(block, bounds) : bounds) || hasDissolved(*renderer, block)) continue;
    // Applies to what is queued next, so it is set before `draw`. Objects outside the sun's view
    // do without shadows.
    queue.shadowed = shadows && shadows->touches(bounds);
    renderer->draw(queue);
  }

  // Free meshes are not tested against either view, so they count as shadowed whenever there are
  // shadows.
  queue.shadowed = shadows.has_value();
  for (const FreeMesh& free : w.freeMeshes)
    if (sees(mask, free.layer) && (free.camera == nullptr || free.camera == &camera))
      queue.addMesh(*free.mesh, free.subMesh, free.placement, *free.material, free.placement.translation());
  // Layers without a camera are left to `showFrame`, which draws them over everything.
  for (const UiLayer& layer : w.uiLayers)
    if (layer.camera == &camera && sees(mask, layer.layer)) queue.addUi(layer);

  if (!Painter::begin(camera.targetTexture.get(), camera.pixelRect())) return;
  if (camera.clearFlags != Camera::Clear::Nothing)
    Painter::clear(camera.clearFlags == Camera::Clear::Color, true, camera.backgroundColor);
  Painter::draw(queue, block);
}

}  // namespace engine
