#pragma once

#include "game/net/packets/PacketID.hpp"
#include "game/util/bytes/ByteArray.hpp"

#include <any>
#include <cstdint>
#include <optional>
#include <string_view>

namespace Network {

// A received frame. It consists of its whole length (int32), its id (int16), and the fields that `format` of the record
// with this id lists. `writePacket` writes a frame.
struct Packet {
  static constexpr std::int32_t minLen = 6;

  PacketID m_id{};
  std::int32_t m_len = 0;  // bytes read, the header included
  bool m_valid = false;    // true if the fields fill the frame exactly
  std::any record;

  template <class Record> const Record& as() const { return std::any_cast<const Record&>(record); }
  // The length of `text` in UTF-16 units, which is how the protocol counts it.
  static std::int16_t getStringLen(std::string_view text);
};

// Reads the frame of `len` bytes at `offset`; the packet keeps no reference to `buff`. Returns nullopt for an id that a
// client never receives. Callable from any thread.
std::optional<Packet> buildPacket(const Bytes& buff, std::int32_t len, PacketID packetID, std::int32_t offset);

}  // namespace Network
