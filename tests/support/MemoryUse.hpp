#pragma once

#include <cstdint>
#include <string>

// The memory that the game uses, without the assets that it would free if memory became scarce.
struct MemoryUse {
  // Frees these assets first.
  static MemoryUse now();

  std::int64_t bytes = 0;  // on the heap
  std::int64_t components = 0;

  std::string text() const;
};
