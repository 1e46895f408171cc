#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

// None when there is no such file or it cannot be read.
std::optional<std::vector<std::uint8_t>> readFile(const std::filesystem::path& file);

// Replaces the file as a whole: whatever happens meanwhile, it holds the old bytes or the new ones, also after a crash.
// Throws std::runtime_error with one line; the old file is whole then. A secret takes the permissions 0600.
void replaceFile(
    const std::filesystem::path& file, std::span<const std::uint8_t> bytes, std::uint32_t permissions = 0644);
void replaceFile(const std::filesystem::path& file, std::string_view text);

// Keeps other processes from locking the folder while it lives. It leaves nothing behind, however the process ends.
class FolderLock {
public:
  // Throws std::runtime_error when somebody else has the lock.
  explicit FolderLock(const std::filesystem::path& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;

private:
  int descriptor_;
};

}  // namespace engine
