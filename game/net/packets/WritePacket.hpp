#pragma once

#include "game/util/bytes/ByteFormat.hpp"

namespace Network {

// Appends `record` as one whole frame, and returns the length of the frame in bytes.
template <class Record> std::int32_t writePacket(ByteData& data, const Record& record) {
  const std::int32_t start = data.m_data->count;
  data.writeInt32(0);
  data.writeInt16(static_cast<std::int16_t>(Record::id));
  writeRecord(data, record);
  const std::int32_t length = data.m_data->count - start;
  data.writeInt32Override(length, start);
  return length;
}

}  // namespace Network
