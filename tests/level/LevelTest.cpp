#include "game/level/LevelController.hpp"
#include "game/level/objects/LaneObjectInfoAsset.hpp"
#include "game/level/track/SiteTemplate.hpp"

#include <gtest/gtest.h>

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

TEST(LaneObjectInfoAsset, KnowsOnlyTypesWithARow) {
  const auto asset = engine::createAsset<LaneObjectInfoAsset>();
  asset->infos = {{},
      {LaneObjectType::Collectable_Coin, LaneObjectAssetType::Collectable, false},
      {LaneObjectType::Collectable_PowerUp, LaneObjectAssetType::Collectable, true},
      {LaneObjectType::Collectable_DoubleCoins, LaneObjectAssetType::Obstacle, true}};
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

TEST(SiteTemplate, NumbersItsBlocks) {
  const auto site = engine::createAsset<SiteTemplate>();
  site->LevelBlockInfo = engine::createAsset<BlockInfo>();
  site->TransitionBlocks = engine::createAsset<BlockInfo>();
  site->LevelBlockInfo->Blocks.resize(3);
  site->LevelBlockInfo->Blocks[2].UsedInGame = true;
  site->TransitionBlocks->Blocks.resize(2);
  site->TransitionBlocks->Blocks[1].UsedInGame = true;
  site->CategorizeBlocks();
  EXPECT_EQ(site->AllLevelBlockIndexes, std::vector<std::uint8_t>{2});
  EXPECT_EQ(site->AllTransitionBlockIndexes, std::vector<std::uint8_t>{1});
  EXPECT_EQ(site->LevelBlockInfo->Blocks[2].MyIndex, 2);
  EXPECT_EQ(site->TransitionBlocks->Blocks[1].MyIndex, -2);
}
