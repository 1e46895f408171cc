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

// A file of an archive that is being turned into an asset.
struct AssetFile {
  std::string_view path;  // lower-case, with extension
  std::span<const std::uint8_t> bytes;
  ReferenceResolver& references;
  std::shared_ptr<const JsonValue> json;  // set if the file is JSON
  std::shared_ptr<void> decoded;          // result of the loader's `Decode`; `bytes` is empty then

  std::string_view text() const { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }
  // Returns the file as JSON. Throws JsonError if it is not JSON.
  std::shared_ptr<const JsonValue> document() const;
};

// How files with one extension become assets of one class. The .cpp file of the class registers its loader:
//   ASSET(Mesh, engine::AssetObject);
//   ASSET_LOADER(".mesh", Mesh);                   the file holds the class's field list
//   ASSET_LOADER(".ttf", Font, loadFont);          the file is read by a function
//   ASSET_LOADER("", Shader, findShader);          no file: made from the name alone, for references in content
// One extension may serve several classes, as pictures do. All but the first are registered with `OnlyWhenAsked`: they
// get no bytes, because they are made from the asset of the first class.
class AssetLoader {
public:
  // Makes the asset from the bytes of a file, on the main thread. It must store the asset in `made` before it resolves
  // any reference, because files may refer to each other. Damaged bytes throw std::runtime_error with a message of one
  // line.
  using Load = void (*)(const AssetFile& file, Asset<AssetObject>& made);

  // An optional first step that needs no engine object and so can run in the background, such as decompressing. Returns
  // null if the bytes are damaged; then `Load` gets the bytes and reports the damage.
  using Decode = std::shared_ptr<void> (*)(std::span<const std::uint8_t> bytes);

  enum Preference : std::uint8_t { Preferred, OnlyWhenAsked };

  AssetLoader(std::string_view extension,
      const ClassInfo& type,
      Load load = nullptr,
      Preference preference = Preferred,
      Decode decode = nullptr);

  // Returns the loader that makes a `type` from files with the extension of `path`, or null.
  static const AssetLoader* find(std::string_view path, const ClassInfo& type);
  // Returns the loader that makes a `type` from a name alone, without a file, or null.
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

// Returns the bytes of a file from which the asset can be loaded by its field list.
std::vector<std::uint8_t> writeAsset(const AssetObject& asset);

}  // namespace engine

#define ASSET_LOADER(extension, Class, ...)                                       \
  static const ::engine::AssetLoader ENGINE_JOIN(engineAssetLoader, __COUNTER__)( \
      extension, ::engine::classInfo<Class>() __VA_OPT__(, ) __VA_ARGS__)
