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

// A configuration asset that the server can replace by a copy. The copy is used if its `Changed` is greater than that
// of the shipped asset. It is JSON text as `SerializeJson` writes it, or binary data from the format version
// `BinarySerializeSinceVersion` on.
class SerializedConfigAsset : public engine::ConfigAsset {
public:
  bool m_valid = false;              // the last read was successful
  std::int32_t m_len = 0;            // bytes that the last binary read consumed
  bool RuntimeDeserialized = false;  // made from data of the server
  bool RuntimeVersion = false;       // a copy made at runtime, not the shipped asset
  bool RecordChanges = true;
  std::int32_t Changed = 0;  // revision of the content

  // Reads a copy from the server into this new asset. Returns false if the copy must be discarded. Invalid content is
  // logged, another format version is not.
  bool Deserialize(std::int32_t version, const Bytes& bytes);
  bool DeserializeJson(std::string_view json);
  bool DeserializeBinary(const Bytes& bytes);
  // Writes other assets as their paths in the resources.
  std::string SerializeJson(bool pretty) const;
  // Returns the name of a field with which the game cannot run, because it contains less than the shipped asset or is
  // out of range. Returns an empty text if there is none.
  virtual std::string_view MissingField(const SerializedConfigAsset& /*shipped*/) const { return {}; }
  Bytes SerializeBinary() const { return SerializeBinaryImpl(); }

  virtual std::int16_t SerializedVersion() const { return 1; }
  // Copies are binary from this format version on.
  virtual std::int16_t BinarySerializeSinceVersion() const { return 32767; }

  FIELDS(RecordChanges, Changed)

protected:
  // Called before and after each read, even if it fails.
  virtual void PreDeserialize() {}
  virtual void PostDeserialize() {}
  // Must set `m_len` to the number of bytes consumed, and `m_valid` if everything was read.
  virtual void DeserializeBinaryImpl(Network::ByteData& data, std::int32_t length);
  // The default logs an error and returns no bytes.
  virtual Bytes SerializeBinaryImpl() const;
};

// Positions and rotations in a form that such assets can store.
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
