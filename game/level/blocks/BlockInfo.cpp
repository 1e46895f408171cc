/*
 * Derives answers about authored blocks and placements from their stored fields: positions, flag
 * bits, junctions, height change and mirroring. Nothing is cached, so an answer follows later
 * changes to the record. The two switches over `BlockType` overlap: a new junction that also
 * changes height needs a case in both.
 */
#include "game/level/blocks/BlockInfo.hpp"

#include "engine/base/Registration.hpp"
#include "game/level/LevelController.hpp"
#include "game/util/Tools.hpp"

ASSET(BlockInfo, engine::ConfigAsset);

engine::Vector3 LaneObjectPlacement::GetPosition() const {
  if (CustomPosition) return Position;
  return {LevelController::GetLaneXPos(Lane, 1), LevelController::GetLayerYPos(Layer), Position.z};
}

bool LaneObjectPlacement::CheckObstaclePropertFlag(ObstaclePropertFlags flag) const {
  return Tools::flagCheck(flags, flag);
}

void LaneObjectPlacement::SetObstaclePropertFlag(ObstaclePropertFlags flag, bool enable) {
  flags = enable ? Tools::flagSet(flags, flag) : Tools::flagClear(flags, flag);
}

bool BlockTemplate::IsJunction() const {
  switch (BlockType) {
    case ::BlockType::Junction_Right:
    case ::BlockType::Junction_Left:
    case ::BlockType::Junction_LeftAndRight:
    case ::BlockType::HighLane_Junction_Right:
    case ::BlockType::HighLane_Junction_Left:
    case ::BlockType::Junction_LowLane_Right:
    case ::BlockType::Junction_LowLane_Left: return true;
    default: return false;
  }
}

float BlockTemplate::GetHeightChange() const {
  // With a layer height of 0.5 m, a low-lane type gives -4 m and a high-lane type 4 m; other types
  // stay level.
  constexpr float layers = 8;
  switch (BlockType) {
    case ::BlockType::LowLaneEntrance:
    case ::BlockType::Junction_LowLane_Right:
    case ::BlockType::Junction_LowLane_Left: return LevelController::LayerHeight * -layers;
    case ::BlockType::HighLaneEntrance:
    case ::BlockType::HighLane_Junction_Right:
    case ::BlockType::HighLane_Junction_Left: return LevelController::LayerHeight * layers;
    default: return 0;
  }
}

void BlockTemplate::SetFlag(BlockFlags flag, bool value) {
  objectFlags = value ? Tools::flagSet(objectFlags, flag) : Tools::flagClear(objectFlags, flag);
}

bool BlockTemplate::GetFlag(BlockFlags flag) const { return Tools::flagCheck(objectFlags, flag); }

// A single exclusion is enough to forbid mirroring. `TransitionBlock` is written during the run,
// so it must be set before this is asked.
bool BlockTemplate::CanBeMirrored() const {
  return !TransitionBlock && BlockType != ::BlockType::FreeRunCheckpoint && BlockType != ::BlockType::Stunt &&
         !GetFlag(BlockFlags::ContainsSidewaysMoving) && !GetFlag(BlockFlags::DisableMirroring);
}
