#pragma once

#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"
#include "game/util/bytes/ByteArray.hpp"

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {
class Transform;
}
namespace Network {
class ByteData;
}

// A configuration asset that the server may replace with a copy of its own, which counts when its `Changed` is the
// greater one. A copy is JSON text in the form of SerializeJson, or binary for an asset that declares such a version.
class SerializedConfigAsset : public engine::ConfigAsset {
public:
  bool m_valid = false;              // the last read went through
  std::int32_t m_len = 0;            // bytes that the last binary read consumed
  bool RuntimeDeserialized = false;  // made from the server's data
  bool RuntimeVersion = false;       // a copy of this run, not the shipped asset
  bool RecordChanges = true;
  std::int32_t Changed = 0;  // the revision of the content

  // Reads a server copy into this new asset; false when it is to be thrown away. Bad content is logged, another format
  // version is not.
  bool Deserialize(std::int32_t version, const Bytes& bytes);
  bool DeserializeJson(std::string_view json);
  bool DeserializeBinary(const Bytes& bytes);
  // Other assets stand in it as their paths in the resources.
  std::string SerializeJson(bool pretty) const;
  // The name of a field that the game cannot run with: it has less than the shipped asset, or is out of range.
  virtual std::string_view MissingField(const SerializedConfigAsset& /*shipped*/) const { return {}; }
  Bytes SerializeBinary() const { return SerializeBinaryImpl(); }

  virtual std::int16_t SerializedVersion() const { return 1; }
  // From this format version on a copy is binary.
  virtual std::int16_t BinarySerializeSinceVersion() const { return 32767; }

  FIELDS(RecordChanges, Changed)

protected:
  // Around a read, whatever comes of it.
  virtual void PreDeserialize() {}
  virtual void PostDeserialize() {}
  // Sets m_len to the bytes consumed and m_valid when all was read.
  virtual void DeserializeBinaryImpl(Network::ByteData& data, std::int32_t length);
  // An asset without a binary form logs that and gives no bytes.
  virtual Bytes SerializeBinaryImpl() const;
};

// Placements that such assets can hold.
struct Vector3Data {
  float x = 0, y = 0, z = 0;
  FIELDS(x, y, z)

  Vector3Data() = default;
  explicit Vector3Data(const engine::Vector3& v) : x(v.x), y(v.y), z(v.z) {}
  engine::Vector3 toVector3() const { return {x, y, z}; }
};

struct QuaternionData {
  float x = 0, y = 0, z = 0, w = 0;
  FIELDS(x, y, z, w)

  QuaternionData() = default;
  explicit QuaternionData(const engine::Quaternion& q) : x(q.x), y(q.y), z(q.z), w(q.w) {}
  engine::Quaternion toQuaternion() const { return {x, y, z, w}; }
};

// World position and rotation, local scale.
struct TransformData {
  Vector3Data pos;
  Vector3Data scale;
  QuaternionData rot;
  FIELDS(pos, scale, rot)

  TransformData() = default;
  explicit TransformData(const engine::Transform& transform);
};

struct BasicTemplate {
  TransformData transformData;
  std::string templatePath;  // in the resources archive
  FIELDS(transformData, templatePath)
};
