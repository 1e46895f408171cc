#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

// A new folder, gone with this.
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
