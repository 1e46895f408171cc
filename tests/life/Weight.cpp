/*
 * Takes the heap size and the number of components at one moment, and compares two such moments
 * with some leeway.
 */
#include "tests/life/Weight.hpp"

#include "engine/content/UnusedAssets.hpp"
#include "engine/scene/Scenes.hpp"

#include <malloc.h>

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
static std::size_t heapInUse() { return __sanitizer_get_current_allocated_bytes(); }
#else
static std::size_t heapInUse() { return mallinfo2().uordblks + mallinfo2().hblkhd; }
#endif

Weight Weight::now() {
  // This must come before the heap is read, or assets that nobody uses any more would count.
  engine::unloadUnusedAssets(engine::Unloading::All);
  const std::int64_t components = std::ssize(engine::Scenes::findAll<engine::Component>());
  return {static_cast<std::int64_t>(heapInUse() / 1000), components};
}

bool Weight::isAboutAsLightAs(const Weight& earlier) const {
  // Buffers keep the size that the largest track has needed, and some managers are made late.
  constexpr Weight leeway{2000, 10};
  // Only growth is held against it, and each figure has its own limit: after 50000 kB, 52000 still
  // passes and 52001 does not, however few the components.
  return kilobytes <= earlier.kilobytes + leeway.kilobytes && components <= earlier.components + leeway.components;
}

std::string Weight::text() const {
  return std::to_string(kilobytes) + " kB and " + std::to_string(components) + " components";
}
