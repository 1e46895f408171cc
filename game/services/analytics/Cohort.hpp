#pragma once

#include "engine/ui/Screen.hpp"
#include "game/util/time/DateTime.hpp"

#include <cmath>
#include <limits>

// By what players are sorted into groups.
namespace Cohort {

// Weeks begin on Monday; the first is the one that holds 1 January.
inline int weekOfYear(DateTime day) { return (day.dayOfYear() - day.weekday() + 13) / 7; }

// The diagonal; endless when the screen does not tell its density.
inline float screenInches() {
  const float density = engine::Screen::dotsPerInch();
  const auto pixels = static_cast<float>(std::hypot(engine::Screen::width(), engine::Screen::height()));
  return density > 0 ? pixels / density : std::numeric_limits<float>::infinity();
}

}  // namespace Cohort
