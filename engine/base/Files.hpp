#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

// Returns nullopt if there is no such regular file or it cannot be read.
std::optional<std::vector<std::uint8_t>> readFile(const std::filesystem::path& file);

// Replaces the whole file at once: after a crash or a failure it holds either the old bytes or the new ones. Throws
// std::runtime_error with a message of one line if that fails. For a secret pass the permissions 0600.
// If `previous` is given, the old file gets that name. A crash between the two renames leaves only `previous`.
void replaceFile(const std::filesystem::path& file,
    std::span<const std::uint8_t> bytes,
    std::uint32_t permissions = 0644,
    const std::filesystem::path& previous = {});
void replaceFile(const std::filesystem::path& file, std::string_view text, const std::filesystem::path& previous = {});

// Returns the name under which to keep a copy of `file` before it is overwritten: `file`.kept-1, or the next free
// number up to 9. If all nine exist it returns the last, because the oldest copies may matter most.
std::filesystem::path nameForKeptCopy(const std::filesystem::path& file);

// Locks a folder against other processes as long as this object exists. The system releases the lock when the process
// ends, also after a crash, and no file remains.
class FolderLock {
public:
  // Throws std::runtime_error if another process has locked the folder.
  explicit FolderLock(const std::filesystem::path& folder);
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;

private:
  int descriptor_;
};

}  // namespace engine
