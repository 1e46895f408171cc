#pragma once

// Replaces the operators new and delete of a test program, so only one of its files may include it.

#include <cstdlib>
#include <new>

// Of this thread, since it began.
inline thread_local int allocations = 0;

void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
  ++allocations;
  return std::malloc(size);
}
void* operator new(std::size_t size) {
  if (void* const memory = operator new(size, std::nothrow)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
