/*
 * Unloads unused assets before it measures the heap and counts the components, so that such
 * leftovers do not blur the result.
 */
#include "tests/support/MemoryUse.hpp"

#include "engine/content/UnusedAssets.hpp"
#include "engine/scene/Scenes.hpp"

#include <malloc.h>

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
static std::size_t heapInUse() { return __sanitizer_get_current_allocated_bytes(); }
#else
// `uordblks` leaves out the blocks that malloc maps singly, so `hblkhd` adds them.
static std::size_t heapInUse() { return mallinfo2().uordblks + mallinfo2().hblkhd; }
#endif

MemoryUse MemoryUse::now() {
  engine::unloadUnusedAssets(engine::Unloading::All);
  const std::int64_t components = std::ssize(engine::Scenes::findAll<engine::Component>());
  return {static_cast<std::int64_t>(heapInUse()), components};
}

std::string MemoryUse::text() const {
  return std::to_string(bytes / 1000) + " kB and " + std::to_string(components) + " components";
}
