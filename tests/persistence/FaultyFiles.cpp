/*
 * Puts a SQLite VFS in front of the system's default one, and its own read, pread64 and rename in
 * front of the C library's, so that a test decides which operation fails. SQLite's calls pass
 * through `File` to the real file behind it, and those that may fail ask `fails` first, which
 * counts them against the plan that `reset` has set. While a loss of power is pending, old bytes
 * are noted before files change, and the first planned failure puts them back. The state is global
 * to the process and shared by its threads.
 */
#include "tests/persistence/FaultyFiles.hpp"

#include <sqlite3.h>

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>
#include <atomic>
#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <mutex>
#include <new>
#include <string>
#include <vector>

namespace {

// Not recursive, so `reset` and `losePowerNow` take no lock themselves and must be called with it
// held.
std::mutex mutex;  // guards all of these
std::uint32_t failingKinds = 0;
int failAfter = 0;
int failTimes = 0;
bool diskFull = false;
int counted = 0;
int failed = 0;

// What a power failure undoes.
bool powerWillFail = false;
// The state of one range just before a write or truncation. `oldBytes` is shorter than the range
// where that reached past the end of the file.
struct Change {
  std::uintmax_t oldSize;
  std::uintmax_t offset;
  std::string oldBytes;
};
std::map<std::string, std::vector<Change>> unsynced;
std::map<std::string, std::string> deleted;

std::string bytesOf(const std::string& file, std::uintmax_t offset, std::uintmax_t count) {
  std::ifstream input(file, std::ios::binary);
  input.seekg(static_cast<std::streamoff>(offset));
  std::string bytes(count, '\0');
  input.read(bytes.data(), static_cast<std::streamsize>(count));
  bytes.resize(static_cast<std::size_t>(input.gcount()));
  return bytes;
}

void losePowerNow() {
  for (auto& [file, changes] : unsynced) {
    if (!std::filesystem::exists(file)) continue;
    // Newest first, so that the oldest bytes land last. After appends at 4096 and then 8192, the
    // file shrinks to 8192 and then to 4096.
    for (auto change = changes.rbegin(); change != changes.rend(); ++change) {
      // This cuts off what was added, or gives a truncated file its length back before the old
      // bytes fill it.
      std::filesystem::resize_file(file, change->oldSize);
      std::fstream output(file, std::ios::in | std::ios::out | std::ios::binary);
      output.seekp(static_cast<std::streamoff>(change->offset));
      output << change->oldBytes;
    }
  }
  for (const auto& [file, bytes] : deleted) std::ofstream(file, std::ios::binary) << bytes;
  unsynced.clear();
  deleted.clear();
  powerWillFail = false;
}

bool fails(FaultyFiles::Kind kind) {
  const std::scoped_lock lock(mutex);
  if ((failingKinds & kind) == 0) return false;
  // With `failAfter` 2 and `failTimes` 1, the operations counted 0 and 1 pass, 2 fails and 3
  // passes again.
  const bool fails = counted >= failAfter && counted - failAfter < failTimes;
  ++counted;
  failed += fails;
  if (fails && powerWillFail) losePowerNow();
  return fails;
}

// A sector that cannot be read. The other values are set before `readsToFail`.
std::atomic<int> readsToFail = 0;
// The inode, not the name, since a rename keeps it.
std::atomic<ino_t> brokenFile = 0;
std::atomic<std::int64_t> brokenOffset = 0;

bool meetsBrokenSector(int descriptor, std::int64_t offset, std::size_t count) {
  struct stat file {};
  if (readsToFail == 0 || ::fstat(descriptor, &file) != 0 || file.st_ino != brokenFile) return false;
  if (brokenOffset < offset || brokenOffset >= offset + static_cast<std::int64_t>(count)) return false;
  --readsToFail;
  errno = EIO;
  return true;
}

void reset(std::uint32_t kinds, int good, int times) {
  // A pending loss of power must happen now, or the notes of unsynced changes would outlive the
  // plan they belong to.
  if (powerWillFail) losePowerNow();
  readsToFail = 0;
  failingKinds = kinds;
  failAfter = good;
  failTimes = times;
  diskFull = false;
  failed = counted = 0;
}

// A file of the real system behind the failing one.
struct File : sqlite3_file {
  const char* name;
  // SQLite allots `szOsFile` bytes for a file, which the constructor makes large enough for both
  // parts.
  sqlite3_file* real() { return reinterpret_cast<sqlite3_file*>(this + 1); }
};

template <auto Method, class... Arguments> int forward(sqlite3_file* file, Arguments... arguments) {
  sqlite3_file* const real = static_cast<File*>(file)->real();
  return (real->pMethods->*Method)(real, arguments...);
}

// Must run before the change, because it reads the old size and bytes from the disk. Files without
// a name are temporary and are not noted.
void remember(sqlite3_file* file, std::uintmax_t offset, std::uintmax_t count) {
  const std::scoped_lock lock(mutex);
  const char* const name = static_cast<File*>(file)->name;
  if (powerWillFail && name)
    unsynced[name].push_back({std::filesystem::file_size(name), offset, bytesOf(name, offset, count)});
}

int read(sqlite3_file* file, void* bytes, int count, sqlite3_int64 offset) {
  if (fails(FaultyFiles::Read)) return SQLITE_IOERR_CORRUPTFS;  // what EIO becomes
  return forward<&sqlite3_io_methods::xRead>(file, bytes, count, offset);
}

int write(sqlite3_file* file, const void* bytes, int count, sqlite3_int64 offset) {
  if (fails(FaultyFiles::Write)) return SQLITE_IOERR_WRITE;
  sqlite3_int64 size = 0;
  forward<&sqlite3_io_methods::xFileSize>(file, &size);
  // Only growth needs room. With 8192 bytes in the file, 4096 more at 4096 still go through on a
  // full disk, but not at 8192.
  if (offset + count > size) {
    const std::scoped_lock lock(mutex);
    failed += diskFull;
    if (diskFull) return SQLITE_FULL;
  }
  remember(file, offset, count);
  return forward<&sqlite3_io_methods::xWrite>(file, bytes, count, offset);
}

int truncate(sqlite3_file* file, sqlite3_int64 size) {
  if (fails(FaultyFiles::Truncate)) return SQLITE_IOERR_TRUNCATE;
  sqlite3_int64 oldSize = 0;
  forward<&sqlite3_io_methods::xFileSize>(file, &oldSize);
  if (size < oldSize) remember(file, size, oldSize - size);
  return forward<&sqlite3_io_methods::xTruncate>(file, size);
}

// Without the disk, which would take most of the time of a test.
int sync(sqlite3_file* file, int) {
  if (fails(FaultyFiles::Sync)) return SQLITE_IOERR_FSYNC;
  const std::scoped_lock lock(mutex);
  if (const char* const name = static_cast<File*>(file)->name) unsynced.erase(name);
  deleted.clear();  // the journal of the file system has taken the names along
  return SQLITE_OK;
}

// Version 1 of the table ends with xDeviceCharacteristics, so SQLite asks it for no shared memory
// or mapped pages.
constexpr sqlite3_io_methods methods = {
    1,
    forward<&sqlite3_io_methods::xClose>,
    read,
    write,
    truncate,
    sync,
    forward<&sqlite3_io_methods::xFileSize>,
    forward<&sqlite3_io_methods::xLock>,
    forward<&sqlite3_io_methods::xUnlock>,
    forward<&sqlite3_io_methods::xCheckReservedLock>,
    forward<&sqlite3_io_methods::xFileControl>,
    forward<&sqlite3_io_methods::xSectorSize>,
    forward<&sqlite3_io_methods::xDeviceCharacteristics>,
};

sqlite3_vfs* realFiles = nullptr;
sqlite3_vfs faultyFiles;

int open(sqlite3_vfs*, const char* name, sqlite3_file* opened, int flags, int* flagsOut) {
  File* const file = ::new (opened) File;
  // SQLite calls xClose on a file, even after a failed open, as soon as pMethods is set. So it
  // stays null until the real file has its own.
  file->pMethods = nullptr;
  file->name = name;
  if (fails(FaultyFiles::Open)) return SQLITE_CANTOPEN;
  const int code = realFiles->xOpen(realFiles, name, file->real(), flags, flagsOut);
  if (file->real()->pMethods) file->pMethods = &methods;
  return code;
}

int remove(sqlite3_vfs*, const char* name, int syncFolder) {
  if (fails(FaultyFiles::Delete)) return SQLITE_IOERR_DELETE;
  {
    const std::scoped_lock lock(mutex);
    // A deletion with a synced folder is final. Any other is kept with its content, to come back
    // when the power fails.
    if (powerWillFail && !syncFolder && std::filesystem::exists(name))
      deleted[name] = bytesOf(name, 0, std::filesystem::file_size(name));
  }
  return realFiles->xDelete(realFiles, name, syncFolder);
}

}  // namespace

