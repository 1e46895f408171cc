#pragma once

#include "game/opponents/ghosts/EventType.hpp"
#include "game/opponents/ghosts/GhostDataForward.hpp"
#include "game/opponents/ghosts/MetaData.hpp"
#include "game/util/bytes/ByteData.hpp"

#include <vector>

namespace Quennet::GhostData {

// Checks a recorded run, which may come from any source, and finds its events. The data of an event is read on request.
// For an invalid stream, logs an error and provides no events. May be used on any thread.
class GhostDataReader {
public:
  struct PackedEvent {
    EventType eventType;
    std::int32_t timestampMicros;
    std::int32_t offset;  // position of the event's data in the stream
  };

  // With `isLocalPlaybackTest`, a run without events or without the final knock-out is valid, too.
  GhostDataReader(Bytes data, bool isLocalPlaybackTest);

  std::int8_t ghostDataVersion = 0;
  MetaData metaData;
  std::vector<PackedEvent> events;
  std::int32_t CurrentIndex = 0;  // the next event of the playback

  bool IsValid() const { return valid && byteData.valid; }
  bool SelfValid() const { return valid; }
  bool ByteDataValid() const { return byteData.valid; }
  std::int32_t ByteDataPos() const { return byteData.pos; }
  static bool IsLastEventTypeOk(EventType type) { return type == EventType::Knockout_Pos3_AnimId_Vel3; }

  // Returns the data of the event with this index, or zeros if the event does not exist or cannot be read.
  std::int32_t ReadInt32(std::int32_t index);
  std::int16_t ReadInt16(std::int32_t index);
  std::int8_t ReadInt8(std::int32_t index);
  float ReadFloat(std::int32_t index);
  engine::Vector2 ReadVector2(std::int32_t index);
  engine::Vector3 ReadVector3(std::int32_t index);
  KnockoutData ReadKnockoutData(std::int32_t index);
  ClimbData ReadClimbData(std::int32_t index);
  JumpStateEventData ReadJumpData(std::int32_t index);
  JumpStateModifierData ReadModifiedJumpData(std::int32_t index);
  RampData ReadRampData(std::int32_t index);
  ModifiedJump ReadModifiedJump(std::int32_t index);

  // From now on, event data is read from `data`.
  void UseDummyKnockoutData(Bytes data);

private:
  bool parse(bool isLocalPlaybackTest);
  bool findEvents(std::int32_t count);
  template <class Payload> Payload payload(std::int32_t index);

  ByteData byteData;
  bool valid = false;
};

}  // namespace Quennet::GhostData
