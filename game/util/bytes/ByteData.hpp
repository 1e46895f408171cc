#pragma once

#include "game/util/bytes/ByteArray.hpp"

#include <bit>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>

namespace Network {

// Reads and writes the format of everything stored or sent: big-endian numbers, zigzag integers of variable length,
// UTF-16LE text. Writes append to `m_data`. Reads go through `m_readData` from `pos` to `len`. The first read that does
// not fit clears `valid`. All further reads then return 0 or empty values and leave `pos` alone, so a parser can read
// to its end and check `valid` once. Formats that are read and written list their fields once: see ByteFormat.hpp.
class ByteData {
public:
  std::shared_ptr<ByteArray> m_data;
  Bytes m_readData;
  // The reading position. Writers keep the start of their record in it.
  std::int32_t pos = 0;
  std::int32_t len = 0;
  bool valid = true;

  ByteData() = default;
  // Creates a reader of all `bytes`.
  explicit ByteData(Bytes bytes)
      : m_readData(std::move(bytes)),
        len(m_readData ? static_cast<std::int32_t>(m_readData->size()) : 0) {}
  // Creates a writer with a new buffer.
  static ByteData writer(std::int32_t capacity) {
    ByteData data;
    data.m_data = std::make_shared<ByteArray>(capacity);
    return data;
  }

  void writeInt8(std::int32_t value) { m_data->Add(static_cast<std::uint8_t>(value)); }
  void writeInt16(std::int32_t value) { append(static_cast<std::uint16_t>(value)); }
  void writeInt32(std::int32_t value) { append(static_cast<std::uint32_t>(value)); }
  void writeInt64(std::int64_t value) { append(static_cast<std::uint64_t>(value)); }
  void writeFloat(float value) { append(std::bit_cast<std::uint32_t>(value)); }
  void writeDouble(double value) { append(std::bit_cast<std::uint64_t>(value)); }
  // Takes 1 to 10 bytes: the closer the number is to 0, the fewer.
  void writeVarInt64(std::int64_t value);
  void writeVarInt32(std::int32_t value) { writeVarInt64(value); }
  void writeVarInt16(std::int32_t value) { writeVarInt64(static_cast<std::int16_t>(value)); }
  // These write no length.
  void writeString(std::string_view text);
  void writeByteArray(std::span<const std::uint8_t> bytes) { m_data->AddRange(bytes); }

  // Overwrite bytes that are already written. `offset` counts from the start of the buffer.
  void writeInt8Override(std::int32_t value, std::int32_t offset) { patch(static_cast<std::uint8_t>(value), offset); }
  void writeInt16Override(std::int32_t value, std::int32_t offset) { patch(static_cast<std::uint16_t>(value), offset); }
  void writeInt32Override(std::int32_t value, std::int32_t offset) { patch(static_cast<std::uint32_t>(value), offset); }
  void writeInt64Override(std::int64_t value, std::int32_t offset) { patch(static_cast<std::uint64_t>(value), offset); }

  std::int8_t readInt8() { return static_cast<std::int8_t>(take<std::uint8_t>()); }
  std::int16_t readInt16() { return static_cast<std::int16_t>(take<std::uint16_t>()); }
  std::int32_t readInt32() { return static_cast<std::int32_t>(take<std::uint32_t>()); }
  std::int64_t readInt64() { return static_cast<std::int64_t>(take<std::uint64_t>()); }
  float readFloat() { return std::bit_cast<float>(take<std::uint32_t>()); }
  double readDouble() { return std::bit_cast<double>(take<std::uint64_t>()); }
  std::int64_t readVarInt64();
  std::int32_t readVarInt32() { return static_cast<std::int32_t>(readVarInt64()); }
  std::int16_t readVarInt16() { return static_cast<std::int16_t>(readVarInt64()); }
  // `size` is in bytes, two for each UTF-16 unit.
  std::string readString(std::int32_t size);
  // Returns a new array, never null.
  Bytes readByteArray(std::int32_t size);

  // Returns whether `size` more bytes can be read, and clears `valid` if not.
  bool fits(std::int32_t size) { return valid = valid && size >= 0 && size <= len - pos; }

private:
  template <class T> static T bigEndian(T value) {
    if constexpr (std::endian::native == std::endian::big || sizeof(T) == 1)
      return value;
    else if constexpr (sizeof(T) == 2)
      return __builtin_bswap16(value);
    else if constexpr (sizeof(T) == 4)
      return __builtin_bswap32(value);
    else
      return __builtin_bswap64(value);
  }
  template <class T> void append(T value) {
    value = bigEndian(value);
    std::memcpy(m_data->extend(sizeof(T)), &value, sizeof(T));
  }
  template <class T> void patch(T value, std::int32_t offset) {
    value = bigEndian(value);
    std::memcpy(m_data->arr->data() + offset, &value, sizeof(T));
  }
  template <class T> T take() {
    if (!fits(sizeof(T))) return 0;
    T value;
    std::memcpy(&value, m_readData->data() + pos, sizeof(T));
    pos += sizeof(T);
    return bigEndian(value);
  }
};

}  // namespace Network

using Network::ByteData;
