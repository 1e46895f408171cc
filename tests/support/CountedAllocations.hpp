#pragma once

// Replaces the operators new and delete of a test program, so only one of its files may include it.

#include <cstdlib>
#include <new>

// The number of allocations by this thread since it began.
inline thread_local int allocations = 0;

// If one of these four were inlined, g++ would warn that the others do not match it.
[[gnu::noinline]] void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
  ++allocations;
  return std::malloc(size);
}
[[gnu::noinline]] void* operator new(std::size_t size) {
  if (void* const memory = operator new(size, std::nothrow)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