// These take the place of the system's functions in the whole program, also for the libraries.

extern "C" ssize_t read(int descriptor, void* bytes, size_t count) {
  if (readsToFail != 0 && meetsBrokenSector(descriptor, ::lseek(descriptor, 0, SEEK_CUR), count)) return -1;
  // A raw system call, since calling read by name would end up here again.
  return ::syscall(SYS_read, descriptor, bytes, count);
}

extern "C" ssize_t pread64(int descriptor, void* bytes, size_t count, off64_t offset) {
  if (meetsBrokenSector(descriptor, offset, count)) return -1;
  return ::syscall(SYS_pread64, descriptor, bytes, count, offset);
}

extern "C" int rename(const char* from, const char* to) noexcept {
  if (fails(FaultyFiles::Rename)) {
    errno = EIO;
    return -1;
  }
  return static_cast<int>(::syscall(SYS_renameat2, AT_FDCWD, from, AT_FDCWD, to, 0));
}

FaultyFiles::FaultyFiles() {
  repair();
  realFiles = sqlite3_vfs_find(nullptr);
  // A copy, so that everything but opening and deleting goes straight to the system's functions.
  faultyFiles = *realFiles;
  faultyFiles.zName = "faulty";
  faultyFiles.szOsFile = static_cast<int>(sizeof(File)) + realFiles->szOsFile;
  faultyFiles.xOpen = open;
  faultyFiles.xDelete = remove;
  sqlite3_vfs_register(&faultyFiles, 1);
}

FaultyFiles::~FaultyFiles() {
  sqlite3_vfs_unregister(&faultyFiles);
  sqlite3_vfs_register(realFiles, 1);
}

void FaultyFiles::fail(std::uint32_t kinds, int good, int times) {
  const std::scoped_lock lock(mutex);
  reset(kinds, good, times);
}

void FaultyFiles::losePower(int good) {
  const std::scoped_lock lock(mutex);
  reset(Any, good, always);
  // Only after `reset`, which would otherwise lose the power at once.
  powerWillFail = true;
}

void FaultyFiles::fillDisk() {
  const std::scoped_lock lock(mutex);
  reset(0, 0, 0);
  diskFull = true;
}

void FaultyFiles::breakSector(const std::string& file, std::int64_t offset, int times) {
  struct stat status {};
  ::stat(file.c_str(), &status);
  brokenFile = status.st_ino;
  brokenOffset = offset;
  readsToFail = times;
}

void FaultyFiles::repair() {
  const std::scoped_lock lock(mutex);
  reset(0, 0, 0);
}

int FaultyFiles::failures() const {
  const std::scoped_lock lock(mutex);
  return failed;
}
