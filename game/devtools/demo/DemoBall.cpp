/*
 * Moves the object up by `height` and, once that tween is done, starts a second one back down, so
 * the hop lasts twice `seconds`: one second by default.
 */
#include "game/devtools/demo/DemoBall.hpp"

#include "engine/base/Log.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Tween.hpp"

COMPONENT(DemoBall, engine::Behaviour);

void DemoBall::onStart() {
  // Read before the first tween moves the object, so that the fall ends exactly here.
  const float ground = transform().position().y;
  const auto fall = [this, ground] {
    engine::moveY(&transform(), ground, seconds, {.ease = engine::Ease::OutBounce, .onDone = [this] {
                                                    engine::logInfo("demo: " + name() + " has landed");
                                                  }});
  };
  engine::moveY(&transform(), ground + height, seconds, {.ease = engine::Ease::OutQuad, .onDone = fall});
}
