#include "game/opponents/ghosts/MetaData.hpp"

#include "game/framework/core/Log.hpp"
#include "game/util/bytes/ByteFormat.hpp"

#include <algorithm>
#include <sstream>

namespace Quennet::GhostData {

static void formatV1(auto&& io, MetaData& m) {
  io(m.multiplayerVersion, m.multiplayerRaceId, m.locationId, m.spot);
  io.int32(m.characterId);
  io(m.runDurationMillis, m.runLength, m.score, m.playerId);
}

static void formatAddedInV2(auto&& io, MetaData& m) {
  io(m.timestamp, m.runId, m.customizationSlotChoices, m.customizationSlotColors);
}

static void checkBlockLength(ByteData& data, std::int32_t start, const char* version, std::int32_t expected) {
  if (data.pos - start == expected) return;
  Log::WriteError(std::string("MetaData ") + version + " datalength not correct. " + std::to_string(data.pos - start) +
                  " expected " + std::to_string(expected));
  data.valid = false;
}

bool MetaData::Deserialize(ByteData& data, std::int8_t version) {
  if (version != 1 && version != 2) {
    Log::WriteError("Invalid version " + std::to_string(version));
    return false;
  }
  version == 1 ? ReadV1(data) : ReadV2(data);
  return true;
}

void MetaData::ReadV1(ByteData& data) {
  const std::int32_t start = data.pos;
  *this = {};
  formatV1(ByteReader{data}, *this);
  checkBlockLength(data, start, "V1", DataLengthV1);
}

void MetaData::ReadV2(ByteData& data) {
  const std::int32_t start = data.pos;
  ReadV1(data);
  formatAddedInV2(ByteReader{data}, *this);
  checkBlockLength(data, start, "V2", DataLengthV2);
}

void MetaData::Serialize(ByteData& data, std::int32_t offset) const {
  ByteData block = ByteData::writer(DataLengthLatest);
  MetaData values = *this;
  formatV1(ByteWriter{block}, values);
  formatAddedInV2(ByteWriter{block}, values);
  std::ranges::copy(block.m_data->written(), data.m_data->arr->begin() + offset);
}

void MetaData::ReserveBytes(ByteData& data) { data.m_data->AddBytes(0, DataLengthLatest); }

std::string MetaData::ToString() const {
  std::ostringstream text;
  text << "MetaData(multiplayerVersion:" << multiplayerVersion << ", multiplayerRaceId:" << multiplayerRaceId
       << ", locationId:" << +locationId << ", spot:" << spot << ", characterId:" << +characterId
       << ", runDurationMillis:" << runDurationMillis << ", runLength:" << runLength << ", score:" << score
       << ", playerId:" << playerId << ", timestamp:" << timestamp << ", runId:" << runId;
  const auto list = [&](const char* name, const auto& bytes) {
    for (std::size_t i = 0; i < bytes.size(); ++i) text << (i == 0 ? name : ".") << +bytes[i];
  };
  list(", slots:", customizationSlotChoices);
  list(", colors:", customizationSlotColors);
  return text.str() + ")";
}

}  // namespace Quennet::GhostData
