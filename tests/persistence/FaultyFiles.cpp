#include "tests/persistence/FaultyFiles.hpp"

#include <sqlite3.h>

#include <mutex>
#include <new>

namespace {

std::mutex mutex;
std::uint32_t failingKinds = 0;
int failAfter = 0;
int failTimes = 0;
bool diskFull = false;
int failed = 0;
int counted = 0;

bool fails(FaultyFiles::Kind kind) {
  const std::scoped_lock lock(mutex);
  if ((failingKinds & kind) == 0) return false;
  const bool fails = counted >= failAfter && counted - failAfter < failTimes;
  ++counted;
  failed += fails;
  return fails;
}

void reset(std::uint32_t kinds, int good, int times, bool full) {
  const std::scoped_lock lock(mutex);
  failingKinds = kinds;
  failAfter = good;
  failTimes = times;
  diskFull = full;
  failed = counted = 0;
}

// A file of the real system behind the failing one.
struct File : sqlite3_file {
  sqlite3_file* real() { return reinterpret_cast<sqlite3_file*>(this + 1); }
};

template <auto Method, class... Arguments> int forward(sqlite3_file* file, Arguments... arguments) {
  sqlite3_file* const real = static_cast<File*>(file)->real();
  return (real->pMethods->*Method)(real, arguments...);
}

int read(sqlite3_file* file, void* bytes, int count, sqlite3_int64 offset) {
  if (fails(FaultyFiles::Read)) return SQLITE_IOERR_READ;
  return forward<&sqlite3_io_methods::xRead>(file, bytes, count, offset);
}

int write(sqlite3_file* file, const void* bytes, int count, sqlite3_int64 offset) {
  if (fails(FaultyFiles::Write)) return SQLITE_IOERR_WRITE;
  sqlite3_int64 size = 0;
  forward<&sqlite3_io_methods::xFileSize>(file, &size);
  if (offset + count > size) {
    const std::scoped_lock lock(mutex);
    failed += diskFull;
    if (diskFull) return SQLITE_FULL;
  }
  return forward<&sqlite3_io_methods::xWrite>(file, bytes, count, offset);
}

int truncate(sqlite3_file* file, sqlite3_int64 size) {
  if (fails(FaultyFiles::Truncate)) return SQLITE_IOERR_TRUNCATE;
  return forward<&sqlite3_io_methods::xTruncate>(file, size);
}

int sync(sqlite3_file* file, int flags) {
  if (fails(FaultyFiles::Sync)) return SQLITE_IOERR_FSYNC;
  return forward<&sqlite3_io_methods::xSync>(file, flags);
}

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
  file->pMethods = nullptr;
  if (fails(FaultyFiles::Open)) return SQLITE_CANTOPEN;
  const int code = realFiles->xOpen(realFiles, name, file->real(), flags, flagsOut);
  if (file->real()->pMethods) file->pMethods = &methods;
  return code;
}

int remove(sqlite3_vfs*, const char* name, int syncFolder) {
  if (fails(FaultyFiles::Delete)) return SQLITE_IOERR_DELETE;
  return realFiles->xDelete(realFiles, name, syncFolder);
}

}  // namespace

FaultyFiles::FaultyFiles() {
  repair();
  realFiles = sqlite3_vfs_find(nullptr);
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

void FaultyFiles::fail(std::uint32_t kinds, int good, int times) { reset(kinds, good, times, false); }
void FaultyFiles::fillDisk() { reset(0, 0, 0, true); }
void FaultyFiles::repair() { reset(0, 0, 0, false); }

int FaultyFiles::failures() const {
  const std::scoped_lock lock(mutex);
  return failed;
}

int FaultyFiles::operations() const {
  const std::scoped_lock lock(mutex);
  return counted;
}
