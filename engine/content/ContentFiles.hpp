#pragma once

#include "engine/base/JsonDocument.hpp"
#include "engine/content/Archive.hpp"
#include "engine/content/ArchiveFile.hpp"
#include "engine/content/ReadAhead.hpp"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_set>
#include <utility>
#include <vector>

namespace engine {

struct AssetFile;
class AssetLoader;
struct ContentFile;

// What an open archive holds in memory. Main thread, but for `file`, which never changes.
struct Archive::Contents {
  explicit Contents(std::shared_ptr<const ArchiveFile> file);
  ~Contents();

  std::shared_ptr<const ArchiveFile> file;
  std::shared_ptr<ReadAhead> ahead;
  std::vector<std::string> names;
  std::vector<Listed> listed;

  // The archive that ships beside the program. Once opened it stays open to the very end: what it holds may have owners
  // that live as long.
  static std::shared_ptr<Contents>& builtin();
  // Throws std::runtime_error when it is missing or damaged.
  static void openBuiltin(const std::filesystem::path& file);
  // Without a file: a load that ends with none.
  static AssetLoad startLoad(const ContentFile& file, const ClassInfo& type);
  Asset<AssetObject> load(std::uint32_t entry, const ClassInfo& type);
  // Those of these that are its own.
  void unload(const std::unordered_set<const AssetObject*>& assets);

  // Adds what it has loaded to `all`, and what was asked for since the last call to `askedFor`, too.
  void gather(std::vector<AssetObject*>& all, std::vector<AssetObject*>& askedFor);

private:
  struct Loaded {
    Asset<AssetObject> asset;  // none when the file is damaged
    bool askedFor = false;
  };
  std::map<std::pair<std::uint32_t, const AssetLoader*>, Loaded> assets_;
};

// A file in one of the open archives.
struct ContentFile {
  std::shared_ptr<Archive::Contents> home;
  std::uint32_t entry = 0;

  explicit operator bool() const { return home != nullptr; }
  const std::string& path() const { return home->file->entries()[entry].path; }
  std::vector<std::uint8_t> read() const { return home->file->read(home->file->entries()[entry]); }

  // In `first`, then in all others in the order in which they were opened, at last by its name among the builtin ones.
  // A builtin name needs no extension: then the file counts that becomes an asset of this type.
  static ContentFile find(std::string_view path, const ClassInfo& type, const Archive::Contents* first = nullptr);
};

// Finds what a file of `home` refers to: assets by their paths, templates also where a scene object or component is
// wanted.
class ContentReferences final : public ReferenceResolver {
public:
  explicit ContentReferences(const Archive::Contents* home) : home_(home) {}
  Object* resolve(std::string_view text, const ValueInfo& field) override;
  std::string describe(const Object* target) override;

  // The archive that a file comes from.
  static const Archive::Contents* homeOf(const AssetFile& file);

private:
  const Archive::Contents* home_;
};

// How strictly content is taken: the packer refuses what the game only reports.
struct ContentCheck {
  static inline bool strict = false;
  // Called with the file's path and what is wrong with it.
  static inline void (*report)(std::string_view path, std::string_view problem) = nullptr;
  static void problem(std::string_view path, std::string_view problem);
  // Throws std::runtime_error when a record inside names an operation that nobody has: one with a text "operation", and
  // beside it the "target" whose components are asked, or the "component" class, or neither.
  static void operations(const void* record, const RecordInfo& info);
};

}  // namespace engine
