/*
 * Without a sanitizer, serves small blocks from free lists, one per size in steps of 16 bytes, and
 * cuts new pieces from a large block when a list is empty. Larger requests go to the global
 * operator new. Freed pieces go back to their list and never to the system.
 */
#include "engine/base/RecycledMemory.hpp"

#include <cstdint>
#include <new>

namespace engine {

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)

// Allocates every block separately, so that the sanitizers notice access beyond its end or after it was freed.
void* takeMemory(std::size_t size) { return ::operator new(size); }
void giveMemory(void* memory, std::size_t) { ::operator delete(memory); }

#else

namespace {

constexpr std::size_t step = 16;
constexpr std::size_t largest = 2048;
constexpr std::size_t blockSize = 64 * 1024;

struct Free {
  Free* next;
};
constinit Free* freePieces[largest / step + 1] = {};
constinit std::uint8_t* block = nullptr;
constinit std::size_t left = 0;

void* cut(std::size_t size) {
  if (left < size) {
    block = static_cast<std::uint8_t*>(::operator new(blockSize));
    left = blockSize;
  }
  void* piece = block;
  block += size;
  left -= size;
  return piece;
}

}  // namespace

void* takeMemory(std::size_t size) {
  const std::size_t steps = (size + step - 1) / step;
  if (size > largest) return ::operator new(size);
  if (Free* piece = freePieces[steps]) {
    freePieces[steps] = piece->next;
    return piece;
  }
  return cut(steps * step);
}

void giveMemory(void* memory, std::size_t size) {
  if (size > largest) return ::operator delete(memory);
  // Must round as takeMemory does: 40 bytes give index 3 in both, so the piece has the 48 bytes
  // that its list promises.
  Free*& first = freePieces[(size + step - 1) / step];
  first = ::new (memory) Free{first};
}

#endif

}  // namespace engine
