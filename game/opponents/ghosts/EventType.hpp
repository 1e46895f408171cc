#pragma once

#include "engine/base/Enum.hpp"
#include "engine/base/Math.hpp"

#include <cstdint>
#include <string>

// The contents of a recorded run: the codes of its events, and the data that some events contain.
namespace Quennet::GhostData {

// clang-format off
// Recorded runs store the numbers. The part of a name after the underscore describes the event's data.
ENUM(EventType, std::uint8_t,
     None, MoveLeft, MoveLeft_PosX, MoveRight, MoveRight_PosX, Jump, Jump_PosY, Slide, Slide_PosY, SpeedUp_PosZ,
     SpeedDown_PosZ, SyncPosition_Pos3, Knockout_Pos3_AnimId_Vel3, Land_PosY, BeginRamp_RampData, Drop_PosY,
     Jump_ModifiedJump, Roll_PosY, Quickland, PermanentSpeedIncrease_PosZ, WallRun_Pos3, WallRun_TransitionOnWallLeft,
     WallRun_TransitionOnWallRight, WallRun_Jump, Revive_LiftUp, Revive_Lift_Fall, Revive_Lift_Land, FreeFall,
     Landing_Ready, RunningStateEvent, ClimbStateEvent_PosZ, ClimbStateEvent, JumpStateEvent_Pos,
     JumpStateModifierEvent, MAX = 40)
// clang-format on

struct KnockoutData {
  static constexpr std::int32_t Size = 25;
  engine::Vector3 pos{};
  std::uint8_t animationId = 0;  // a value of `CollisionAnimType`
  engine::Vector3 velocity{};
  void format(auto& io) { io(pos, animationId, velocity); }
  std::string ToString() const;
};

struct RampData {
  static constexpr std::int32_t Size = 16;
  engine::Vector3 pos{};
  float angle = 0;  // radians
  void format(auto& io) { io(pos, angle); }
  std::string ToString() const;
};

struct ModifiedJump {
  static constexpr std::int32_t Size = 16;
  engine::Vector3 pos{};
  float modifier = 0;
  void format(auto& io) { io(pos, modifier); }
  std::string ToString() const;
};

// In the next three structs, `internalEvent` is an `InternalStatePhase` of the runner's state.
struct ClimbData {
  static constexpr std::int32_t Size = 5;
  std::int8_t internalEvent = 0;
  float posZ = 0;
  void format(auto& io) { io(internalEvent, posZ); }
  std::string ToString() const;
};

struct JumpStateEventData {
  static constexpr std::int32_t Size = 13;
  std::int8_t internalEvent = 0;
  engine::Vector3 pos{};
  void format(auto& io) { io(internalEvent, pos); }
  std::string ToString() const;
};

struct JumpStateModifierData {
  static constexpr std::int32_t Size = 17;
  std::int8_t internalEvent = 0;
  engine::Vector3 pos{};
  float modifier = 0;
  void format(auto& io) { io(internalEvent, pos, modifier); }
  std::string ToString() const;
};

// Returns the number of data bytes that follow an event's code and time stamp.
std::int32_t eventDataLengths(EventType type);

}  // namespace Quennet::GhostData
