#pragma once

#include "engine/physics/Physics.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/runner/paths/PathSlices.hpp"

#include <limits>
#include <vector>

// A grid of the free space ahead of the player, with five heights and three lanes. It is scanned with one ray at a
// time, and is never started in a multiplayer race.
class PathSliceBuilder : public engine::Behaviour {
public:
  using FieldType = Slice::FieldType;
  using GroundType = Slice::GroundType;
  using ForceChange = Slice::Change;

  struct LaneInfo {
    engine::Vector2 Offset;  // position of the cell's ray; y is relative to `YOffset`
    std::uint8_t Row = 0, Col = 0;
    FieldType DefaultFieldType{};
    GroundType DefaultGroundType{};
    FIELDS(Offset, Row, Col, DefaultFieldType, DefaultGroundType)
  };

  static constexpr std::int32_t CountRows = 5, CountCols = 3;
  static inline engine::Ref<PathSliceBuilder> Instance;

  engine::Ref<engine::Transform> FollowTargetZ;  // slices behind this object are removed
  float FollowTargetZOverride = std::numeric_limits<float>::quiet_NaN();
  float LimitNearZ = 0;
  float MaxDistanceAfterTarget = 100;  // the level starts the scan when it has built the track up to this z
  float RayDistance = 50;
  float YOffset = 0;
  float MinSpaceForGoodSlice = 1;
  std::int32_t UseOnlyRow = -1, UseOnlyCol = -1;                // limits `DoStep` to this cell; -1: no limit
  std::vector<LaneInfo> LaneInfos;                              // ordered by row
  float DelaySeconds = std::numeric_limits<float>::infinity();  // seconds until the scan starts; infinite: not started
  std::array<std::array<LaneSlices, CountCols>, CountRows> MyLaneSlices;

  // Restarts every cell at `LimitNearZ`.
  void ResetToNewYHeight(float posY);
  void ResetToNewYHeightAndZPos(float posY, float posZ);
  // Returns the z up to which the scan may go.
  float LimitFarZ() const;
  // Scans the next part of a cell. Returns false if there is too little room to continue.
  bool TryStep(std::int32_t row, std::int32_t col);
  // Calls `TryStep` for all cells.
  void DoStep();

  void GetRowColFromWorldPos(const engine::Vector3& worldPos, std::int32_t& row, std::int32_t& col) const;
  static engine::Vector3 WorldPositionFromRowCol(std::int32_t row, std::int32_t col, float z);
  static std::int32_t Array2dTo1d(std::int32_t row, std::int32_t col, std::int32_t width) { return row * width + col; }
  static void Array1dTo2d(std::int32_t index, std::int32_t width, std::int32_t& row, std::int32_t& col) {
    row = index / width;
    col = index % width;
  }

  void onCreate() override;
  void onStart() override;
  void onFrame() override;

  FIELDS(FollowTargetZ, MaxDistanceAfterTarget, RayDistance, MinSpaceForGoodSlice, UseOnlyRow, UseOnlyCol, LaneInfos)

private:
  static constexpr std::size_t maxHits = 20;

  const LaneInfo& laneInfo(std::int32_t row, std::int32_t col) const;
  void InitSlices(std::int32_t row, std::int32_t col);
  void SortRaycastHits(std::span<const engine::RayHit> hits);
  void moveToNextCell();

  std::vector<RaycastHitEntryExit> ListEntryExit;
  std::int32_t noSliceBelowErrorPrinted = 0;
  std::int32_t CurrentRow = 0, CurrentCol = 0;
  float DeltaTimeAccumulated = 0;
  bool somethingDone = false;  // true if a part was scanned since the last reset
};
