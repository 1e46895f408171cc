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

// A pending load; copies name the same load. With a fixed frame length the background work is waited for, so the same
// inputs give the same frames.
class AssetLoad {
public:
  // 0 to 1.
  float progress() const;
  // In a later frame than the request's at the earliest.
  bool done() const;
  // None before it is done and when there is nothing.
  Asset<AssetObject> asset() const;
  // False for a default-made one.
  explicit operator bool() const { return state_ != nullptr; }

  struct State;

private:
  friend class Archive;
  friend class Builtin;
  std::shared_ptr<State> state_;
};

class Archive;
class ArchiveFile;

// A pending opening of an archive; copies name the same one.
class ArchiveRequest {
public:
  float progress() const;
  bool done() const;
  // None before it is done and when the archive is missing or damaged.
  std::shared_ptr<Archive> archive() const;
  explicit operator bool() const { return state_ != nullptr; }

  struct State;

private:
  friend class Archive;
  std::shared_ptr<State> state_;
};

// One packed file of assets. It keeps every asset it has loaded, with the changes made in memory, until it is closed or
// unloadUnusedAssets finds it unused.
// Paths are full, with extension; their case does not count. Nothing outside the archive's own list is ever opened.
class Archive {
public:
  // None when the file is missing, damaged or, where one is given, of another content hash.
  static std::shared_ptr<Archive> open(const std::filesystem::path& file, const ContentHash* expected = nullptr);
  static ArchiveRequest openAsync(const std::filesystem::path& file, const ContentHash* expected = nullptr);
  // Whether this version is at hand without fetching; a local file always is.
  static bool isCached(std::string_view name, const ContentHash& hash);

  struct Listed {
    std::string name;
    ContentHash hash;
  };
  // What the manifest archive lists, in its order; empty for other archives.
  const std::vector<Listed>& listed() const;

  // Lower-case, in a stable order.
  const std::vector<std::string>& names() const;
  // The asset when there is one of this type at this path, else none.
  Asset<AssetObject> load(std::string_view path, const ClassInfo& type);
  template <class T> Asset<T> load(std::string_view path) { return assetCast<T>(load(path, classInfo<T>())); }
  // Ends with none when there is nothing.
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
  // The next load makes a new one; whoever holds this one keeps it.
  static void unload(const Asset<AssetObject>& asset);
};

}  // namespace engine
