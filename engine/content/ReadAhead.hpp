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

// A file on its way from the archive to its loader.
struct ReadFile {
  std::vector<std::uint8_t> bytes;
  std::shared_ptr<const JsonValue> json;  // a JSON text, parsed; none when it is damaged
  std::shared_ptr<void> decoded;          // what the loader's decoding step made of the bytes, which are gone then
};

// Reads and decodes the files of one archive, on the main thread when they are wanted or in the background before that.
class ReadAhead {
public:
  explicit ReadAhead(std::shared_ptr<const ArchiveFile> file);

  // What was read ahead, else reads it now; throws when the bytes are damaged. Nobody reads the file ahead again.
  ReadFile take(std::uint32_t entry);
  // What was made of the file is gone.
  void allowAgain(std::uint32_t entry);

  // Reads a file of the first archive and all that it refers to, directly or not, in any of them.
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

// Runs tasks one after the other beside the main thread.
void runInBackground(std::function<void()> task);

}  // namespace engine
