#include "game/util/bytes/ByteData.hpp"

#include "game/util/text/Utf16.hpp"

namespace Network {

void ByteData::writeVarInt64(std::int64_t value) {
  std::uint8_t group[10];
  std::int32_t count = 0;
  std::uint64_t rest = static_cast<std::uint64_t>(value) << 1 ^ static_cast<std::uint64_t>(value >> 63);
  for (; rest >= 0x80; rest >>= 7) group[count++] = static_cast<std::uint8_t>(rest | 0x80);
  group[count++] = static_cast<std::uint8_t>(rest);
  std::memcpy(m_data->extend(count), group, count);
}

std::int64_t ByteData::readVarInt64() {
  if (!fits(1)) return 0;
  const std::uint8_t* const bytes = m_readData->data();
  std::uint8_t byte = bytes[pos];
  std::uint64_t bits = byte & 0x7F;
  for (unsigned shift = 7; byte & 0x80; shift += 7) {
    if (pos + 1 >= len) {
      valid = false;
      return 0;
    }
    byte = bytes[++pos];
    bits |= std::uint64_t(byte & 0x7F) << (shift & 63);
  }
  ++pos;
  return static_cast<std::int64_t>(bits >> 1 ^ (0 - (bits & 1)));
}

void ByteData::writeString(std::string_view text) {
  const std::u16string units = toUtf16(text);
  std::uint8_t* to = m_data->extend(static_cast<std::int32_t>(units.size()) * 2);
  for (const char16_t unit : units) {
    *to++ = static_cast<std::uint8_t>(unit);
    *to++ = static_cast<std::uint8_t>(unit >> 8);
  }
}

std::string ByteData::readString(std::int32_t size) {
  if (!fits(size) || size == 0) return {};
  pos += size;
  return decodeUtf16({m_readData->data() + pos - size, static_cast<std::size_t>(size)});
}

Bytes ByteData::readByteArray(std::int32_t size) {
  if (!fits(size) || size == 0) return makeBytes();
  pos += size;
  return copyBytes({m_readData->data() + pos - size, static_cast<std::size_t>(size)});
}

}  // namespace Network
