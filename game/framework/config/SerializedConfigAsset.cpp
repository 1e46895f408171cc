/*
 * Turns data from the server into a filled asset, and an asset back into text. `Deserialize`
 * checks the format version, then runs the JSON or the binary reader between two hooks. The JSON
 * functions share the field record of the class and `ResourcePaths`, so what one writes the other
 * can read. A failed read leaves `m_valid` false.
 */
#include "game/framework/config/SerializedConfigAsset.hpp"

#include "engine/base/Json.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/util/bytes/ByteData.hpp"

ASSET(SerializedConfigAsset, engine::ConfigAsset);

namespace {

// A server copy names other assets as content does: by their paths in the resources.
class ResourcePaths final : public engine::ReferenceResolver {
public:
  // Throwing fails the whole read: `DeserializeJson` catches it and returns false, so one missing
  // asset is enough to discard the copy.
  engine::Object* resolve(std::string_view path, const engine::ValueInfo& field) override {
    const auto asset = ResLoadBase::LoadBundleAsset(path, "", 0, field.target());
    if (!asset) throw std::runtime_error("there is no such asset");
    return asset.get();  // the archive keeps the asset loaded
  }

  std::string describe(const engine::Object* target) override {
    const std::string& path = static_cast<const engine::AssetObject*>(target)->path();
    // Cuts the prefix by its length: a path of 30 characters and a prefix of 12 leave the last 18.
    // An empty path is returned first, as `substr` throws if the start lies past the end.
    return path.empty() ? path : path.substr(ResLoadBase::GetBundleResourcesPath(0).size());
  }
};

}  // namespace

bool SerializedConfigAsset::Deserialize(std::int32_t version, const Bytes& bytes) {
  RuntimeDeserialized = true;
  RuntimeVersion = true;
  const auto formatVersion = static_cast<std::int16_t>(version);
  // Leaves before the hooks run, but with both runtime marks already set.
  if (formatVersion != SerializedVersion()) return false;

  PreDeserialize();
  const bool complete =
      formatVersion < BinarySerializeSinceVersion()
          ? DeserializeJson(bytes ? std::string_view(reinterpret_cast<const char*>(bytes->data()), bytes->size()) : "")
          : DeserializeBinary(bytes);
  PostDeserialize();
  return complete;
}

bool SerializedConfigAsset::DeserializeJson(std::string_view json) {
  try {
    ResourcePaths paths;
    engine::readJson(json, this, classInfo().record(), &paths);
    m_valid = true;
  } catch (const std::exception& exception) {
    Log::WriteError("asset json deserialize fail " + name() + " message " + exception.what());
    m_valid = false;
  }
  return m_valid;
}

bool SerializedConfigAsset::DeserializeBinary(const Bytes& bytes) {
  ByteData data(bytes);
  m_valid = false;
  m_len = 0;
  DeserializeBinaryImpl(data, data.len);
  // A wrong length is only logged; `m_valid` alone decides the result.
  if (m_len != data.len)
    Log::WriteError(
        "DeserializeBinary not all bytes used " + std::to_string(m_len) + " needed " + std::to_string(data.len));
  return m_valid;
}

void SerializedConfigAsset::DeserializeBinaryImpl(ByteData&, std::int32_t) {
  Log::WriteError("DeserializeBinary not implemented " + name());
}

std::string SerializedConfigAsset::SerializeJson(bool pretty) const {
  ResourcePaths paths;
  return engine::writeJson(this, classInfo().record(), pretty, &paths);
}

Bytes SerializedConfigAsset::SerializeBinaryImpl() const {
  Log::WriteError("SeserializeBinary not implemented " + name());
  return makeBytes();
}

TransformData::TransformData(const engine::Transform& transform)
    : pos(transform.position()),
      scale(transform.localScale()),
      rot(transform.rotation()) {}
