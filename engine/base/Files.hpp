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
// If `previous` is given, the old file gets that name. A crash between the two renames leaves only `previous`.
void replaceFile(const std::filesystem::path& file,
    std::span<const std::uint8_t> bytes,
    std::uint32_t permissions = 0644,
    const std::filesystem::path& previous = {});
void replaceFile(const std::filesystem::path& file, std::string_view text, const std::filesystem::path& previous = {});

// Where to keep a copy of a file that is about to be given up: `file`.kept-1, or the next number that is free. The
// oldest copies may matter most, so after nine of them only the last is replaced.
std::filesystem::path nameForKeptCopy(const std::filesystem::path& file);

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
