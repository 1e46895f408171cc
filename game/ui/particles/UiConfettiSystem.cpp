/*
 * Throws the child objects out from the centre as pieces of confetti and moves them by simple
 * physics. `Play` gives each child a random velocity, and `onFrame` then applies gravity, drag and
 * spin to it.
 */
#include "game/ui/particles/UiConfettiSystem.hpp"

#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <cmath>

COMPONENT(UiConfettiSystem, engine::Behaviour);
OPERATION(UiConfettiSystem, Play);

// The curve position is drawn in its own statement, because C++ does not fix the order in which
// arguments are evaluated.
static float anyValueOf(const engine::MinMaxCurve& curve) {
  const float time = engine::Random::value();
  return curve.evaluate(time, engine::Random::value());
}

void UiConfettiSystem::onCreate() { Tools::DeactivateChildren(&transform()); }

void UiConfettiSystem::Play() {
  state = State::Play;
  // Lets `Play` be called again: all pieces restart from the centre with new velocities.
  papers.clear();
  for (const engine::Transform* const child : transform().children()) {
    // With an angle of 90 and a spread of 60, the directions lie between 60 and 120 degrees,
    // around straight up.
    const float direction = (angle + spread * (engine::Random::value() - 0.5f)) * engine::degreesToRadians;
    papers.push_back({child->getComponent<engine::RectTransform>(),
        engine::Vector2(std::cos(direction), std::sin(direction)) * anyValueOf(force)});
    papers.back().rectT->setAnchoredPosition({});
    child->object().setActive(true);
  }
}

void UiConfettiSystem::onFrame() {
  if (state != State::Playing) {
    // The first frame after `Play` only changes the state, so movement begins one frame later.
    if (state == State::Play) state = State::Playing;
    return;
  }
  const float frameTime = engine::Time::frameTime();
  const float kept = 1 - frameTime * drag;
  for (auto& [rect, velocity] : papers) {
    velocity.y -= gravity * frameTime;
    // With a drag of 2, a frame of 0.02 s keeps 0.96 of the velocity. A frame of 0.6 s would give
    // -0.2 and turn the pieces around, so drag is left out then.
    if (kept >= 0) velocity *= kept;
    rect->setAnchoredPosition(rect->anchoredPosition() + velocity * frameTime);
    rect->rotate({frameTime * anyValueOf(spin), 0, frameTime * anyValueOf(spin)});
  }
}
