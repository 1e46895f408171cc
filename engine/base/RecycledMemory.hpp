#pragma once

#include <cstddef>

namespace engine {

// Small pieces of memory that are used again and again: scene objects, components, routine frames. Aligned to 16 bytes;
// main thread only.
void* takeMemory(std::size_t size);
void giveMemory(void* memory, std::size_t size);

}  // namespace engine
