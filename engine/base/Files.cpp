/*
 * Reads whole files, replaces them in one step, picks names for kept copies and locks a folder
 * between processes, all with POSIX calls. Reading and replacing share a small class that owns a
 * descriptor and closes it on each way out. A replacement keeps a fixed order: write a sibling
 * file ending in .new, sync it, close it, rename the old file away if wanted, rename the new one
 * into place, then sync the folder. Reading reports failure with nullopt, while a failed
 * replacement or a folder locked elsewhere throws.
 */
#include "engine/base/Files.hpp"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <cerrno>
#include <cstring>
#include <stdexcept>
#include <utility>

namespace engine {

namespace {

class OpenFile {
public:
  OpenFile(const std::filesystem::path& file, int flags, std::uint32_t permissions = 0)
      : descriptor_(::open(file.c_str(), flags | O_CLOEXEC, permissions)) {}
  ~OpenFile() { close(); }
  OpenFile(const OpenFile&) = delete;

  explicit operator bool() const { return descriptor_ >= 0; }
  int descriptor() const { return descriptor_; }
  bool write(std::span<const std::uint8_t> bytes) {
    // The system may take only part of the bytes in one call: if 60 of 100 are written, the loop
    // goes on with the other 40.
    while (!bytes.empty()) {
      const ssize_t written = ::write(descriptor_, bytes.data(), bytes.size());
      if (written < 0 && errno == EINTR) continue;
      if (written <= 0) return false;
      bytes = bytes.subspan(static_cast<std::size_t>(written));
    }
    return true;
  }
  bool sync() { return ::fsync(descriptor_) == 0; }
  bool close() {
    // Forgetting the descriptor first keeps the destructor from closing the same number again
    // after an explicit close.
    const int descriptor = std::exchange(descriptor_, -1);
    return descriptor < 0 || ::close(descriptor) == 0;
  }

private:
  int descriptor_;
};

}  // namespace

std::optional<std::vector<std::uint8_t>> readFile(const std::filesystem::path& file) {
  const OpenFile input(file, O_RDONLY | O_NONBLOCK);  // without O_NONBLOCK a pipe would wait for a writer
  struct stat status {};
  if (!input || ::fstat(input.descriptor(), &status) != 0 || !S_ISREG(status.st_mode)) return std::nullopt;
  std::vector<std::uint8_t> bytes(static_cast<std::size_t>(status.st_size));
  std::size_t size = 0;
  while (size < bytes.size()) {
    const ssize_t count = ::read(input.descriptor(), bytes.data() + size, bytes.size() - size);
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) return std::nullopt;
    if (count == 0) break;  // the file has become shorter since
    size += static_cast<std::size_t>(count);
  }
  // Drops the unread zero bytes if the file shrank. Bytes added after fstat are not read.
  bytes.resize(size);
  return bytes;
}

void replaceFile(const std::filesystem::path& file,
    std::span<const std::uint8_t> bytes,
    std::uint32_t permissions,
    const std::filesystem::path& previous) {
  const auto fail = [&file] {
    throw std::runtime_error("Could not write " + file.string() + ": " + std::strerror(errno));
  };
  std::filesystem::path fresh = file;
  fresh += ".new";
  OpenFile output(fresh, O_WRONLY | O_CREAT | O_TRUNC, permissions);
  if (!output) fail();
  bool moved = false;
  const auto takeName = [&] {
    // If this fails, the old file is replaced without a copy.
    moved = !previous.empty() && ::rename(file.c_str(), previous.c_str()) == 0;
    return ::rename(fresh.c_str(), file.c_str()) == 0;
  };
  // The bytes must be on the disk before the name points to them.
  if (!output.write(bytes) || !output.sync() || !output.close() || !takeName()) {
    // The rename and unlink below may change errno, from which fail() makes its message.
    const int reason = errno;
    if (moved) ::rename(previous.c_str(), file.c_str());
    ::unlink(fresh.c_str());
    errno = reason;
    fail();
  }
  // Syncing the folder lets the renames survive a power loss, too. A failure here is not reported,
  // as the new file is already in place.
  OpenFile folder(file.has_parent_path() ? file.parent_path() : ".", O_RDONLY | O_DIRECTORY);
  if (folder) folder.sync();
}

void replaceFile(const std::filesystem::path& file, std::string_view text, const std::filesystem::path& previous) {
  replaceFile(file, std::span(reinterpret_cast<const std::uint8_t*>(text.data()), text.size()), 0644, previous);
}

std::filesystem::path nameForKeptCopy(const std::filesystem::path& file) {
  constexpr int mostCopies = 9;
  std::filesystem::path copy;
  std::error_code ignored;
  for (int number = 1; number <= mostCopies; ++number) {
    copy = file;
    copy += ".kept-" + std::to_string(number);
    if (!std::filesystem::exists(copy, ignored)) break;
  }
  return copy;
}

FolderLock::FolderLock(const std::filesystem::path& folder)
    : descriptor_(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
  // If locking fails for any other reason, as on a file system without locks, the folder is used without one.
  if (::flock(descriptor_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
  ::close(descriptor_);
  throw std::runtime_error("another copy of the program is using the data folder " + folder.string());
}

FolderLock::~FolderLock() {
  // Closing the descriptor also releases the lock, so no separate unlock is needed.
  if (descriptor_ >= 0) ::close(descriptor_);
}

}  // namespace engine
