#pragma once

#include "engine/base/Enum.hpp"

#include <array>
#include <cstdint>
#include <span>

// A stretch of one cell of the track that is all free or all blocked.
struct Slice {
  ENUM_IN_CLASS(FieldType, std::uint8_t, Good, Great, Ramp, Bad)
  ENUM_IN_CLASS(GroundType, std::uint8_t, Grounded, Air)
  ENUM_IN_CLASS(Change, std::uint8_t, None, Left, Right, Up, Down, Trigger)

  float StartPosZ = 0;
  float Distance = 0;
  FieldType MyFieldType{};
  GroundType MyGroundType{};
  Change ForceChange{};    // what ends it
  bool BuildDone = false;  // it grows no more

  float EndPosZ() const { return StartPosZ + Distance; }
};

// Where a ray enters and leaves what is in its way.
struct RaycastHitEntryExit {
  float EntryZ = 0, ExitZ = 0;
  Slice::Change ForceChange{};
};

// The slices of one cell, one after the other, in a ring.
struct LaneSlices {
  static constexpr std::int32_t MaxSlices = 50;

  std::int32_t Row = 0, Col = 0;
  std::array<Slice, MaxSlices> Slices;
  std::int32_t CountSlices = 0;
  std::int32_t SliceIndex = 0;  // of the open one, the last
  bool NeedReset = false;
  float CurrentPos = 0;  // the z up to which it is scanned
  float NearZ = 0;       // the start of the oldest slice
  float FarZ = 0;        // the end of the open one

  // One empty slice at NearZ.
  void Reset(Slice::FieldType fieldType, Slice::GroundType groundType);
  std::int32_t FirstSliceIndex() const { return (SliceIndex - CountSlices + 1 + MaxSlices) % MaxSlices; }
  // The index of the last slice that starts at or before this place, or -1.
  std::int32_t FindSlice(float worldPosZ) const;
  void GrowCurrentSlice(float endZ);
  // Closes the open slice, opens the next, and forgets those that end before `limitNearZ`.
  void EndSlice(Slice::FieldType next, float endPosZ, Slice::Change forceChange, float limitNearZ);
  // Takes in what a ray up to `endZ` has met, nearest first. Blockers no more than `minGap` apart become one.
  void AddScan(std::span<const RaycastHitEntryExit> blockers, float endZ, float minGap, float limitNearZ);
};
