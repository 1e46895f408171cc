/*
 * Turns a received frame into a Packet: the id selects the record type, the record's `format`
 * reads the fields, and the position reached afterwards tells whether they filled the frame.
 * `checkComingCount` is called back from inside some of those `format` methods.
 */
#include "game/net/packets/Packet.hpp"

#include "game/framework/core/Log.hpp"
#include "game/net/packets/OtherGamesPackets.hpp"
#include "game/net/packets/PacketSaveDataOlvex.hpp"
#include "game/net/packets/PacketSharedData.hpp"
#include "game/net/packets/ServicePackets.hpp"
#include "game/net/packets/SessionPackets.hpp"
#include "game/util/bytes/ByteFormat.hpp"
#include "game/util/text/Utf16.hpp"

namespace Network {

namespace {

// Leaves `record` empty if none of `Records` has this id.
template <class... Records> void readOneOf(PacketID id, ByteData& data, std::any& record) {
  ((id == Records::id ? readRecord(data, record.emplace<Records>()) : void()), ...);
}

}  // namespace

std::int16_t Packet::getStringLen(std::string_view text) { return static_cast<std::int16_t>(utf16Length(text)); }

std::optional<Packet> buildPacket(const Bytes& buff, std::int32_t len, PacketID packetID, std::int32_t offset) {
  ByteData data(buff);
  data.pos = offset + Packet::minLen;
  // This is the end position, not a length: with offset 100 and len 20, reading runs from 106 to
  // 120.
  data.len = offset + len;
  Packet packet{.m_id = packetID};
  readOneOf<PacketPing,
      PacketPong,
      PacketVersion,
      PacketLoginClient,
      PacketInfoValue,
      PacketSomeLogin,
      PacketSaveData,
      PacketGetBossDifficultyReply,
      PacketClientConfigs,
      PacketLarge,
      PacketClaimPromoCode,
      PacketSaveDataTarsk,
      PacketGetHighscores,
      PacketResolveSomeId,
      PacketGDPR,
      PacketSaveDataOlvex,
      PacketSharedData>(packetID, data, packet.record);
  // The record is created before its fields are read, so a damaged frame of a known id still
  // yields a packet, with `m_valid` false.
  if (!packet.record.has_value()) return std::nullopt;
  packet.m_len = data.pos - offset;
  packet.m_valid = data.valid && data.pos == data.len;
  return packet;
}

void checkComingCount(ByteData& data, std::int32_t countSize, std::int32_t recordSize) {
  // Peeks through a copy, so that the list read that follows still finds the count.
  ByteData ahead = data;
  const std::int64_t count = countSize == 2 ? ahead.readInt16() : ahead.readInt32();
  // Three high scores of 21 bytes need 63 bytes; with 62 left the frame is refused. The 64-bit
  // count keeps the product from overflowing.
  if (!ahead.valid || (count >= 0 && count * recordSize <= ahead.len - ahead.pos)) return;
  Log::WriteError("array too big " + std::to_string(count) + " currentPos " + std::to_string(ahead.pos) + " maxLen " +
                  std::to_string(ahead.len));
  data.valid = false;
}

}  // namespace Network
