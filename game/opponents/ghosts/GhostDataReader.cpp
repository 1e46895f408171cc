/*
 * Parses a recorded run once and then reads the data of single events on request. The constructor
 * checks the version, the event count, the stream's end and its checksum, and findEvents notes
 * where the data of each event begins. The Read methods go through payload, which jumps to that
 * position. Since they all move the position of one shared stream, one reader must not be used by
 * two threads at once.
 */
#include "game/opponents/ghosts/GhostDataReader.hpp"

#include "game/framework/core/Log.hpp"
#include "game/util/bytes/ByteFormat.hpp"
#include "game/util/bytes/Crc32.hpp"

namespace Quennet::GhostData {

static bool refuseStream(const std::string& why) {
  Log::WriteError(why);
  return false;
}

static std::string codeAndName(EventType type) {
  return std::to_string(engine::toInt(type)) + " " + engine::nameOf(type);
}

GhostDataReader::GhostDataReader(Bytes data, bool isLocalPlaybackTest) : byteData(std::move(data)) {
  valid = parse(isLocalPlaybackTest);
  // With no events left, every later Read call fails the index check in payload and returns zeros.
  if (!valid) events.clear();
}

bool GhostDataReader::parse(bool isLocalPlaybackTest) {
  using std::to_string;
  constexpr std::int32_t maxEvents = 100'000;
  ghostDataVersion = byteData.readInt8();
  if (ghostDataVersion != 1 && ghostDataVersion != 2)
    return refuseStream("Invalid version " + to_string(ghostDataVersion));

  const std::int32_t count = byteData.readInt32();
  // The version and the count take 5 bytes, and each event has at least a code of 1 byte and a
  // time stamp of 4, so three events need 20 bytes. The 64-bit product cannot overflow, whatever
  // count the stream claims.
  const std::int64_t minLength = std::int64_t{5} * count + 5;
  // The limit is checked before findEvents reserves memory for that many events.
  if (count < 1 || count > maxEvents || byteData.len < minLength) {
    // In a local test the stream may hold only metadata, whose reading then decides whether the
    // run is valid.
    if (isLocalPlaybackTest) return metaData.Deserialize(byteData, ghostDataVersion);
    return refuseStream("Invalid data stream. length " + to_string(byteData.len) + " events " + to_string(count) +
                        " min length expected " + to_string(minLength));
  }

  metaData.Deserialize(byteData, ghostDataVersion);
  if (!findEvents(count)) return false;

  // The checksum is the last value in the stream, so the position must now equal the length. It
  // covers all bytes before itself.
  const auto given = static_cast<std::uint32_t>(byteData.readInt32());
  const auto end = [&] {
    return "End position " + to_string(byteData.pos) + " data length " + to_string(byteData.len);
  };
  if (!byteData.valid) return refuseStream("GhostData not valid. " + end());
  if (byteData.pos != byteData.len) return refuseStream("GhostData length mismatch. " + end());
  const std::uint32_t calculated = crc32(std::span(*byteData.m_readData).first(byteData.len - sizeof(given)));
  if (calculated != given)
    return refuseStream(
        "GhostData checksum mismatch! calculated " + to_string(calculated) + " given " + to_string(given));
  // There is a last event here, because the count is at least 1 and a stream that ended early was
  // refused above.
  if (!isLocalPlaybackTest && !IsLastEventTypeOk(events.back().eventType))
    return refuseStream("GhostData bad last event " + codeAndName(events.back().eventType));
  return true;
}

// Stores only the offset of each event's data and skips the data itself. If the stream ends early,
// the loop stops but still returns true; parse then refuses the stream by its valid flag.
bool GhostDataReader::findEvents(std::int32_t count) {
  events.reserve(count);
  for (std::int32_t i = 0; i < count; ++i) {
    const auto type = readRecord<EventType>(byteData);
    if (type == EventType::None || type >= EventType::MAX)
      return refuseStream("GhostData invalid EventType " + codeAndName(type) + " at index " + std::to_string(i) + "/" +
                          std::to_string(count - 1));
    const std::int32_t micros = byteData.readInt32();
    events.push_back({type, micros, byteData.pos});
    byteData.pos += eventDataLengths(type);
    if (!byteData.valid) break;
  }
  return true;
}

// Does not compare Payload with the type of the event, so the caller must choose the Read method
// that fits. Calls may come in any order, as each sets the position anew.
template <class Payload> Payload GhostDataReader::payload(std::int32_t index) {
  if (index < 0 || index >= std::ssize(events)) return {};
  byteData.pos = events[index].offset;
  return readRecord<Payload>(byteData);
}

std::int32_t GhostDataReader::ReadInt32(std::int32_t index) { return payload<std::int32_t>(index); }
std::int16_t GhostDataReader::ReadInt16(std::int32_t index) { return payload<std::int16_t>(index); }
std::int8_t GhostDataReader::ReadInt8(std::int32_t index) { return payload<std::int8_t>(index); }
float GhostDataReader::ReadFloat(std::int32_t index) { return payload<float>(index); }
engine::Vector2 GhostDataReader::ReadVector2(std::int32_t index) { return payload<engine::Vector2>(index); }
engine::Vector3 GhostDataReader::ReadVector3(std::int32_t index) { return payload<engine::Vector3>(index); }
KnockoutData GhostDataReader::ReadKnockoutData(std::int32_t index) { return payload<KnockoutData>(index); }
ClimbData GhostDataReader::ReadClimbData(std::int32_t index) { return payload<ClimbData>(index); }
JumpStateEventData GhostDataReader::ReadJumpData(std::int32_t index) { return payload<JumpStateEventData>(index); }
JumpStateModifierData GhostDataReader::ReadModifiedJumpData(std::int32_t index) {
  return payload<JumpStateModifierData>(index);
}
RampData GhostDataReader::ReadRampData(std::int32_t index) { return payload<RampData>(index); }
ModifiedJump GhostDataReader::ReadModifiedJump(std::int32_t index) { return payload<ModifiedJump>(index); }

// The events keep their offsets, so the new data must have the payloads at the same positions as
// the old stream.
void GhostDataReader::UseDummyKnockoutData(Bytes data) {
  const std::int32_t position = byteData.pos;
  byteData = ByteData(std::move(data));
  byteData.pos = position;
}

}  // namespace Quennet::GhostData
