/*
 * Keeps a list of all loaders and turns the bytes of files into assets with them. Each AssetLoader
 * enters itself in its constructor; find() and findNamed() search the list, and load() then calls
 * the loader's function or reads the fields, as binary after a zero byte or else as JSON.
 * writeAsset() produces the binary form.
 */
#include "engine/content/AssetLoaders.hpp"

#include "engine/base/Binary.hpp"
#include "engine/base/JsonDocument.hpp"
#include "engine/content/ContentFiles.hpp"
#include "engine/content/TextAsset.hpp"

#include <stdexcept>

namespace engine {

namespace {

// Loaders in other .cpp files are constructed in no fixed order. Constant initialization makes
// sure that this is null before the first of them links itself in.
constinit const AssetLoader* firstLoader = nullptr;

// The first byte of a file that holds the fields in binary form instead of JSON.
constexpr std::uint8_t recordMark = 0;

void loadText(const AssetFile& file, Asset<AssetObject>& made) {
  const Asset<TextAsset> asset = createAsset<TextAsset>();
  asset->text = file.text();
  made = asset;
}

// The first member of a JSON file may be "type", the name of a class that derives from `type`. The fields follow.
void loadJson(const AssetFile& file, const ClassInfo& type, Asset<AssetObject>& made) {
  const auto document = file.document();
  const ClassInfo* named = &type;
  const bool hasType = !document->items.empty() && document->items[0].name == "type";
  if (hasType) {
    const JsonValue& name = document->items[0];
    named = ClassInfo::find(name.text);
    if (!named || !named->derivesFrom(type))
      name.fail("there is no " + std::string(type.name) + " \"" + name.text + "\"");
  }
  made = createAsset(*named);
  Object* const record = made.get();
  readJson(*document, record, named->record(), {&file.references, ContentCheck::strict}, hasType ? 1 : 0);
  if (ContentCheck::strict) ContentCheck::operations(record, named->record());
}

}  // namespace

std::shared_ptr<const JsonValue> AssetFile::document() const {
  return json ? json : std::make_shared<const JsonValue>(parseJson(text()));
}

AssetLoader::AssetLoader(
    std::string_view extension, const ClassInfo& type, Load load, Preference preference, Decode decode)
    : extension_(extension),
      type_(type),
      load_(load),
      preference_(preference),
      decode_(decode),
      next_(firstLoader) {
  firstLoader = this;
}

// The classes may be related either way: the ".asset" loader for ConfigAsset also serves a request
// for a class derived from it, and one for AssetObject. The first preferred match ends the search;
// an OnlyWhenAsked one is returned only if there is no preferred one.
const AssetLoader* AssetLoader::find(std::string_view path, const ClassInfo& type) {
  const AssetLoader* other = nullptr;
  for (const AssetLoader* loader = firstLoader; loader; loader = loader->next_) {
    // Every path ends with an empty text, so a loader without extension would match them all.
    if (loader->extension_.empty() || !path.ends_with(loader->extension_)) continue;
    if (!loader->type_.derivesFrom(type) && !type.derivesFrom(loader->type_)) continue;
    if (loader->preference_ == Preferred) return loader;
    other = loader;
  }
  return other;
}

const AssetLoader* AssetLoader::findNamed(const ClassInfo& type) {
  const AssetLoader* loader = firstLoader;
  while (loader && !(loader->extension_.empty() && &loader->type_ == &type)) loader = loader->next_;
  return loader;
}

void AssetLoader::load(const AssetFile& file, Asset<AssetObject>& made) const {
  if (load_) {
    load_(file, made);
  } else if (file.bytes.empty() || file.bytes[0] != recordMark) {
    loadJson(file, type_, made);
  } else {
    made = createAsset(type_);
    readBinary(file.bytes.subspan(1), static_cast<Object*>(made.get()), type_.record(), &file.references);
  }
}

// load() reads these bytes with the field list of the loader's own class, not of a derived one, so
// the asset must be of exactly that class.
std::vector<std::uint8_t> writeAsset(const AssetObject& asset) {
  std::vector<std::uint8_t> bytes = writeBinary(static_cast<const Object*>(&asset), asset.classInfo().record());
  bytes.insert(bytes.begin(), recordMark);
  return bytes;
}

ASSET(TextAsset, AssetObject);
ASSET_LOADER(".txt", TextAsset, loadText);
ASSET_LOADER(".csv", TextAsset, loadText);
ASSET_LOADER(".json", TextAsset, loadText);
ASSET_LOADER(".xml", TextAsset, loadText);
ASSET_LOADER(".asset", ConfigAsset);

}  // namespace engine
