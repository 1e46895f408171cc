/*
 * Casts rays along the track, one stretch at a time, and turns the hits into free and blocked
 * slices for each cell of a grid of heights and lanes. `onFrame` spends the elapsed time on calls
 * of `TryStep`, which scans part of one cell, converts the hits with `SortRaycastHits` and hands
 * them to `LaneSlices::AddScan`. A cell may not be scanned further than the one below it, so rows
 * are visited from the bottom up. A reset only marks the cells, and `TryStep` clears each one when
 * it next reaches it. The list of blockers is shared by the scans and refilled for each.
 */
#include "game/runner/paths/PathSliceBuilder.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/core/Log.hpp"
#include "game/level/LevelController.hpp"
#include "game/level/objects/LevelTrigger.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/MovementController.hpp"
#include "game/util/bytes/DataUtils.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "game/util/maths/VectorExtensions.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <algorithm>
#include <cmath>
#include <optional>

using engine::Vector3;

COMPONENT(PathSliceBuilder, engine::Behaviour);

namespace {

void reportScan(const std::string& text) { Log::WriteError("PathSliceBuilder - " + text); }

// Returns nullopt if the object does not block the way.
std::optional<RaycastHitEntryExit> blockerOf(const engine::RayHit& hit) {
  constexpr float rampLengthPerThickness = 2 * 1.41f;
  const float entry = hit.point.z;
  const std::int32_t layer = hit.collider->object().layer();
  const auto box = hit.collider->getComponent<engine::BoxCollider>();
  const Vector3 size = box ? box->size() : hit.collider->bounds().size();
  // The length of a ramp is derived from its thinnest side: a box of 3 by 0.5 by 4 that is hit at
  // z 10 blocks the way up to 10 + 2.82 * 0.5 = 11.41.
  if (layer == Gval::layer_Ramp)
    return {{entry, entry + rampLengthPerThickness * std::min({size.x, size.y, size.z}), Slice::Change::Up}};
  // In world coordinates, because pieces of different lengths may use the same scaled box.
  const float exit = hit.collider->bounds().max.z;
  if (layer == Gval::layer_Obstacle) return {{entry, exit, Slice::Change::None}};
  if (layer != Gval::layer_Trigger) {
    engine::Transform& place = hit.collider->transform();
    reportScan("Unhandled layer " + std::to_string(layer) + " path " + Tools::getFullPath(engine::Ref(&place)) +
               " pos " + Vector3Extensions::ToStringFull(place.position()));
    // An unknown layer still blocks one metre, so that the cell does not count as free there.
    return {{entry, entry + 1, Slice::Change::None}};
  }
  const auto trigger = hit.collider->getComponent<LevelTrigger>();
  if (trigger && trigger->sliceBuilderIgnore) return std::nullopt;
  return {{entry, exit, Slice::Change::Trigger}};
}

}  // namespace

void PathSliceBuilder::onCreate() {
  Instance = this;
  ListEntryExit.reserve(maxHits);
}

void PathSliceBuilder::onStart() {
  const LevelController& level = *LevelController::instance;
  if (level.MainCamera) FollowTargetZ = level.MainCamera->transform();
  ResetToNewYHeightAndZPos(level.CurrentGroundY, FollowTargetZ ? FollowTargetZ->position().z : 0);
}

void PathSliceBuilder::ResetToNewYHeight(float posY) {
  YOffset = posY;
  CurrentRow = CurrentCol = noSliceBelowErrorPrinted = 0;
  somethingDone = false;
  for (auto& row : MyLaneSlices)
    for (LaneSlices& cell : row) {
      // The old slices stay in place until `InitSlices` runs, and `NeedReset` marks them as stale.
      // `CurrentPos` must change at once, because the cell above takes it as its limit.
      cell.CurrentPos = cell.NearZ = LimitNearZ;
      cell.NeedReset = true;
    }
}

void PathSliceBuilder::ResetToNewYHeightAndZPos(float posY, float posZ) {
  // Must come first, because the reset copies `LimitNearZ` into the cells.
  LimitNearZ = posZ;
  ResetToNewYHeight(posY);
}

float PathSliceBuilder::LimitFarZ() const { return LevelController::instance->zPosFarActivated - 40; }

// --- scanning

void PathSliceBuilder::onFrame() {
  constexpr float stepsPerSecond = 30;
  // An infinite delay stays infinite when the frame time is subtracted, so the scan waits until
  // another value is set.
  if (DelaySeconds > 0) {
    DelaySeconds -= engine::Time::frameTime();
    return;
  }
  const auto player = LevelController::instance->MainCharacterController_;
  const float speedFactor = player ? player->ActiveController->SpeedModifiedMult() : 1;
  // Up to normal speed, 30 steps a second visit the 15 cells twice; at double speed, 60 steps
  // visit them four times.
  const float interval = 1 / (stepsPerSecond * std::max(1.0f, speedFactor));
  for (DeltaTimeAccumulated += engine::Time::frameTime(); DeltaTimeAccumulated >= interval;) {
    DeltaTimeAccumulated -= interval;
    somethingDone |= TryStep(CurrentRow, CurrentCol);
    // Until a scan succeeds after a reset, the same cell is tried again, so the sweep begins with
    // row 0 of the left lane.
    if (somethingDone) moveToNextCell();
  }
}

