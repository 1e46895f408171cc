#include "game/framework/config/SettingsFile.hpp"

#include "engine/base/Files.hpp"
#include "engine/base/JsonDocument.hpp"
#include "game/framework/config/FeatureOnOff.hpp"
#include "game/framework/config/GeneralAssetsSettings.hpp"

#include <optional>
#include <string>
#include <vector>

namespace SettingsFile {

namespace {

using engine::JsonValue;

struct Given {
  std::vector<JsonValue> features;
  std::optional<std::string> saveDataSalt;
} given;

// Content may write a record as a list and leave a value out with null; a person who does so here has made a mistake.
void expectNamedValues(const JsonValue& value) {
  if (value.kind != JsonValue::Kind::Object) value.fail("names with values in { } are expected");
  for (const JsonValue& member : value.items)
    if (member.kind == JsonValue::Kind::Null) member.fail('"' + member.name + "\" needs a value");
}

void readFeatures(const JsonValue& from, FeatureOnOffAssetBase& features) {
  engine::readJson(from, static_cast<engine::Object*>(&features), features.classInfo().record(), {.strict = true});
}

}  // namespace

void take(std::string_view json) {
  const JsonValue root = engine::parseJson(json);
  expectNamedValues(root);
  for (const JsonValue& member : root.items) {
    if (member.name == "features") {
      expectNamedValues(member);
      readFeatures(member, *engine::createAsset<FeatureOnOff>());
      given.features.push_back(member);
    } else if (member.name == "saveDataSalt") {
      given.saveDataSalt = engine::readJsonAs<std::string>(member);
    } else {
      member.fail("there is no setting \"" + member.name + '"');
    }
  }
}

void read(const std::filesystem::path& file) {
  const auto bytes = engine::readFile(file);
  if (!bytes) throw std::runtime_error("cannot read the settings in " + file.string());
  try {
    take(std::string(bytes->begin(), bytes->end()));
  } catch (const engine::JsonError& error) {
    throw std::runtime_error(file.string() + ": " + error.what());
  }
}

void applyTo(FeatureOnOffAssetBase& features) {
  for (const JsonValue& named : given.features) readFeatures(named, features);
}

void applyTo(GeneralAssetsSettings& settings) {
  if (given.saveDataSalt) settings.saveDataSalt = *given.saveDataSalt;
}

}  // namespace SettingsFile
