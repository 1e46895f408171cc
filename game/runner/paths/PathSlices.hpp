#pragma once

#include "engine/base/Enum.hpp"

#include <array>
#include <cstdint>
#include <span>

// A part of one cell of the track that is either completely free or completely blocked.
struct Slice {
  ENUM_IN_CLASS(FieldType, std::uint8_t, Good, Great, Ramp, Bad)
  ENUM_IN_CLASS(GroundType, std::uint8_t, Grounded, Air)
  ENUM_IN_CLASS(Change, std::uint8_t, None, Left, Right, Up, Down, Trigger)

  float StartPosZ = 0;
  float Distance = 0;
  FieldType MyFieldType{};
  GroundType MyGroundType{};
  Change ForceChange{};    // the reason for its end
  bool BuildDone = false;  // the slice is closed and does not grow any more

  float EndPosZ() const { return StartPosZ + Distance; }
};

// The points where a ray enters and leaves an object in its way.
struct RaycastHitEntryExit {
  float EntryZ = 0, ExitZ = 0;
  Slice::Change ForceChange{};
};

// The successive slices of one cell, in a ring buffer.
struct LaneSlices {
  static constexpr std::int32_t MaxSlices = 50;

  std::int32_t Row = 0, Col = 0;
  std::array<Slice, MaxSlices> Slices;
  std::int32_t CountSlices = 0;
  std::int32_t SliceIndex = 0;  // index of the open slice, which is the last one
  bool NeedReset = false;
  float CurrentPos = 0;  // z up to which the cell is scanned
  float NearZ = 0;       // start of the oldest slice
  float FarZ = 0;        // end of the open slice

  // Starts with one empty slice at `NearZ`.
  void Reset(Slice::FieldType fieldType, Slice::GroundType groundType);
  std::int32_t FirstSliceIndex() const { return (SliceIndex - CountSlices + 1 + MaxSlices) % MaxSlices; }
  // Returns the index of the last slice that starts at or before `worldPosZ`, or -1.
  std::int32_t FindSlice(float worldPosZ) const;
  void GrowCurrentSlice(float endZ);
  // Closes the open slice, opens the next one, and removes slices that end before `limitNearZ`.
  void EndSlice(Slice::FieldType next, float endPosZ, Slice::Change forceChange, float limitNearZ);
  // Adds the blockers that a ray up to `endZ` has hit, the nearest first. Blockers with a gap of at most `minGap` are
  // joined.
  void AddScan(std::span<const RaycastHitEntryExit> blockers, float endZ, float minGap, float limitNearZ);
};
