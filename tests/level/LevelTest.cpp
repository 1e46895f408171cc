/*
 * Checks the level's arithmetic for lanes, layers and random numbers, and the table of lane object
 * types. Most of it goes through static functions of LevelController that read static sizes and,
 * in some tests, the level that was created before. Those tests therefore set the sizes and the
 * level first.
 */
#include "game/level/LevelController.hpp"
#include "game/level/objects/LaneObjectInfoAsset.hpp"
#include "tests/support/StandIns.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

#include <set>

// Width 0 counts like one lane: lane -2 gives -2 * 2 = -4. Two lanes are centred half a lane
// further right, so lane -1 gives -2 + 1 = -1. The widths from three up give 0, whatever the lane.
TEST(LevelController, PlacesObjectsByLaneAndWidth) {
  LevelController::LaneWidth = 2;
  const struct {
    int lane;
    std::uint8_t width;
    float x;
  } cases[] = {{1, 0, 2}, {-2, 1, -4}, {0, 2, 1}, {-1, 2, -1}, {2, 3, 0}, {1, 5, 0}, {1, 4, 0}};
  for (const auto& c : cases)
    EXPECT_EQ(LevelController::GetLaneXPos(c.lane, c.width), c.x) << c.lane << " " << +c.width;
}

TEST(LevelController, SnapsPlacesToLanesAndLayers) {
  TestWorld world;
  const auto level = engine::SceneObject::create("Level")->addComponent<IdleLevel>();
  LevelController::LaneWidth = LevelController::LayerHeight = 2;
  level->CurrentLaneCount = 5;
  level->CurrentGroundY = 10;
  // Five lanes run from -2 to 2. Halves go to the even lane: 1 / 2 = 0.5 becomes 0 and 3 / 2 = 1.5
  // becomes 2. Huge values end at the border, and NaN at the lowest lane.
  const std::pair<float, int> lanes[] = {{1, 0}, {3, 2}, {-5, -2}, {1e30f, 2}, {std::nanf(""), -2}};
  for (const auto& [x, lane] : lanes) EXPECT_EQ(LevelController::GetClosestLane(x), lane) << x;
  // Heights count from the ground at 10: 4.8 / 2 = 2.4 is layer 2, and 5.2 / 2 = 2.6 rounds to 3,
  // which lies at 16.
  EXPECT_EQ(LevelController::GetLayer(14.8f), LAYER::H2);
  EXPECT_EQ(LevelController::GetLayerYPos(15.2f), 16);
  EXPECT_EQ(LevelController::GetLayerYPos(LAYER::B3), 4);
  EXPECT_EQ(LevelController::GetLayerYFloor(1.9f, 1), 2);
}

TEST(LevelController, DrawsWithinBothBoundsFromSeparateStreams) {
  TestWorld world;
  engine::SceneObject::create("Level")->addComponent<IdleLevel>();
  std::set<int> numbers, lanes;
  for (int i = 0; i < 100; ++i) {
    // The bounds are given the wrong way round on purpose, and both ends have to turn up.
    numbers.insert(LevelController::RandomInt(7, 3, 0));
    lanes.insert(engine::toInt(LevelController::GetRandomLane(0)));
  }
  EXPECT_EQ(numbers, (std::set{3, 4, 5, 6, 7}));
  EXPECT_EQ(lanes, (std::set{-1, 0, 1}));
  // The generator's first two numbers are 3499211612 and 581869302.
  EXPECT_EQ(LevelController::RandomInt(0, 0, 1), 0);
  // The draw from a range of one value has used up the first number, so this takes the second:
  // 581869302 & 255 is 246. The draws from stream 0 have not moved stream 1.
  EXPECT_EQ(LevelController::RandomInt(0, 255, 1), 581869302 & 255);
}

TEST(LaneObjectInfoAsset, KnowsOnlyTypesWithARow) {
  const auto asset = engine::createAsset<LaneObjectInfoAsset>();
  asset->infos = {{},
      {LaneObjectType::Collectable_Coin, LaneObjectAssetType::Collectable, false},
      {LaneObjectType::Collectable_PowerUp, LaneObjectAssetType::Collectable, true},
      {LaneObjectType::Collectable_DoubleCoins, LaneObjectAssetType::Obstacle, true}};
  // The types are plain numbers so that -1 and 4, which have no row, can be asked for. Row 3 has
  // the power-up flag but is an obstacle, so it is no power-up.
  const struct {
    int type;
    LaneObjectAssetType kind;
    bool powerUp;
  } cases[] = {{-1, LaneObjectAssetType::None, false},
      {1, LaneObjectAssetType::Collectable, false},
      {2, LaneObjectAssetType::Collectable, true},
      {3, LaneObjectAssetType::Obstacle, false},
      {4, LaneObjectAssetType::None, false}};
  for (const auto& c : cases) {
    const auto type = static_cast<LaneObjectType>(c.type);
    EXPECT_EQ(asset->GetLaneObjectAssetType(type), c.kind) << c.type;
    EXPECT_EQ(asset->IsLaneObjectPowerUp(type), c.powerUp) << c.type;
  }
}
