/*
 * Collects settings from JSON text and copies them into the game's assets later. take checks each
 * section at once, so that mistakes are reported together with the file, and keeps the accepted
 * sections in the shared variable given. The applyTo functions replay them in order when
 * SettingsBase is created, so reading must be finished by then.
 */
#include "game/framework/config/SettingsFile.hpp"

#include "engine/base/Files.hpp"
#include "engine/base/JsonDocument.hpp"
#include "engine/net/Certificate.hpp"
#include "game/framework/config/FeatureOnOff.hpp"
#include "game/framework/config/GeneralAssetsSettings.hpp"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

namespace SettingsFile {

namespace {

using engine::JsonValue;

// Keeps whole JSON sections instead of finished records, because a record could not tell which
// values the file has named. Replaying the sections leaves the other values as shipped. An
// optional without a value means "not named", while an empty text is a setting of its own.
struct Given {
  std::vector<JsonValue> features;
  std::optional<std::string> saveDataSalt;
  std::vector<JsonValue> network;
  std::optional<std::string> certificates;  // contents of the file that was named last
} given;

// Content may write a record as a list, and omit a value with null. In a settings file this would be a mistake.
void expectNamedValues(const JsonValue& value) {
  if (value.kind != JsonValue::Kind::Object) value.fail("names with values in { } are expected");
  for (const JsonValue& member : value.items)
    if (member.kind == JsonValue::Kind::Null) member.fail('"' + member.name + "\" needs a value");
}

void readFeatures(const JsonValue& from, FeatureOnOffAssetBase& features) {
  engine::readJson(from, static_cast<engine::Object*>(&features), features.classInfo().record(), {.strict = true});
}

void readNetwork(const JsonValue& from, NetworkSettings& network) {
  engine::readJson(from, &network, engine::recordInfo<NetworkSettings>(), {.strict = true});
}

std::string readCertificates(const JsonValue& name, const std::filesystem::path& folder) {
  const std::string file = engine::readJsonAs<std::string>(name);
  // An empty name is allowed and gives an empty text, which later replaces the shipped
  // certificates.
  if (file.empty()) return {};
  // The folder of the settings file has priority; after that the name is tried as it stands,
  // relative to the working directory.
  auto bytes = engine::readFile(folder / file);
  if (!bytes) bytes = engine::readFile(file);
  if (!bytes) name.fail("cannot read the certificates in " + file);
  const std::string text(bytes->begin(), bytes->end());
  // Parsed only as a test. The text itself is kept.
  if (engine::Certificate::fromPem(text).empty()) name.fail(file + " is no list of PEM certificates");
  return text;
}

// A secret with a missing or additional character never matches the server's, and a wrong salt makes the game overwrite
// its save.
void expectSecret(const JsonValue& member, std::size_t length) {
  const auto secret = engine::readJsonAs<std::string>(member);
  const bool isAscii = std::ranges::none_of(secret, [](char c) { return static_cast<unsigned char>(c) > 127; });
  // An empty secret passes. The length counts bytes, so ten characters of which one is an "ä" in
  // UTF-8 also make 11; the ASCII test is what rejects them.
  if (!secret.empty() && (secret.size() != length || !isAscii))
    member.fail("it must have " + std::to_string(length) + " ASCII characters");
}

void takeNetwork(const JsonValue& section, const std::filesystem::path& folder) {
  expectNamedValues(section);
  // A scratch record: reading into it finds wrong names and types, and supplies the converted
  // values for the checks below.
  NetworkSettings network;
  readNetwork(section, network);
  for (const JsonValue& member : section.items) {
    // The checks run per named member, so defaults of the record are not tested, and an error can
    // point to the member at fault.
    if (member.name == "port" && (network.port == 0 || network.port == UINT16_MAX))
      member.fail("it must be from 1 to 65534");
    if (member.name == "puzzlePrefix") expectSecret(member, 31);
    if (member.name == "replyKey") expectSecret(member, 20);
    if (member.name == "gatewaySuffix" && !network.gatewaySuffix.empty() && !network.gatewaySuffix.starts_with('.'))
      member.fail("it must begin with a dot");
    if (member.name == "certificates") given.certificates = readCertificates(member, folder);
  }
  // Reached only if no check has thrown, so a rejected section is not replayed.
  given.network.push_back(section);
}

}  // namespace

void take(std::string_view json, const std::filesystem::path& folder) {
  const JsonValue root = engine::parseJson(json);
  expectNamedValues(root);
  for (const JsonValue& member : root.items) {
    if (member.name == "features") {
      expectNamedValues(member);
      // A trial run on a temporary asset, whose result is dropped. Mistakes thus show up here and
      // not when the boot scene is created.
      readFeatures(member, *engine::createAsset<FeatureOnOff>());
      given.features.push_back(member);
    } else if (member.name == "saveDataSalt") {
      expectSecret(member, 11);
      given.saveDataSalt = engine::readJsonAs<std::string>(member);
    } else if (member.name == "network") {
      takeNetwork(member, folder);
    } else {
      member.fail("there is no setting \"" + member.name + '"');
    }
  }
}

void read(const std::filesystem::path& file) {
  const auto bytes = engine::readFile(file);
  if (!bytes) throw std::runtime_error("cannot read the settings in " + file.string());
  try {
    take(std::string(bytes->begin(), bytes->end()), file.parent_path());
  } catch (const engine::JsonError& error) {
    // JsonError knows the place in the text but not the file, so its name is put in front.
    throw std::runtime_error(file.string() + ": " + error.what());
  }
}

void applyTo(FeatureOnOffAssetBase& features) {
  // In the order of reading, so that a later section overrides an earlier one.
  for (const JsonValue& named : given.features) readFeatures(named, features);
}

void applyTo(GeneralAssetsSettings& settings) {
  if (given.saveDataSalt) settings.saveDataSalt = *given.saveDataSalt;
  for (const JsonValue& named : given.network) readNetwork(named, settings.network);
  // Must follow the network sections: these write the file's name into this field, and the
  // contents have to replace it.
  if (given.certificates) settings.network.certificates = *given.certificates;
}

}  // namespace SettingsFile
