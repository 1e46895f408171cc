/*
 * Maps a folder's diary file into shared memory, so that the test and the game's process work on
 * one and the same Diary.
 */
#include "tests/life/Diary.hpp"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>
#include <cerrno>
#include <new>
#include <system_error>

Diary& Diary::in(const std::filesystem::path& folder) {
  const std::filesystem::path file = folder / "diary";
  const bool isNew = !std::filesystem::exists(file);
  const int descriptor = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  void* const memory = ftruncate(descriptor, sizeof(Diary)) == 0
                           ? mmap(nullptr, sizeof(Diary), PROT_READ | PROT_WRITE, MAP_SHARED, descriptor, 0)
                           : MAP_FAILED;
  if (memory == MAP_FAILED) throw std::system_error(errno, std::generic_category(), file.string());
  close(descriptor);
  // Only a new file gets a constructed Diary; constructing over an old one would wipe what earlier
  // sittings left.
  return isNew ? *new (memory) Diary : *static_cast<Diary*>(memory);
}
