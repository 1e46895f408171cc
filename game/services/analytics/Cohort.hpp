#pragma once

#include "engine/ui/Screen.hpp"
#include "game/util/time/DateTime.hpp"

#include <cmath>
#include <limits>

// Values by which players are sorted into groups.
namespace Cohort {

// Weeks begin on Monday; week 1 is the one that contains 1 January.
inline int weekOfYear(DateTime day) { return (day.dayOfYear() - day.weekday() + 13) / 7; }

// The screen's diagonal in inches; infinite if the density of the screen is unknown.
inline float screenInches() {
  const float density = engine::Screen::dotsPerInch();
  const auto pixels = static_cast<float>(std::hypot(engine::Screen::width(), engine::Screen::height()));
  return density > 0 ? pixels / density : std::numeric_limits<float>::infinity();
}

}  // namespace Cohort
