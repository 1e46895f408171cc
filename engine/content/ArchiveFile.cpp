/*
 * Packs files into one archive, reads archives back, and writes and reads the text manifest that
 * lists them. An archive is a Header, a table of entries sorted by path, and the stored bytes,
 * which zlib has compressed where that makes them smaller. The constructor checks the hash, the
 * ranges and the order that find and read rely on, and throws if a check fails. readEarly leaves a
 * file that it has read in earlyFiles, and the next open of the same path takes it out; earlyMutex
 * guards that map.
 */
#include "engine/content/ArchiveFile.hpp"

#include "engine/base/Binary.hpp"
#include "engine/base/Files.hpp"
#include "engine/base/Hex.hpp"
#include "engine/base/InParallel.hpp"
#include "engine/base/LowerCase.hpp"

#include <openssl/evp.h>
#include <zlib.h>
#include <algorithm>
#include <charconv>
#include <cstring>
#include <functional>
#include <map>
#include <mutex>
#include <stdexcept>

namespace engine {

namespace {

// Copied to and from the file byte by byte, 32 bytes without padding, so the order and types of
// its fields are part of the file format.
struct Header {
  char mark[8] = {'C', 'O', 'N', 'T', 'E', 'N', 'T', '\n'};
  std::uint32_t version = 1;
  std::uint32_t tableSize = 0;
  ContentHash hash{};  // of the table's size and everything after the header
};

ContentHash hashOf(const Header& header, std::span<const std::uint8_t> bytes) {
  std::uint8_t digest[EVP_MAX_MD_SIZE];
  EVP_MD_CTX* const context = EVP_MD_CTX_new();
  const bool done = context && EVP_DigestInit_ex(context, EVP_sha256(), nullptr) &&
                    EVP_DigestUpdate(context, &header.tableSize, sizeof header.tableSize) &&
                    EVP_DigestUpdate(context, bytes.data(), bytes.size()) &&
                    EVP_DigestFinal_ex(context, digest, nullptr);
  EVP_MD_CTX_free(context);
  if (!done) throw std::runtime_error("no digest is available");
  ContentHash hash;
  // Keeps the first 16 of the digest's 32 bytes.
  std::copy_n(digest, hash.size(), hash.begin());
  return hash;
}

// Returns `bytes` as they are if compressing does not make them smaller.
std::vector<std::uint8_t> compressed(const std::vector<std::uint8_t>& bytes) {
  uLongf size = compressBound(bytes.size());
  std::vector<std::uint8_t> packed(size);
  // The result must be strictly smaller, because read takes equal sizes to mean that the bytes are
  // not compressed.
  if (compress2(packed.data(), &size, bytes.data(), bytes.size(), 6) != Z_OK || size >= bytes.size()) return bytes;
  packed.resize(size);
  return packed;
}

struct ByContent {
  bool operator()(std::span<const std::uint8_t> a, std::span<const std::uint8_t> b) const {
    return a.size() != b.size() ? a.size() < b.size() : std::memcmp(a.data(), b.data(), a.size()) < 0;
  }
};

}  // namespace

static std::mutex earlyMutex;
static std::map<std::filesystem::path, std::shared_ptr<const ArchiveFile>> earlyFiles;

std::shared_ptr<const ArchiveFile> ArchiveFile::readEarly(
    const std::filesystem::path& file, const ContentHash* expected) {
  // Reads before it takes the lock, so that other threads do not wait for the disk.
  auto read = std::make_shared<const ArchiveFile>(file, expected);
  const std::scoped_lock lock(earlyMutex);
  return earlyFiles[file] = std::move(read);
}

std::shared_ptr<const ArchiveFile> ArchiveFile::open(const std::filesystem::path& file, const ContentHash* expected) {
  std::unique_lock lock(earlyMutex);
  const auto early = earlyFiles.extract(file);
  lock.unlock();
  // An early file with another hash is dropped and the file is read again, since it may have been
  // replaced meanwhile.
  if (early && (!expected || *expected == early.mapped()->hash())) return early.mapped();
  return std::make_shared<const ArchiveFile>(file, expected);
}

ArchiveFile::ArchiveFile(const std::filesystem::path& file, const ContentHash* expected) {
  auto bytes = readFile(file);
  const auto fail = [&file](const char* what) { throw std::runtime_error(file.string() + " " + what); };
  if (!bytes) fail("is missing");
  bytes_ = std::move(*bytes);

  Header header;
  const Header known;
  if (bytes_.size() < sizeof header) fail("is damaged");
  std::memcpy(&header, bytes_.data(), sizeof header);
  const auto rest = std::span<const std::uint8_t>(bytes_).subspan(sizeof header);
  if (std::memcmp(header.mark, known.mark, sizeof known.mark) != 0) fail("is no archive");
  if (header.version != known.version) fail("is of another version");
  if (header.tableSize > rest.size() || hashOf(header, rest) != header.hash) fail("is damaged");
  if (expected && *expected != header.hash) fail("is another version than the manifest names");

  // The hash only shows that the file is as it was written. The table may still be wrong.
  try {
    readBinary(rest.first(header.tableSize), &table_, recordInfo<Table>());
  } catch (const std::runtime_error&) {
    fail("is damaged");
  }
  // `data_` points into `bytes_`, which must not change from here on.
  data_ = rest.subspan(header.tableSize);
  hash_ = header.hash;
  const auto fits = [this](const Entry& entry) {
    // Subtracting after the first check avoids an overflow in offset + storedSize. With 100 bytes
    // of data and offset 90, at most 10 stored bytes fit.
    return entry.offset <= data_.size() && entry.storedSize <= data_.size() - entry.offset &&
           entry.size >= entry.storedSize;
  };
  const auto inOrder = [](const Entry& a, const Entry& b) { return a.path < b.path; };
  // Finds neighbours that are not strictly ascending, so a path that occurs twice is refused too.
  // The binary search in find needs this order.
  if (!std::all_of(entries().begin(), entries().end(), fits) ||
      std::adjacent_find(entries().begin(), entries().end(), std::not_fn(inOrder)) != entries().end())
    fail("is damaged");
}

std::optional<std::uint32_t> ArchiveFile::find(std::string_view path) const {
  const auto look = [this](std::string_view wanted) -> std::optional<std::uint32_t> {
    const auto found = std::lower_bound(
        entries().begin(), entries().end(), wanted, [](const Entry& entry, auto path) { return entry.path < path; });
    if (found == entries().end() || found->path != wanted) return std::nullopt;
    return static_cast<std::uint32_t>(found - entries().begin());
  };
  const std::string wanted = lowerCase(path);
  const auto found = look(wanted);
  // With the prefix "content/", "Door.json" is looked up as "door.json" and then as
  // "content/door.json".
  return found || prefix().empty() ? found : look(prefix() + wanted);
}

std::vector<std::uint8_t> ArchiveFile::read(const Entry& entry) const {
  const auto packed = stored(entry);
  if (entry.size == entry.storedSize) return {packed.begin(), packed.end()};
  // Compression makes no file a thousand times smaller. So a damaged size is noticed here, before memory is allocated.
  uLongf size = entry.size;
  // The division rounds down, so 10 stored bytes allow sizes up to 11099. An empty vector means
  // that the size was refused, as an empty file has already been returned above.
  std::vector<std::uint8_t> bytes(entry.size / 1100 <= entry.storedSize ? entry.size : 0);
  if (bytes.empty() || uncompress(bytes.data(), &size, packed.data(), packed.size()) != Z_OK || size != entry.size)
    throw std::runtime_error("it is damaged");
  return bytes;
}

std::vector<std::uint8_t> ArchiveFile::pack(
    std::string_view prefix, std::vector<Source> sources, const ArchiveFile* previous) {
  for (Source& source : sources) source.path = lowerCase(source.path);
  // Sorts the paths in lower case, as the constructor demands. They must differ in more than case.
  std::sort(sources.begin(), sources.end(), [](const auto& a, const auto& b) { return a.path < b.path; });

  // Files with the same bytes are stored only once.
  std::map<std::span<const std::uint8_t>, std::size_t, ByContent> firstWith;
  std::vector<std::size_t> same(sources.size());
  // Holds the index of the first file with these bytes: contents A, B, A give 0, 1, 0.
  for (std::size_t i = 0; i < sources.size(); ++i) same[i] = firstWith.try_emplace(sources[i].bytes, i).first->second;

  std::vector<std::vector<std::uint8_t>> packed(sources.size());
  inParallel(sources.size(), [&](std::size_t i) {
    // Duplicates leave their `packed` empty, so the loop that joins the files adds nothing for
    // them.
    if (same[i] != i) return;
    const auto& [path, bytes] = sources[i];
    const auto known = previous ? previous->find(path) : std::nullopt;
    const Entry* const entry = known ? &previous->entries()[*known] : nullptr;
    if (entry && entry->size == bytes.size() && previous->read(*entry) == bytes) {
      const auto stored = previous->stored(*entry);
      packed[i].assign(stored.begin(), stored.end());
    } else {
      packed[i] = compressed(bytes);
    }
  });

  Table table;
  table.prefix = lowerCase(prefix);
  std::uint64_t end = 0;
  for (std::size_t i = 0; i < sources.size(); ++i) {
    // The first file with the same bytes has a lower index, so its entry exists. Packed sizes 10
    // and 20 and a copy of the first give the offsets 0, 10 and 0.
    const std::uint64_t offset = same[i] == i ? end : table.entries[same[i]].offset;
    table.entries.push_back({sources[i].path,
        offset,
        static_cast<std::uint32_t>(packed[same[i]].size()),
        static_cast<std::uint32_t>(sources[i].bytes.size())});
    if (same[i] == i) end += packed[i].size();
  }
  const auto tableBytes = writeBinary(&table, recordInfo<Table>());

  Header header;
  header.tableSize = static_cast<std::uint32_t>(tableBytes.size());
  std::vector<std::uint8_t> bytes(sizeof header);
  bytes.reserve(sizeof header + tableBytes.size() + end);
  bytes.insert(bytes.end(), tableBytes.begin(), tableBytes.end());
  for (const auto& file : packed) bytes.insert(bytes.end(), file.begin(), file.end());
  // Needs tableSize in the header and everything after it in place. The header itself is copied
  // into its reserved room last, with the hash.
  header.hash = hashOf(header, std::span<const std::uint8_t>(bytes).subspan(sizeof header));
  std::memcpy(bytes.data(), &header, sizeof header);
  return bytes;
}

std::string writeManifest(const std::vector<Archive::Listed>& listed) {
  std::string text;
  for (const auto& [name, hash] : listed) {
    for (const std::uint8_t byte : hash) appendHex(text, byte);
    text += ' ' + name + '\n';
  }
  return text;
}

std::vector<Archive::Listed> readManifest(std::string_view text) {
  std::vector<Archive::Listed> listed;
  for (std::size_t end; (end = text.find('\n')) != std::string_view::npos; text.remove_prefix(end + 1)) {
    const std::string_view line = text.substr(0, end);
    constexpr std::size_t digits = 2 * sizeof(ContentHash);
    Archive::Listed& archive = listed.emplace_back();
    // 32 digits, a space and at least one character of the name.
    bool right = line.size() > digits + 1 && line[digits] == ' ';
    // from_chars stops at the first wrong character, so `ptr` shows whether both digits were read;
    // "4g" stops after one.
    for (std::size_t i = 0; right && i < archive.hash.size(); ++i)
      right = std::from_chars(&line[2 * i], &line[2 * i] + 2, archive.hash[i], 16).ptr == &line[2 * i] + 2;
    if (!right) throw std::runtime_error("the list of archives is damaged");
    archive.name = line.substr(digits + 1);
  }
  return listed;
}

}  // namespace engine
