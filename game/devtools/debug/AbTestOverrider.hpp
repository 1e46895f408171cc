#pragma once

#include <cstdint>

// Forces an A/B-test group on this device.
class AbTestOverrider {
public:
  // The index of the group; -1 when none is forced.
  static std::int32_t Value();
  static void SetValue(std::int32_t value);
};