void PathSliceBuilder::moveToNextCell() {
  if (++CurrentRow < CountRows) return;
  CurrentRow = 0;
  if (++CurrentCol < CountCols) return;
  CurrentCol = 0;
  // NaN means that there is no override. The limit moves here after a whole sweep, not between its
  // cells.
  if (!std::isnan(FollowTargetZOverride))
    LimitNearZ = FollowTargetZOverride;
  else if (FollowTargetZ)
    LimitNearZ = FollowTargetZ->position().z;
}

void PathSliceBuilder::DoStep() {
  for (std::int32_t row = 0; row < CountRows; ++row)
    for (std::int32_t col = 0; col < CountCols; ++col)
      if ((UseOnlyRow == -1 || UseOnlyRow == row) && (UseOnlyCol == -1 || UseOnlyCol == col)) TryStep(row, col);
}

bool PathSliceBuilder::TryStep(std::int32_t row, std::int32_t col) {
  constexpr float shortestRay = 10;
  LaneSlices& cell = MyLaneSlices.at(row).at(col);
  if (std::exchange(cell.NeedReset, false)) InitSlices(row, col);
  const float startZ = cell.CurrentPos;
  const LaneSlices* const below = row > 0 ? &MyLaneSlices[row - 1][col] : nullptr;
  // With the cell below scanned to 130, a far limit of 150 and a start at 100, 30 metres are
  // available. Right after a reset both cells stand at the same z, which leaves 0 and makes the
  // upper one wait.
  const float distanceAvailable = (below ? std::min(LimitFarZ(), below->CurrentPos) : LimitFarZ()) - startZ;
  if (distanceAvailable < shortestRay) return false;
  if (below && below->FindSlice(startZ) < 0) {
    if (noSliceBelowErrorPrinted++ < 2)
      reportScan("No slice below. posZ " + std::to_string(startZ) + " posY " + DataUtils::floatToString(YOffset, 1) +
                 " row " + std::to_string(row) + " col " + std::to_string(col));
    return false;
  }

  const float length = std::min(distanceAvailable, RayDistance);
  const Vector3 origin(laneInfo(row, col).Offset + engine::Vector2(0, YOffset), startZ);
  std::array<engine::RayHit, maxHits> hits;
  const auto count = static_cast<std::size_t>(engine::Physics::rayCastAll(
      origin, Vector3::forward, length, Gval::LayerMask_Ground | Gval::LayerMask_Trigger, hits));
  // A full array may mean that further hits did not fit.
  if (count == maxHits)
    reportScan("RaycastResults array not big enough. Start pos " + Vector3Extensions::ToStringFull(origin));
  SortRaycastHits({hits.data(), count});
  cell.AddScan(ListEntryExit, startZ + length, MinSpaceForGoodSlice, LimitNearZ);
  cell.CurrentPos += length;
  return true;
}

void PathSliceBuilder::InitSlices(std::int32_t row, std::int32_t col) {
  LaneSlices& cell = MyLaneSlices[row][col];
  cell.Row = row;
  cell.Col = col;
  cell.Reset(laneInfo(row, col).DefaultFieldType, laneInfo(row, col).DefaultGroundType);
}

void PathSliceBuilder::SortRaycastHits(std::span<const engine::RayHit> hits) {
  ListEntryExit.clear();
  for (const engine::RayHit& hit : hits)
    if (const auto blocker = blockerOf(hit)) ListEntryExit.push_back(*blocker);
  // `AddScan` needs the nearest blocker first.
  std::ranges::sort(ListEntryExit, {}, &RaycastHitEntryExit::EntryZ);
}

// --- conversion between cells and positions

const PathSliceBuilder::LaneInfo& PathSliceBuilder::laneInfo(std::int32_t row, std::int32_t col) const {
  return LaneInfos.at(Array2dTo1d(row, col, CountCols));
}

void PathSliceBuilder::GetRowColFromWorldPos(const Vector3& worldPos, std::int32_t& row, std::int32_t& col) const {
  const float halfLane = LevelController::LaneWidth / 2;
  col = worldPos.x < -halfLane ? 0 : worldPos.x > halfLane ? 2 : 1;
  // Picks the lowest row whose ray runs above the position. If there is none, row 1 is used.
  for (row = 0; row < CountRows; ++row)
    if (laneInfo(row, 0).Offset.y + LevelController::GetGroundYPos() > worldPos.y) return;
  row = 1;
}

Vector3 PathSliceBuilder::WorldPositionFromRowCol(std::int32_t row, std::int32_t col, float z) {
  // Rows 0 to 2 share the height of one layer; row 3 gives two layers and row 4 three.
  const auto layers = static_cast<float>(std::max(1, row - 1));
  return {static_cast<float>(col - 1) * LevelController::LaneWidth,
      LevelController::GetGroundYPos() + layers * LevelController::LayerHeight,
      z};
}
