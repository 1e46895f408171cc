#pragma once

#include <cstdint>
#include <string>

// The memory of the game at one moment, without the assets that it would give up if it had to.
struct Weight {
  static Weight now();

  std::int64_t kilobytes = 0;  // of the heap
  std::int64_t components = 0;

  bool isAboutAsLightAs(const Weight& earlier) const;
  std::string text() const;
};
