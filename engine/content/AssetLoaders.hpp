#pragma once

#include "engine/base/ClassInfo.hpp"
#include "engine/base/Json.hpp"
#include "engine/base/Registration.hpp"
#include "engine/content/Asset.hpp"

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace engine {

struct JsonValue;

// A file of an archive that is about to become an asset.
struct AssetFile {
  std::string_view path;  // lower-case, with extension
  std::span<const std::uint8_t> bytes;
  ReferenceResolver& references;
  std::shared_ptr<const JsonValue> json;  // when the file is such a text
  std::shared_ptr<void> decoded;          // by the loader's decoding step; the bytes are gone then

  std::string_view text() const { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }
  // The file as JSON; throws JsonError when it isn't.
  std::shared_ptr<const JsonValue> document() const;
};

// How files with one extension become assets of one class. Whoever owns the class registers it in his .cpp:
//   ASSET(Mesh, engine::AssetObject);
//   ASSET_LOADER(".mesh", Mesh);                   the file holds the class's field list
//   ASSET_LOADER(".ttf", Font, loadFont);          the file is read by a function
//   ASSET_LOADER("", Shader, findShader);          no file: made from the name alone, for references in content
// One extension may serve several classes, as pictures do: the others are registered with `OnlyWhenAsked` and get no
// bytes, for they are made from the first.
class AssetLoader {
public:
  // Makes the asset from a file's bytes, on the main thread. It stores the asset in `made` before it follows any
  // reference, for files may refer to each other; damaged bytes throw std::runtime_error with one clear line.
  using Load = void (*)(const AssetFile& file, Asset<AssetObject>& made);

  // What takes long and needs no engine object, done in the background where there is time: decompresses, decodes.
  // None when the bytes are damaged: `load` gets them then and says so.
  using Decode = std::shared_ptr<void> (*)(std::span<const std::uint8_t> bytes);

  enum Preference : std::uint8_t { Preferred, OnlyWhenAsked };

  AssetLoader(std::string_view extension,
      const ClassInfo& type,
      Load load = nullptr,
      Preference preference = Preferred,
      Decode decode = nullptr);

  // By the path's extension; none when nobody makes such an asset of it.
  static const AssetLoader* find(std::string_view path, const ClassInfo& type);
  static const AssetLoader* findNamed(const ClassInfo& type);

  const ClassInfo& type() const { return type_; }
  bool readsBytes() const { return preference_ == Preferred; }
  std::shared_ptr<void> decode(std::span<const std::uint8_t> bytes) const { return decode_ ? decode_(bytes) : nullptr; }
  void load(const AssetFile& file, Asset<AssetObject>& made) const;

private:
  std::string_view extension_;
  const ClassInfo& type_;
  Load load_;
  Preference preference_;
  Decode decode_;
  const AssetLoader* next_;
};

// The file of an asset that is loaded by its field list.
std::vector<std::uint8_t> writeAsset(const AssetObject& asset);

}  // namespace engine

#define ASSET_LOADER(extension, Class, ...)                                       \
  static const ::engine::AssetLoader ENGINE_JOIN(engineAssetLoader, __COUNTER__)( \
      extension, ::engine::classInfo<Class>() __VA_OPT__(, ) __VA_ARGS__)
