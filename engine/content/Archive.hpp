#pragma once

#include "engine/content/Asset.hpp"

#include <array>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

using ContentHash = std::array<std::uint8_t, 16>;

// An asset that is being loaded in the background. All copies refer to the same load. With a fixed frame length, frames
// wait for the background work, so that the same inputs give the same frames.
class AssetLoad {
public:
  // 1 when the load is done, 0 before.
  float progress() const;
  // True in the next frame at the earliest, even if there is nothing to load.
  bool done() const;
  // Null before the load is done, and if there is no such asset.
  Asset<AssetObject> asset() const;
  // False for a default-constructed AssetLoad.
  explicit operator bool() const { return state_ != nullptr; }

  struct State;

private:
  friend class Archive;
  friend class Builtin;
  std::shared_ptr<State> state_;
};

class Archive;
class ArchiveFile;

// An archive that is being opened in the background. All copies refer to the same request.
class ArchiveRequest {
public:
  float progress() const;
  bool done() const;
  // Null before the request is done, and if the archive is missing or damaged.
  std::shared_ptr<Archive> archive() const;
  explicit operator bool() const { return state_ != nullptr; }

  struct State;

private:
  friend class Archive;
  std::shared_ptr<State> state_;
};

// One packed file of assets. It keeps every asset that it has loaded, with the changes made in memory, until the
// archive is closed or unloadUnusedAssets finds the asset unused. Paths are full, with the extension; upper and lower
// case are the same. Only files in the archive's own list can be loaded.
class Archive {
public:
  // Returns null, and logs an error, if the file is missing or damaged or its content hash is not `expected`.
  static std::shared_ptr<Archive> open(const std::filesystem::path& file, const ContentHash* expected = nullptr);
  static ArchiveRequest openAsync(const std::filesystem::path& file, const ContentHash* expected = nullptr);
  // Whether this version can be opened without a download. Always true, because all archives are local files.
  static bool isCached(std::string_view name, const ContentHash& hash);

  struct Listed {
    std::string name;
    ContentHash hash;
  };
  // The archives that the manifest lists, in its order. Empty for all archives except the manifest.
  const std::vector<Listed>& listed() const;

  // The paths of all files, sorted and in lower case.
  const std::vector<std::string>& names() const;
  // Returns the asset at `path`, or null if there is none of this type.
  Asset<AssetObject> load(std::string_view path, const ClassInfo& type);
  template <class T> Asset<T> load(std::string_view path) { return assetCast<T>(load(path, classInfo<T>())); }
  // Loads in the background. The load ends with null if there is no such asset.
  AssetLoad loadAsync(std::string_view path, const ClassInfo& type);

  ~Archive();

  struct Contents;
  const std::shared_ptr<Contents>& contents() const { return contents_; }

private:
  friend class ArchiveRequest;
  Archive();
  static std::shared_ptr<Archive> adopt(std::shared_ptr<const ArchiveFile> file);
  std::shared_ptr<Contents> contents_;
};

// Content that ships beside the program and is found by its name, never by joining file paths.
class Builtin {
public:
  static Asset<AssetObject> load(std::string_view name, const ClassInfo& type);
  template <class T> static Asset<T> load(std::string_view name) { return assetCast<T>(load(name, classInfo<T>())); }
  static AssetLoad loadAsync(std::string_view name, const ClassInfo& type);
  // Makes the next load create the asset again. Existing owners keep this one.
  static void unload(const Asset<AssetObject>& asset);
};

}  // namespace engine
