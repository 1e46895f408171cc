/*
 * Builds the binary stream of a run while the runner moves. The event methods go through
 * `WriteEventAndTimestamp`, which appends the code and the time and updates the state flags; those
 * with data then add it and keep its coordinates in `lastSyncPos`. The constructor writes a header
 * with placeholders, and `Serialize` fills in the event count and the `MetaData`, because both can
 * still change while events are added. A knock-out closes the stream: a later event is rejected
 * before a byte is written, and the tracked state stays as it was.
 */
#include "game/opponents/ghosts/GhostDataRecorder.hpp"

#include "game/framework/core/Log.hpp"
#include "game/opponents/ghosts/Multiplayer.hpp"
#include "game/util/bytes/ByteFormat.hpp"
#include "game/util/bytes/Crc32.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <algorithm>

namespace Quennet::GhostData {

// The version takes byte 0, so the count fills bytes 1 to 4 and `MetaData` starts at byte 5. Both
// offsets must match the order of the writes in the constructor, because `Serialize` overwrites
// the bytes at these places.
static constexpr std::int32_t eventCountOffset = 1;
static constexpr std::int32_t metaDataOffset = 5;

GhostDataRecorder::GhostDataRecorder(const MetaData& metaData_, std::int32_t cycle_)
    : metaData(metaData_),
      cycle(cycle_),
      timestampOffset(static_cast<std::int32_t>(Multiplayer::cycleMicros(cycle_))),
      byteData(ByteData::writer(1000)) {
  metaData.multiplayerVersion = 0;
  byteData.writeInt8(GHOST_DATA_VERSION);
  // Keeps room for the event count. Together with the reserved `MetaData` bytes, this lets events
  // be appended before the final header is known.
  byteData.writeInt32(0);
  MetaData::ReserveBytes(byteData);
}

// Wall run transitions and climbs are not in the list, so they leave `isInAir`, `isOnRamp` and
// `groundY` as they were.
static bool leavesGround(EventType type) {
  using enum EventType;
  constexpr EventType all[] = {Jump,
      Jump_PosY,
      Jump_ModifiedJump,
      JumpStateEvent_Pos,
      JumpStateModifierEvent,
      WallRun_Jump,
      Drop_PosY,
      Quickland,
      FreeFall};
  return std::ranges::find(all, type) != std::end(all);
}

bool GhostDataRecorder::WriteEventAndTimestamp(EventType type, std::int32_t micros) {
  // Checked before the first write, so that a rejected event leaves no half record and does not
  // raise the count.
  if (hasEnded()) {
    Log::WriteError("Knockout event already recorded " + Tools::getFullPath(transform));
    return false;
  }
  writeRecord(byteData, type);
  // The subtraction is done in 64 bits, so that it cannot overflow before the cast. With an offset
  // of 3,000,000, an event at 5,500,000 is stored as 2,500,000.
  byteData.writeInt32(static_cast<std::int32_t>(std::int64_t{micros} - timestampOffset));
  lastEvent = type;
  // The plain `MoveLeft` and `MoveRight` do not touch this flag. Once set, it stays set until a
  // `SyncPosition_Pos3`.
  if (type == EventType::MoveLeft_PosX || type == EventType::MoveRight_PosX)
    isChangingLane = true;
  else if (type == EventType::SyncPosition_Pos3)
    isChangingLane = false;
  if (leavesGround(type)) {
    isInAir = true;
    isOnRamp = false;
    // In the air the runner sinks towards height 0, until a later event brings another ground
    // height.
    groundY = 0;
  } else if (type == EventType::RunningStateEvent || type == EventType::Slide_PosY) {
    isInAir = false;
  }
  ++currentIndex;
  return true;
}

// The data must directly follow the code and the time stamp. It is skipped for a rejected event,
// and the result tells the caller whether `lastSyncPos` may be updated.
template <class Payload> bool GhostDataRecorder::record(EventType type, std::int32_t micros, const Payload& payload) {
  if (!WriteEventAndTimestamp(type, micros)) return false;
  writeRecord(byteData, payload);
  return true;
}

// Shared by the landing and the roll: the recorded height becomes the new ground, for example a
// roof at 4 metres.
void GhostDataRecorder::standAt(float y) {
  lastSyncPos.y = groundY = y;
  isInAir = isOnRamp = false;
}

// --- events without a position

void GhostDataRecorder::MoveLeft(std::int32_t micros) { WriteEventAndTimestamp(EventType::MoveLeft, micros); }
void GhostDataRecorder::MoveRight(std::int32_t micros) { WriteEventAndTimestamp(EventType::MoveRight, micros); }
void GhostDataRecorder::Jump(std::int32_t micros) { WriteEventAndTimestamp(EventType::Jump, micros); }
void GhostDataRecorder::Slide(std::int32_t micros) { WriteEventAndTimestamp(EventType::Slide, micros); }
void GhostDataRecorder::Quickland(std::int32_t micros) { WriteEventAndTimestamp(EventType::Quickland, micros); }
void GhostDataRecorder::WallRunTransitionOnWallLeft(std::int32_t micros) {
  WriteEventAndTimestamp(EventType::WallRun_TransitionOnWallLeft, micros);
}
void GhostDataRecorder::WallRunTransitionOnWallRight(std::int32_t micros) {
  WriteEventAndTimestamp(EventType::WallRun_TransitionOnWallRight, micros);
}
void GhostDataRecorder::WallRunJump(std::int32_t micros) { WriteEventAndTimestamp(EventType::WallRun_Jump, micros); }
void GhostDataRecorder::ReviveLiftUp(std::int32_t micros) { WriteEventAndTimestamp(EventType::Revive_LiftUp, micros); }
void GhostDataRecorder::ReviveLiftFall(std::int32_t micros) {
  WriteEventAndTimestamp(EventType::Revive_Lift_Fall, micros);
}
void GhostDataRecorder::ReviveLiftLand(std::int32_t micros) {
  WriteEventAndTimestamp(EventType::Revive_Lift_Land, micros);
}
void GhostDataRecorder::FreeFall(std::int32_t micros) { WriteEventAndTimestamp(EventType::FreeFall, micros); }
void GhostDataRecorder::LandingReady(std::int32_t micros) { WriteEventAndTimestamp(EventType::Landing_Ready, micros); }
void GhostDataRecorder::RunningStateEvent(std::int32_t micros, std::int8_t phase) {
  record(EventType::RunningStateEvent, micros, phase);
}
void GhostDataRecorder::ClimbStateEvent(std::int32_t micros, std::int8_t phase) {
  record(EventType::ClimbStateEvent, micros, phase);
}

// --- events with one coordinate

void GhostDataRecorder::MoveLeft_PosX(std::int32_t micros, float x) {
  if (record(EventType::MoveLeft_PosX, micros, x)) lastSyncPos.x = x;
}
void GhostDataRecorder::MoveRight_PosX(std::int32_t micros, float x) {
  if (record(EventType::MoveRight_PosX, micros, x)) lastSyncPos.x = x;
}
void GhostDataRecorder::Jump_PosY(std::int32_t micros, float y) {
  if (record(EventType::Jump_PosY, micros, y)) lastSyncPos.y = y;
}
void GhostDataRecorder::Slide_PosY(std::int32_t micros, float y) {
  if (record(EventType::Slide_PosY, micros, y)) lastSyncPos.y = y;
}
void GhostDataRecorder::Land_PosY(std::int32_t micros, float y) {
  if (record(EventType::Land_PosY, micros, y)) standAt(y);
}
void GhostDataRecorder::Drop_PosY(std::int32_t micros, float y) {
  if (record(EventType::Drop_PosY, micros, y)) lastSyncPos.y = y;
}
void GhostDataRecorder::Roll_PosY(std::int32_t micros, float y) {
  if (record(EventType::Roll_PosY, micros, y)) standAt(y);
}
void GhostDataRecorder::SpeedUp_PosZ(std::int32_t micros, float z) {
  if (record(EventType::SpeedUp_PosZ, micros, z)) lastSyncPos.z = z;
}
void GhostDataRecorder::SpeedDown_PosZ(std::int32_t micros, float z) {
  if (record(EventType::SpeedDown_PosZ, micros, z)) lastSyncPos.z = z;
}
void GhostDataRecorder::PermanentSpeedIncrease_PosZ(std::int32_t micros, float z) {
  // After a knock-out, neither the position nor the time may change, because the event is not in
  // the stream.
  if (!record(EventType::PermanentSpeedIncrease_PosZ, micros, z)) return;
  lastSyncPos.z = z;
  lastPlaceMicros = micros;
}
void GhostDataRecorder::ClimbStateEvent_PosZ(std::int32_t micros, std::int8_t phase, float z) {
  if (record(EventType::ClimbStateEvent_PosZ, micros, ClimbData{phase, z})) lastSyncPos.z = z;
}

// --- events with a complete position

void GhostDataRecorder::SyncPosition_Pos3(std::int32_t micros, float x, float y, float z) {
  if (!record(EventType::SyncPosition_Pos3, micros, engine::Vector3(x, y, z))) return;
  lastSyncPos = {x, y, z};
  // A sync can happen in mid-air, so it may lower the ground but not raise it: with `groundY` 0
  // and `y` 3 the ground stays 0, with `groundY` 4 and `y` 2.5 it becomes 2.5.
  groundY = std::min(groundY, y);
}
void GhostDataRecorder::Knockout_Pos3_AnimId_Vel3(std::int32_t micros, const KnockoutData& data) {
  if (record(EventType::Knockout_Pos3_AnimId_Vel3, micros, data)) lastSyncPos = data.pos;
}
void GhostDataRecorder::BeginRamp_RampData(std::int32_t micros, const RampData& data) {
  if (!record(EventType::BeginRamp_RampData, micros, data)) return;
  lastSyncPos = data.pos;
  // An angle of 0.3 sets the ground to the runner's height and `isOnRamp` to true. An angle of 0
  // keeps that ground but ends the ramp, and -1 puts the ground back to 0.
  groundY = data.angle < -0.5f ? 0 : data.pos.y;
  isOnRamp = data.angle >= 0.01f;
}
void GhostDataRecorder::Jump_ModifiedJump(std::int32_t micros, const ModifiedJump& data) {
  if (record(EventType::Jump_ModifiedJump, micros, data)) lastSyncPos = data.pos;
}
void GhostDataRecorder::JumpStateEvent_Pos(std::int32_t micros, std::int8_t phase, float x, float y, float z) {
  if (record(EventType::JumpStateEvent_Pos, micros, JumpStateEventData{phase, {x, y, z}})) lastSyncPos = {x, y, z};
}
void GhostDataRecorder::JumpStateEvent_Pos_Modifier(
    std::int32_t micros, std::int8_t phase, float x, float y, float z, float modifier) {
  const JumpStateModifierData data{phase, {x, y, z}, modifier};
  if (record(EventType::JumpStateModifierEvent, micros, data)) lastSyncPos = data.pos;
}

// --- the whole run

void GhostDataRecorder::endAt(std::int32_t micros, const engine::Vector3& position) {
  // The check keeps a run that was already knocked out from logging an error here.
  if (!hasEnded()) Knockout_Pos3_AnimId_Vel3(micros, {.pos = position});
}

Bytes GhostDataRecorder::Serialize() {
  // The count and the `MetaData` must be in place before the checksum is calculated, because it
  // covers them too.
  byteData.writeInt32Override(currentIndex, eventCountOffset);
  metaData.Serialize(byteData, metaDataOffset);
  byteData.writeInt32(static_cast<std::int32_t>(crc32(byteData.m_data->written())));
  Bytes stream = byteData.m_data->ToArray(true);
  // Takes the checksum off again, so that the next event overwrites it and a second call does not
  // include the old one.
  byteData.m_data->count -= sizeof(std::int32_t);
  return stream;
}

float GhostDataRecorder::GetStartingOffsetZ() const {
  constexpr float metresPerSpot = 0.90909094f;
  // For spot 11 in cycle 0 this gives about 10 metres; each further cycle adds one cycle length.
  return metaData.spot * metresPerSpot + cycle * Multiplayer::MULTIPLAYER_CYCLE_LENGTH;
}

Bytes GhostDataRecorder::CreateDummyKnockoutData(
    MetaData metaData, std::int32_t cycle, std::int32_t spot, const KnockoutData& knockout) {
  // `metaData` is a copy, so the caller's spot stays unchanged.
  metaData.spot = static_cast<std::int16_t>(spot);
  GhostDataRecorder recorder(metaData, cycle);
  // Time 0 is stored as minus `timestampOffset`. A playback of the same cycle adds the offset back
  // and gets 0 again.
  recorder.Knockout_Pos3_AnimId_Vel3(0, knockout);
  return recorder.Serialize();
}

}  // namespace Quennet::GhostData
