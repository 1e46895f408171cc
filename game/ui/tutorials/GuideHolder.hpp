#pragma once

#include "engine/base/Enum.hpp"

// A name is also the name of the guide's template. Seeing one counts for all before it.
ENUM(GUIDE, std::uint8_t, None, Guide_A_Basics, Guide_B_Advanced)

struct GuideHolder {
  // Played before the present run; counts as seen once that has ended.
  static inline GUIDE guide = GUIDE::None;
};
