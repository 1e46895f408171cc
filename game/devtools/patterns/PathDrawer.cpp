/*
 * Samples the pattern at steps of 1 / sampleRate and returns white segments between neighbouring
 * samples, with optional green helper lines, as data for the caller to draw.
 */
#include "game/devtools/patterns/PathDrawer.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "game/devtools/patterns/MovementPattern.hpp"

#include <cmath>

using engine::Vector3;

COMPONENT(PathDrawer, engine::Behaviour);

std::vector<PathDrawer::Line> PathDrawer::lines() const {
  constexpr engine::Color green{0, 1, 0};
  std::vector<Line> drawn;
  if (!pattern || sampleRate <= 0) return drawn;
  const Vector3 start = transform().position(), forward = forwadDirection.normalized();
  const auto rate = static_cast<float>(sampleRate);
  const auto sample = [&](int i) {
    return pattern->GetPointAlongPath(static_cast<float>(i) / rate, forwadDirection, rightDirection);
  };
  // Rounded up, so the last segment may pass pathLength: 5.05 at 10 points per metre gives 51
  // segments and ends at 5.1.
  for (int i = 1, count = engine::toInt32(std::ceil(pathLength * rate)); i <= count; ++i) {
    const Vector3 point = sample(i);
    drawn.push_back({start + sample(i - 1), start + point, engine::Color::white});
    if (drawSampleLines) drawn.push_back({start + forward * point.dot(forward), start + point, green});
  }
  if (drawMiddleLine) drawn.push_back({start, start + forward * pathLength, green});
  return drawn;
}
