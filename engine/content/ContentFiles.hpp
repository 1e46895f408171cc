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

// What an open archive holds in memory. Main thread only, except for `file`, which never changes.
struct Archive::Contents {
  explicit Contents(std::shared_ptr<const ArchiveFile> file);
  ~Contents();

  std::shared_ptr<const ArchiveFile> file;
  std::shared_ptr<ReadAhead> ahead;
  std::vector<std::string> names;
  std::vector<Listed> listed;

  // The archive that ships beside the program. It stays open until the program ends, because static objects may own its
  // assets.
  static std::shared_ptr<Contents>& builtin();
  // Throws std::runtime_error when it is missing or damaged.
  static void openBuiltin(const std::filesystem::path& file);
  // If `file` is empty, the load ends with null.
  static AssetLoad startLoad(const ContentFile& file, const ClassInfo& type);
  Asset<AssetObject> load(std::uint32_t entry, const ClassInfo& type);
  // Forgets those of `assets` that belong to this archive.
  void unload(const std::unordered_set<const AssetObject*>& assets);

  // Adds all loaded assets to `all`, and those that somebody has loaded since the last call to `askedFor`, too.
  void gather(std::vector<AssetObject*>& all, std::vector<AssetObject*>& askedFor);

private:
  struct Loaded {
    Asset<AssetObject> asset;  // null if the file is damaged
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

  // Looks in `first`, then in the other archives in the order in which they were opened, and then among the builtin
  // files. A builtin file needs no extension: then it is the one that can be loaded as a `type`.
  static ContentFile find(std::string_view path, const ClassInfo& type, const Archive::Contents* first = nullptr);
};

// Finds what the files of one archive refer to: assets by their paths. Where a scene object or component is expected,
// the path of a template stands for its root object or a component of that.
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

// Checks content. The packer refuses what the game only logs.
struct ContentCheck {
  static inline bool strict = false;
  // Called with the path of a file and what is wrong with it. If it is null, problems are logged.
  static inline void (*report)(std::string_view path, std::string_view problem) = nullptr;
  static void problem(std::string_view path, std::string_view problem);
  // Throws std::runtime_error if the record, or a record inside it, names an operation that does not exist. The name is
  // in a text field "operation". Beside it may be the "target" object whose components must have the operation, or the
  // name of the "component" class; otherwise any class may have it.
  static void operations(const void* record, const RecordInfo& info);
};

}  // namespace engine
