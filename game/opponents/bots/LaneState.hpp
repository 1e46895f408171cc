#pragma once

#include "engine/scene/Ref.hpp"

#include <cmath>
#include <cstdint>
#include <limits>

namespace engine {
class Collider;
}

// Flags for what a bot has seen in a lane and for the actions that it plans there.
namespace LaneStateFlags {
enum : std::int32_t {
  OutOfBounds = 1,
  Empty = 2,
  Ramp = 4,
  Hole = 8,
  Jump = 16,
  Slide = 32,
  OnHighGround = 64,
  IsBad = 128,
  Trampoline = 256,
  QuicklandCantReachObstacle = 512,
  QuicklandToTopOfObstacle = 1024,
  LandToTopOfObstacle = 2048,
  RunningCanReachObstacle = 4096,
  TryWallrun = 8192,
  Floor = 16384,
  CanReachFrontWall = 32768,
  Opening = 65536,
  All = std::numeric_limits<std::int32_t>::max(),
};
}

// The result of checking one lane.
struct LaneState {
  static constexpr std::int32_t noLane = 127;

  LaneState() = default;
  LaneState(std::int32_t flags_, std::int32_t lane_ = noLane) : lane(lane_), flags(flags_) {}

  std::int32_t lane = noLane;
  std::int32_t flags = 0;  // LaneStateFlags
  float obstacleY = std::numeric_limits<float>::quiet_NaN();
  float obstacleFrontZ = -std::numeric_limits<float>::infinity();
  float obstacleTopY = std::numeric_limits<float>::quiet_NaN();
  engine::Ref<engine::Collider> collider;

  bool CheckFlag(std::int32_t all) const { return (flags & all) == all; }
  bool CheckFlagAny(std::int32_t any) const { return (flags & any) != 0; }
  void EnableFlag(std::int32_t bits) { flags |= bits; }
  void ClearFlag(std::int32_t bits) { flags &= ~bits; }
  void SetFlag(std::int32_t bits, bool enable) { enable ? EnableFlag(bits) : ClearFlag(bits); }

  // Stores `z` if this obstacle is the nearest one so far. Otherwise returns false and changes nothing.
  bool TrySetObstacleZ(float z) { return takeFront(z, z <= obstacleFrontZ); }
  // Does the same, but also replaces the stored distance if the lane has one of the flags `canOverrideFlags`. An
  // obstacle at the same distance does not count as nearer.
  bool TrySetObstacleZIgnoreState(float z, std::int32_t canOverrideFlags) {
    return takeFront(z, z < obstacleFrontZ || CheckFlagAny(canOverrideFlags));
  }

private:
  bool takeFront(float z, bool wins) {
    if (!wins && !std::isinf(obstacleFrontZ)) return false;
    obstacleFrontZ = z;
    return true;
  }
};

// The results for a bot's lane and its neighbours.
struct LaneStates {
  std::int32_t currentLane = 0;
  LaneState left, straight, right;
  LaneState invalid;  // returned for all other lanes

  // Marks all three lanes as empty, or as out of bounds if the track does not have them.
  void Reset(std::int32_t lane);
  LaneState& GetLane(std::int32_t lane);
  bool AnyLaneHasFlag(std::int32_t all) const {
    return left.CheckFlag(all) || straight.CheckFlag(all) || right.CheckFlag(all);
  }
};
