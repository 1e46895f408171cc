#pragma once

#include "engine/base/Fields.hpp"
#include "engine/content/Archive.hpp"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace engine {

// A packed file: a mark, a version, the content hash of all that follows, the table, the files' bytes.
class ArchiveFile {
public:
  struct Entry {
    std::string path;  // lower-case, with extension; the table is ordered by it
    std::uint64_t offset = 0;
    std::uint32_t storedSize = 0;
    std::uint32_t size = 0;  // larger than the stored one: compressed
    FIELDS(path, offset, storedSize, size)
  };

  // Throws std::runtime_error with what is wrong when the file is missing, damaged or of another hash.
  explicit ArchiveFile(const std::filesystem::path& file, const ContentHash* expected = nullptr);
  // The same, but what `readEarly` has checked is handed out once instead of being read again. Any thread.
  static std::shared_ptr<const ArchiveFile> open(
      const std::filesystem::path& file, const ContentHash* expected = nullptr);
  static std::shared_ptr<const ArchiveFile> readEarly(
      const std::filesystem::path& file, const ContentHash* expected = nullptr);

  const ContentHash& hash() const { return hash_; }
  // Paths may also be given without this beginning.
  const std::string& prefix() const { return table_.prefix; }
  const std::vector<Entry>& entries() const { return table_.entries; }
  // By the full path or without the prefix; case does not count.
  std::optional<std::uint32_t> find(std::string_view path) const;
  // Any thread. Throws when the bytes do not fit their entry.
  std::vector<std::uint8_t> read(const Entry& entry) const;

  struct Source {
    std::string path;
    std::vector<std::uint8_t> bytes;
  };
  // The bytes of an archive with these files. What `previous` already holds is not compressed anew.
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

// The manifest is an archive with this one file: a line for each archive, its hash as 32 hexadecimal digits, its name.
inline constexpr std::string_view manifestPath = "archives.txt";
std::string writeManifest(const std::vector<Archive::Listed>& listed);
std::vector<Archive::Listed> readManifest(std::string_view text);

}  // namespace engine
