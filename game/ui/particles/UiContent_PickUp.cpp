/*
 * Works out the times and positions of the flying icons once, in Play, and then replays them:
 * onFrame adds the frame time to the clock of each record in particles, and show derives position
 * and opacity from that clock. An icon waits, slides out, pauses, flies to its goal and fades
 * there. Positions are world coordinates, while the radii and the bend are canvas units that Play
 * scales. Play drops the old records and hides the children before it starts again.
 */
#include "game/ui/particles/UiContent_PickUp.hpp"

#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "engine/time/Tween.hpp"
#include "engine/ui/Canvas.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

using engine::Vector2;

namespace Kelpin::UI {

COMPONENT(UiContent_PickUp, engine::Behaviour);

// Gives the control point for the curved flight. From (0, 0) to (100, 0) with a bend of 30 it is
// (50, 30), to the left of the way. If both points coincide there is no direction to divide by, so
// the bend is left out.
static Vector2 bentMiddle(Vector2 from, Vector2 to, float bend) {
  const Vector2 way = to - from;
  const float length = way.length();
  return from + way / 2 + (length > 0.00001f ? Vector2(-way.y, way.x) / length * bend : Vector2());
}

void UiContent_PickUp::onEnable() { hideAll(); }

void UiContent_PickUp::hideAll() {
  for (const engine::Transform* const child : transform().children())
    child->getComponent<engine::CanvasGroup>()->setAlpha(0);
}

Vector2 UiContent_PickUp::randomInArc() const {
  // A turn of 0 points straight up. The default arc runs from 90 to 270 degrees, so icons leave to
  // the left, downwards or to the right.
  const float turn = (angle + arc * engine::Random::value()) * engine::degreesToRadians;
  return Vector2(-std::sin(turn), std::cos(turn)) * engine::lerp(radius1, radius2, engine::Random::value());
}

std::int32_t UiContent_PickUp::Play(
    std::int32_t count, float toGoalDurationOffset, std::span<const Vector2> goalPosArr) {
  playing = true;
  particles.clear();
  hideAll();
  const Vector2 start = transform().position().xy();
  const Vector2 commonGoal = goal ? goal->position().xy() : Vector2();
  const float unit = transform().worldScale().x;
  float pause = pauseDuration;
  for (std::int32_t i = 0; i < std::min(count, transform().childCount()); ++i) {
    const engine::Ref<engine::Transform> icon = transform().child(i);
    // Undoes the growth that show leaves behind when an icon has faded at its goal.
    icon->setLocalScale(engine::Vector3::one);
    const float standby = spawnInterval * static_cast<float>(i);
    const Vector2 out = start + randomInArc() * unit;
    const Vector2 end = i < std::ssize(goalPosArr) ? goalPosArr[i] : commonGoal;
    particles.push_back({.rectTransform = icon->getComponent<engine::RectTransform>(),
        .canvasGroup = icon->getComponent<engine::CanvasGroup>(),
        .standbyDuration = standby,
        .pauseDuration = pause,
        .toGoalDuration = toGoalDuration + toGoalDurationOffset,
        .startPos = start,
        .slideOutPos = out,
        .midGoal = bentMiddle(out, end, midPointCurve * unit),
        .goal = end});
    if (isOneByOne) pause += toGoalDuration - standby;
  }
  return static_cast<std::int32_t>(particles.size());
}

std::vector<engine::Ref<engine::RectTransform>> UiContent_PickUp::GetParticles() const {
  std::vector<engine::Ref<engine::RectTransform>> icons;
  for (const PickUpParticle& particle : particles) icons.push_back(particle.rectTransform);
  return icons;
}

void UiContent_PickUp::onFrame() {
  if (!playing) return;
  int arrivals = 0;
  for (PickUpParticle& particle : particles) {
    particle.TimePassed += engine::Time::frameTime();
    // show keeps returning true after the arrival, so isGoal makes sure that an icon is counted
    // once.
    if (show(particle) && !std::exchange(particle.isGoal, true)) ++arrivals;
  }
  // Only now, because the callback may start the effect again.
  for (; arrivals > 0 && onGoal; --arrivals) onGoal();
}

bool UiContent_PickUp::show(const PickUpParticle& particle) const {
  float time = particle.TimePassed;
  float progress = 0;
  // Tests one stage and takes its duration off the time, so that the next stage starts at 0. With
  // the default durations, the first icon at 1.5 s has 1.1 s left after appearing and 0.5 s after
  // the pause, which is half of the flight. A stage of length 0 is skipped without a division.
  const auto within = [&](float duration) {
    if (time < duration) progress = time / duration;
    return std::exchange(time, time - duration) < duration;
  };
  const auto pose = [&](Vector2 position, float alpha) {
    particle.rectTransform->setPosition(position);
    particle.canvasGroup->setAlpha(alpha);
  };

  if (within(particle.standbyDuration)) return false;
  if (within(appearDuration)) {
    pose(engine::lerp(particle.startPos, particle.slideOutPos, engine::ease(engine::Ease::OutCubic, progress)), 1);
  } else if (within(particle.pauseDuration)) {
    pose(particle.slideOutPos, 1);
  } else if (within(particle.toGoalDuration)) {
    const float s = engine::ease(engine::Ease::InCubic, progress);
    // A quadratic Bezier curve: midGoal pulls the path towards itself but does not lie on it,
    // unless the way is straight.
    pose(engine::lerp(engine::lerp(particle.slideOutPos, particle.midGoal, s),
             engine::lerp(particle.midGoal, particle.goal, s),
             s),
        1);
  } else {
    const float faded = within(atGoalDuration) ? engine::ease(engine::Ease::OutCubic, progress) : 1;
    // If a long frame skips the end of the fade, the alpha is still above 0 and the icon gets one
    // last pose, which hides it. After that it is left alone.
    if (faded < 1 || particle.canvasGroup->alpha() > 0) {
      pose(particle.goal, 1 - faded);
      particle.rectTransform->setLocalScale({1 + faded, 1 + faded, 1});
    }
    return true;
  }
  return false;
}

}  // namespace Kelpin::UI
