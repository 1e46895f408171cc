/*
 * Places the icon from the time since Animate, with a cubed share: after half of the duration it
 * has covered one eighth of the way. From the end on it is put at moveTo on each frame.
 */
#include "game/ui/race/LikeIcon.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"

COMPONENT(LikeIcon, engine::Behaviour);

void LikeIcon::Animate(const engine::Vector3& from, const engine::Vector3& to, float seconds) {
  startPos = from;
  moveTo = to;
  duration = seconds;
  startTime = engine::Time::time();
}

void LikeIcon::onFrame() {
  const auto elapsed = static_cast<float>(engine::Time::time() - startTime);
  const float share = elapsed < duration ? elapsed / duration : 1;
  transform().setLocalPosition(startPos + (moveTo - startPos) * (share * share * share));
}
