#pragma once

#include "engine/base/Enum.hpp"

// The names are also those of the templates. A player who has seen a guide counts as having seen all guides before it.
ENUM(GUIDE, std::uint8_t, None, Guide_A_Basics, Guide_B_Advanced)

struct GuideHolder {
  // The guide that was played before the present run. It counts as seen when the run has ended.
  static inline GUIDE guide = GUIDE::None;
};
