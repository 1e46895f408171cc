#pragma once

#include "game/net/packets/PacketID.hpp"
#include "game/util/bytes/ByteArray.hpp"

#include <any>
#include <cstdint>
#include <optional>
#include <string_view>

namespace Network {

// A frame as it was received. On the wire: its whole length (int32), its id (int16), and the fields that the `format`
// of the record with this id lists. WritePacket.hpp is the way back.
struct Packet {
  static constexpr std::int32_t minLen = 6;

  PacketID m_id{};
  std::int32_t m_len = 0;  // bytes read, the header included
  bool m_valid = false;    // its fields fill the frame exactly
  std::any record;

  template <class Record> const Record& as() const { return std::any_cast<const Record&>(record); }
  // In the characters of the wire, which take two bytes each.
  static std::int16_t getStringLen(std::string_view text);
};

// Of the `len` bytes at `offset`, which the packet does not keep. None for an id that a client never receives. Any
// thread.
std::optional<Packet> buildPacket(const Bytes& buff, std::int32_t len, PacketID packetID, std::int32_t offset);

}  // namespace Network
