/*
 * Compares the group's height with the height the camera sees at that distance, and picks the
 * first level whose threshold this share reaches. The choice lives in the hiddenByLod_ flag of the
 * renderers; show rewrites the flags only when the level differs from current_.
 */
#include "engine/graphics/LodGroup.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/RenderWorld.hpp"

#include <algorithm>

namespace engine {

COMPONENT(LodGroup, Behaviour);

void LodGroup::onEnable() { RenderWorld::add(*this); }

void LodGroup::onDisable() {
  RenderWorld::remove(*this);
  // Clears the flags that show has set, or the renderers of the other levels would stay hidden.
  for (const Level& level : levels)
    for (const Ref<Renderer>& renderer : level.renderers)
      if (renderer) renderer->hiddenByLod_ = false;
  current_ = -1;
}

void LodGroup::choose(const Camera& camera) {
  const Vector3 scale = transform().worldScale();
  const float height = size * std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
  const float away = distance(transform().position(), camera.transform().position());
  const float seen = camera.orthographic ? camera.orthographicSize * 2
                                         : 2 * away * std::tan(camera.fieldOfView * 0.5f * degreesToRadians);
  const float share = seen > 0 ? height / seen : 1;
  // The first match wins, so the levels must go from the greatest threshold to the smallest. With
  // thresholds 0.5 and 0.1, a height of 2 in a view 10 high gives a share of 0.2 and level 1; a
  // share of 0.05 gives 2, which shows nothing.
  const auto found = std::ranges::find_if(levels, [share](const Level& level) { return share >= level.screenHeight; });
  show(static_cast<int>(found - levels.begin()));
}

void LodGroup::show(int shown) {
  if (shown == current_) return;
  current_ = shown;
  // A renderer may serve several levels.
  for (const Level& level : levels)
    for (const Ref<Renderer>& renderer : level.renderers)
      if (renderer) renderer->hiddenByLod_ = true;
  if (shown < static_cast<int>(levels.size()))
    for (const Ref<Renderer>& renderer : levels[static_cast<std::size_t>(shown)].renderers)
      if (renderer) renderer->hiddenByLod_ = false;
}

}  // namespace engine
