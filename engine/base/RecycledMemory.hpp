#pragma once

#include <cstddef>

namespace engine {

// Allocates and frees small blocks quickly, for scene objects, components and routines. `giveMemory` needs the size
// that `takeMemory` was given. Blocks are aligned to 16 bytes; main thread only.
void* takeMemory(std::size_t size);
void giveMemory(void* memory, std::size_t size);

}  // namespace engine
