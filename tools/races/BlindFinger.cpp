/*
 * Plays one finger by planting touches in the application: one call of act() presses at a fixed
 * spot, a later one releases with an offset, and the two together make a flick. The clock decides
 * when the next step is due. Whoever stops calling in between has to call lift(), or the touch
 * stays open.
 */
#include "tools/races/BlindFinger.hpp"

#include "engine/app/Application.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Touches.hpp"

#include <utility>

namespace {

constexpr engine::Vector2 rest{270, 400};
constexpr struct {
  engine::Vector2 step;
  std::string_view name;
} ways[] = {{{-80, 0}, "LEFT"}, {{80, 0}, "RIGHT"}, {{0, 80}, "UP"}, {{0, -80}, "DOWN"}};

}  // namespace

BlindFinger::BlindFinger(engine::Application& application_, std::uint32_t seed)
    : application(application_),
      random(seed),
      patience(0.1f + 1.4f * chance()),
      sways(chance() < 0.2f) {
  if (sways) patience = 0.4f;
}

std::string_view BlindFinger::act() {
  const double now = engine::Time::time();
  if (now < nextAt) return {};
  if (!down) {
    application.plantTouch({engine::TouchPhase::Began, rest});
    down = true;
    holds = !sways && chance() < 0.15f;
    nextAt = now + (holds ? 0.3f + 2.7f * chance() : 0);
    return "presses";
  }
  nextAt = now + patience * chance();
  if (holds) {
    lift();
    return "lets go";
  }
  down = false;
  // Ways 0 and 1 are left and right, so 1 - lastWay swaps them; a swaying finger begins with
  // right.
  lastWay = sways ? 1 - lastWay : random.next() % std::size(ways);
  application.plantTouch({engine::TouchPhase::Ended, rest + ways[lastWay].step});
  return ways[lastWay].name;
}

void BlindFinger::lift() {
  if (std::exchange(down, false)) application.plantTouch({engine::TouchPhase::Ended, rest});
}
