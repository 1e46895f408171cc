#pragma once

#include <unistd.h>
#include <cstdlib>
#include <filesystem>
#include <string>

// A folder in memory, as the `parent` of a `TestFolder`: writes there never wait for a busy disk. Returns the usual
// folder for temporary files if the system has none in memory, or if TMPDIR names another.
inline std::filesystem::path memoryFolder() {
  return access("/dev/shm", W_OK) == 0 && !std::getenv("TMPDIR") ? "/dev/shm" : std::filesystem::temp_directory_path();
}

// Creates a new folder in `parent`, and removes it with its contents in the end.
struct TestFolder {
  explicit TestFolder(const std::filesystem::path& parent = std::filesystem::temp_directory_path()) {
    std::string pattern = (parent / "game-test-XXXXXX").string();
    path = mkdtemp(pattern.data());
  }
  ~TestFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(path, ignored);
  }
  TestFolder(const TestFolder&) = delete;

  std::filesystem::path path;
};
