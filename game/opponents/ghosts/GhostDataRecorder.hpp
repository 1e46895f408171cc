#pragma once

#include "engine/scene/Ref.hpp"
#include "game/opponents/ghosts/EventType.hpp"
#include "game/opponents/ghosts/GhostDataForward.hpp"
#include "game/opponents/ghosts/MetaData.hpp"
#include "game/util/bytes/ByteData.hpp"

#include <vector>

namespace engine {
class Transform;
}

namespace Quennet::GhostData {

// Records a run. The stream contains: version (int8), number of events (int32), `MetaData`, the events (code, int32
// time stamp in microseconds, data) and a CRC-32 of all bytes before it. The run can only be read again if it ends with
// a knock-out.
class GhostDataRecorder {
public:
  static constexpr std::int8_t GHOST_DATA_VERSION = 2;

  GhostDataRecorder(const MetaData& metaData, std::int32_t cycle);
  GhostDataRecorder(GhostDataRecorder&&) = default;
  GhostDataRecorder& operator=(GhostDataRecorder&&) = default;

  MetaData metaData;  // may be changed until `Serialize` is called
  std::int32_t cycle;
  std::int32_t timestampOffset;  // microseconds, subtracted from every time stamp
  EventType lastEvent = EventType::None;
  engine::Vector3 lastSyncPos;               // the last recorded value of each axis
  engine::Ref<engine::Transform> transform;  // the runner's transform, to name it in error messages

  // --- the state that a playback knows after the events so far

  bool isInAir = false, isOnRamp = false, isChangingLane = false;
  float groundY = 0;                 // the height to which the runner sinks
  std::int32_t lastPlaceMicros = 0;  // time of the last event with the runner's position on foot

  // --- the events

  // `micros` is the time of the run clock. After a knock-out, events are rejected with an error.
  void MoveLeft(std::int32_t micros);
  void MoveLeft_PosX(std::int32_t micros, float x);
  void MoveRight(std::int32_t micros);
  void MoveRight_PosX(std::int32_t micros, float x);
  void Jump(std::int32_t micros);
  void Jump_PosY(std::int32_t micros, float y);
  void Slide(std::int32_t micros);
  void Slide_PosY(std::int32_t micros, float y);
  void SpeedUp_PosZ(std::int32_t micros, float z);
  void SpeedDown_PosZ(std::int32_t micros, float z);
  void SyncPosition_Pos3(std::int32_t micros, float x, float y, float z);
  void Knockout_Pos3_AnimId_Vel3(std::int32_t micros, const KnockoutData& data);
  void Land_PosY(std::int32_t micros, float y);
  void BeginRamp_RampData(std::int32_t micros, const RampData& data);
  void Drop_PosY(std::int32_t micros, float y);
  void Jump_ModifiedJump(std::int32_t micros, const ModifiedJump& data);
  void Roll_PosY(std::int32_t micros, float y);
  void Quickland(std::int32_t micros);
  void PermanentSpeedIncrease_PosZ(std::int32_t micros, float z);
  void WallRunTransitionOnWallLeft(std::int32_t micros);
  void WallRunTransitionOnWallRight(std::int32_t micros);
  void WallRunJump(std::int32_t micros);
  void ReviveLiftUp(std::int32_t micros);
  void ReviveLiftFall(std::int32_t micros);
  void ReviveLiftLand(std::int32_t micros);
  void FreeFall(std::int32_t micros);
  void LandingReady(std::int32_t micros);
  void RunningStateEvent(std::int32_t micros, std::int8_t phase);
  void ClimbStateEvent(std::int32_t micros, std::int8_t phase);
  void ClimbStateEvent_PosZ(std::int32_t micros, std::int8_t phase, float z);
  void JumpStateEvent_Pos(std::int32_t micros, std::int8_t phase, float x, float y, float z);
  void JumpStateEvent_Pos_Modifier(std::int32_t micros, std::int8_t phase, float x, float y, float z, float modifier);
  // Writes the code and the time stamp of an event. Returns false if the event is rejected.
  bool WriteEventAndTimestamp(EventType type, std::int32_t micros);

  bool hasEnded() const { return lastEvent == EventType::Knockout_Pos3_AnimId_Vel3; }
  // Ends the run of a runner who has reached the finish line, so that it can be read: records a knock-out without
  // motion, unless the run has already ended.
  void endAt(std::int32_t micros, const engine::Vector3& position);

  std::int32_t EventCount() const { return currentIndex; }
  // Returns a copy of the stream. Recording may continue afterwards.
  Bytes Serialize();
  // Returns the distance in metres from the start line of the first cycle to the start of the spot.
  float GetStartingOffsetZ() const;

  // Returns the run of an opponent who is knocked out at the start.
  static Bytes CreateDummyKnockoutData(MetaData, std::int32_t cycle, std::int32_t spot, const KnockoutData& knockout);
  // Creates a made-up run for tests, with at least `numEventsMin` and fewer than `numEventsMax` events. A negative
  // `spot` stands for a random one.
  static GhostDataRecorder CreateRandom(std::int32_t numEventsMin,
      std::int32_t numEventsMax,
      std::vector<EventType>& events,
      std::int32_t spot,
      std::int32_t cycle);

private:
  void standAt(float y);
  template <class Payload> bool record(EventType type, std::int32_t micros, const Payload& payload);

  ByteData byteData;
  std::int32_t currentIndex = 0;
};

}  // namespace Quennet::GhostData
