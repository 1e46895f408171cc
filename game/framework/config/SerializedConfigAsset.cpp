#include "game/framework/config/SerializedConfigAsset.hpp"

#include "engine/base/Json.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/bytes/ByteData.hpp"

ASSET(SerializedConfigAsset, engine::ConfigAsset);

bool SerializedConfigAsset::Deserialize(std::int32_t version, const Bytes& bytes) {
  RuntimeDeserialized = true;
  RuntimeVersion = true;
  const auto formatVersion = static_cast<std::int16_t>(version);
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
    engine::readJson(json, this, classInfo().record());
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
  if (m_len != data.len)
    Log::WriteError(
        "DeserializeBinary not all bytes used " + std::to_string(m_len) + " needed " + std::to_string(data.len));
  return m_valid;
}

void SerializedConfigAsset::DeserializeBinaryImpl(ByteData&, std::int32_t) {
  Log::WriteError("DeserializeBinary not implemented " + name());
}

std::string SerializedConfigAsset::SerializeJson(bool pretty) const {
  return engine::writeJson(this, classInfo().record(), pretty);
}

TransformData::TransformData(const engine::Transform& transform)
    : pos(transform.position()),
      scale(transform.localScale()),
      rot(transform.rotation()) {}
