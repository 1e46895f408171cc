#pragma once

#include <cstdint>
#include <string>

// A file system under the database that fails on demand, from any thread. One at a time; it outlives every database
// that was opened meanwhile.
class FaultyFiles {
public:
  enum Kind : std::uint32_t {
    Read = 1,
    Write = 2,
    Sync = 4,
    Open = 8,
    Truncate = 16,
    Delete = 32,
    Rename = 64,  // of any file, also by the game itself
    Any = 127
  };

  FaultyFiles();
  ~FaultyFiles();
  FaultyFiles(const FaultyFiles&) = delete;

  // After `good` more operations of these kinds, `times` of them fail.
  void fail(std::uint32_t kinds, int good, int times = 1);
  static constexpr int always = 1 << 30;
  // After `good` more operations of any kind, but at the latest when it is repaired, the power fails: what was written
  // and not synced is gone, and nothing works any more.
  void losePower(int good);
  // No file can grow any more.
  void fillDisk();
  // The next `times` reads of this byte fail, whoever tries. The file may be renamed meanwhile.
  void breakSector(const std::string& file, std::int64_t offset, int times = always);
  // Everything works again.
  void repair();
  // How many have failed since the last of the above.
  int failures() const;
};
