/*
 * Records the free and blocked slices of a cell in a ring buffer and looks them up by z. `AddScan`
 * walks along the sorted blockers, stretches the open slice with `GrowCurrentSlice` and calls
 * `EndSlice` where free turns into blocked or back. `Reset` must run first, with `NearZ` already
 * set.
 */
#include "game/runner/paths/PathSlices.hpp"

#include <algorithm>

void LaneSlices::Reset(Slice::FieldType fieldType, Slice::GroundType groundType) {
  Slices.fill({.MyFieldType = fieldType, .MyGroundType = groundType});
  Slices[0].StartPosZ = CurrentPos = FarZ = NearZ;
  CountSlices = 1;
  SliceIndex = 0;
}

std::int32_t LaneSlices::FindSlice(float worldPosZ) const {
  constexpr std::int32_t shortRing = 11;
  const std::int32_t first = FirstSliceIndex();
  const auto startsAfter = [&](std::int32_t age) { return Slices[(first + age) % MaxSlices].StartPosZ > worldPosZ; };
  // A long ring has already dropped its first slices, so its oldest slice also stands for everything before it.
  if (CountSlices == 0 || (CountSlices <= shortRing && startsAfter(0))) return -1;
  std::int32_t low = 0;
  for (std::int32_t high = CountSlices - 1; low < high;) {
    // Rounding up makes `low = middle` advance. For starts 0, 10 and 25, z 12 tries 10, then 25,
    // and ends at 10.
    const std::int32_t middle = (low + high + 1) / 2;
    if (startsAfter(middle))
      high = middle - 1;
    else
      low = middle;
  }
  return (first + low) % MaxSlices;
}

void LaneSlices::GrowCurrentSlice(float endZ) {
  Slices[SliceIndex].Distance = endZ - Slices[SliceIndex].StartPosZ;
  FarZ = endZ;
}

void LaneSlices::EndSlice(Slice::FieldType next, float endPosZ, Slice::Change forceChange, float limitNearZ) {
  while (CountSlices >= 3 && Slices[FirstSliceIndex()].EndPosZ() < limitNearZ) --CountSlices;
  GrowCurrentSlice(endPosZ);
  Slices[SliceIndex].ForceChange = forceChange;
  Slices[SliceIndex].BuildDone = true;

  CountSlices = std::min(CountSlices + 1, MaxSlices);
  // In a full ring this is the slot of the oldest slice, which is overwritten.
  SliceIndex = (SliceIndex + 1) % MaxSlices;
  Slices[SliceIndex] = {.StartPosZ = endPosZ, .MyFieldType = next, .MyGroundType = Slices[SliceIndex].MyGroundType};
  NearZ = Slices[FirstSliceIndex()].StartPosZ;
}

void LaneSlices::AddScan(std::span<const RaycastHitEntryExit> blockers, float endZ, float minGap, float limitNearZ) {
  constexpr float touching = 0.01f;
  const auto isFree = [&] { return Slices[SliceIndex].MyFieldType == Slice::FieldType::Good; };
  // The open slice is blocked up to `FarZ`. This may lie beyond the end of the last ray, because a ray does not hit a
  // collider in which it starts.
  Slice::Change lastChange{};
  bool justBlocked = false;
  for (const RaycastHitEntryExit& blocker : blockers) {
    // With a free slice from 0, blockers 10 to 12 and 12.5 to 14, a `minGap` of 1 and a ray up to
    // 50, the result is free to 10, blocked to 14 and free to 50.
    if (!isFree() && blocker.EntryZ - FarZ > (justBlocked ? minGap : touching))
      EndSlice(Slice::FieldType::Good, FarZ, lastChange, limitNearZ);
    if (isFree()) EndSlice(Slice::FieldType::Bad, blocker.EntryZ, blocker.ForceChange, limitNearZ);
    GrowCurrentSlice(std::max(FarZ, blocker.ExitZ));
    lastChange = blocker.ForceChange;
    justBlocked = true;
  }
  if (!isFree() && FarZ < endZ - touching) EndSlice(Slice::FieldType::Good, FarZ, lastChange, limitNearZ);
  GrowCurrentSlice(std::max(FarZ, endZ));
}
