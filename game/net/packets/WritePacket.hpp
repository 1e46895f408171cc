#pragma once

#include "game/util/bytes/ByteFormat.hpp"

namespace Network {

// Appends one whole frame.
template <class Record> void writePacket(ByteData& data, const Record& record) {
  const std::int32_t start = data.m_data->count;
  data.writeInt32(0);
  data.writeInt16(static_cast<std::int16_t>(Record::id));
  writeRecord(data, record);
  data.writeInt32Override(data.m_data->count - start, start);
}

}  // namespace Network
