#pragma once

#include "engine/base/Fields.hpp"
#include "engine/content/Archive.hpp"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace engine {

// A packed file. It consists of a mark, a version, the content hash of all that follows, the table of the files, and
// their bytes.
class ArchiveFile {
public:
  struct Entry {
    std::string path;  // lower-case, with extension; the table is ordered by it
    std::uint64_t offset = 0;
    std::uint32_t storedSize = 0;
    std::uint32_t size = 0;  // if larger than `storedSize`, the file is compressed
    FIELDS(path, offset, storedSize, size)
  };

  // Throws std::runtime_error, with what is wrong, if the file is missing or damaged or its hash is not `expected`.
  explicit ArchiveFile(const std::filesystem::path& file, const ContentHash* expected = nullptr);
  // `open` does the same, but returns a file that `readEarly` has read and checked before, once. Any thread.
  static std::shared_ptr<const ArchiveFile> open(
      const std::filesystem::path& file, const ContentHash* expected = nullptr);
  static std::shared_ptr<const ArchiveFile> readEarly(
      const std::filesystem::path& file, const ContentHash* expected = nullptr);

  const ContentHash& hash() const { return hash_; }
  // All paths may be given without this beginning.
  const std::string& prefix() const { return table_.prefix; }
  const std::vector<Entry>& entries() const { return table_.entries; }
  // Finds a file by its full path, or without the prefix. Upper and lower case are the same.
  std::optional<std::uint32_t> find(std::string_view path) const;
  // Returns the uncompressed bytes of a file. Any thread. Throws std::runtime_error if they do not match the entry.
  std::vector<std::uint8_t> read(const Entry& entry) const;

  struct Source {
    std::string path;
    std::vector<std::uint8_t> bytes;
  };
  // Returns the bytes of an archive with these files. A file that is the same in `previous` is not compressed again.
  static std::vector<std::uint8_t> pack(
      std::string_view prefix, std::vector<Source> sources, const ArchiveFile* previous = nullptr);

private:
  std::span<const std::uint8_t> stored(const Entry& entry) const {
    return data_.subspan(entry.offset, entry.storedSize);
  }

  struct Table {
    std::string prefix;
    std::vector<Entry> entries;
    FIELDS(prefix, entries)
  };

  std::vector<std::uint8_t> bytes_;
  std::span<const std::uint8_t> data_;
  ContentHash hash_;
  Table table_;
};

// The manifest is an archive that contains only this file. It has a line for each archive: the hash as 32 hexadecimal
// digits, and the name.
inline constexpr std::string_view manifestPath = "archives.txt";
std::string writeManifest(const std::vector<Archive::Listed>& listed);
std::vector<Archive::Listed> readManifest(std::string_view text);

}  // namespace engine
