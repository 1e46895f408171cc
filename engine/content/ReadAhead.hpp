#pragma once

#include "engine/content/ArchiveFile.hpp"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

namespace engine {

struct JsonValue;

// A file that has been read from the archive and waits for its loader.
struct ReadFile {
  std::vector<std::uint8_t> bytes;
  std::shared_ptr<const JsonValue> json;  // the parsed text; null if the file is damaged or no JSON
  std::shared_ptr<void> decoded;          // result of the loader's decoding step; `bytes` is empty then
};

// Reads and decodes the files of one archive: in the background before they are needed, otherwise on the main thread.
class ReadAhead {
public:
  explicit ReadAhead(std::shared_ptr<const ArchiveFile> file);

  // Returns a file that was read ahead, or reads it now. Throws if its bytes are damaged. The file is not read ahead
  // again until `allowAgain` is called.
  ReadFile take(std::uint32_t entry);
  // Called when the asset that was made from the file has been unloaded.
  void allowAgain(std::uint32_t entry);

  // Reads a file of the first archive, and all files in any of `archives` to which it refers, directly or indirectly.
  static void follow(const std::vector<std::shared_ptr<ReadAhead>>& archives, std::uint32_t entry);

private:
  enum class State : std::uint8_t { Unread, Reading, Taken };

  bool claim(std::uint32_t entry);
  void put(std::uint32_t entry, ReadFile file);

  const std::shared_ptr<const ArchiveFile> file_;
  std::mutex mutex_;
  std::vector<State> states_;
  std::map<std::uint32_t, ReadFile> files_;
};

// Runs tasks one after the other on a background thread.
void runInBackground(std::function<void()> task);

}  // namespace engine
