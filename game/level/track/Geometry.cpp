// Positions of lanes and layers.

#include "game/framework/core/Log.hpp"
#include "game/level/LevelController.hpp"

#include <algorithm>
#include <cmath>

float LevelController::GetLaneXPos(std::int32_t lane, std::uint8_t objectWidth) {
  const float middle = LaneWidth * static_cast<float>(lane);
  switch (objectWidth) {
    case 0:
    case 1: return middle;
    // A two-lane object lies halfway between the middle lane and an outer one, and lane 0 counts
    // as the positive side. With LaneWidth 2, lanes 0 and 1 give 1, and lane -1 gives -1.
    case 2: return (lane == 0 ? LaneWidth : middle) / 2;
    case 3:
    case 5: return 0;
    default: Log::WriteError("Invalid objectWidth: " + std::to_string(objectWidth)); return 0;
  }
}

std::int32_t LevelController::GetClosestLane(float xPosition) {
  const double lane = engine::roundHalfToEven(static_cast<double>(xPosition / LaneWidth));
  // Limited before the conversion to an integer, because a recorded run may contain any position.
  if (std::isnan(lane)) return MinLane();
  // The clamp alone would let NaN through, so NaN is handled before it. Ties go to the even lane:
  // 0.5 lanes become lane 0.
  return static_cast<std::int32_t>(std::clamp<double>(lane, MinLane(), MaxLane()));
}

LAYER LevelController::GetLayer(float yPos) {
  return static_cast<LAYER>(engine::toInt32((yPos - GetGroundYPos()) / LayerHeight + 0.5f));
}

float LevelController::GetObjectYPos(LAYER layer) {
  if (layer == LAYER::B3) return -3 * LayerHeight;
  return layer <= LAYER::H12 ? LayerHeight * static_cast<float>(layer) : 0;
}

float LevelController::GetLayerYFloor(float y, std::int32_t multiplier) {
  const float step = LayerHeight * static_cast<float>(multiplier);
  // The 0.1 lifts heights just below a border to the upper layer. With step 3, a y of 5.8 gives 6,
  // and 5.6 gives 3.
  return std::floor(y / step + 0.1f) * step;
}

float LevelController::GetLayerYCeil(float y, std::int32_t multiplier) {
  // The result is one step above the floor even if y lies exactly on a layer: with step 3, a y of
  // 6 gives 9.
  return GetLayerYFloor(y, multiplier) + LayerHeight * static_cast<float>(multiplier);
}

std::int32_t LevelController::GetUniqueLayer(std::int32_t index) {
  // Indexes 0 to 11 become layers -5 to 6.
  if (index >= 0 && index <= 11) return index - 5;
  Log::WriteError("Unhandled layer index");
  return 5;
}

LAYER LevelController::ConvertOldLayerToNew(LAYER layer) {
  using enum LAYER;
  static constexpr struct {
    LAYER from, to;
    const char* forced;  // log text for layers whose heights do not match exactly
  } conversions[] = {
      {H3, B3, "-8 to -3"},
      {H4, H8, nullptr},
      {H5, H4, nullptr},
      {H6, H5, nullptr},
      {H7, H3, "6.5 to 6.525"},
      {H8, H4, "9 to 8.5"},
      {H9, H3, nullptr},
      {H10, H6, "13.075 to 13.05"},
      {H11, H8, "18.025 to 17.4"},
  };
  for (const auto& conversion : conversions) {
    if (conversion.from != layer) continue;
    if (conversion.forced) Log::WriteDebug(std::string("Force converted ") + conversion.forced);
    // Only one conversion is applied. H5 becomes H4 and is not converted on to H8.
    return conversion.to;
  }
  return layer;
}
