#pragma once

#include "engine/content/Asset.hpp"
#include "game/meta/screens/road/RoadPlan.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

#include <vector>

class CurrencySpritesAsset;
class FrameSpriteAsset;
class GachaSpriteAsset;
class GadgetSpritesAsset;
class GiveThemeAsset;
class UiConfettiSystem;
class UiContent_VictoryRoadCell;
class VictoryRoadTierSpritesAsset;
namespace engine {
class Image;
class Label;
class LayoutGroup;
class Sprite;
}  // namespace engine

// The victory road with its races, rewards and leagues. Without arguments, the screen only shows the road. With any
// argument, the bar fills up with the trophies of the last race; then the screen saves them, pays the reward of the row
// that they reach, and leads home.
class UiCanvas_VictoryRoad : public GUIPanel {
public:
  void init(const PanelArgs& args, const LinkedLoads&) override;

  void Rebuild(std::int32_t points);
  void ToHome();
  // The trophies for the first row above `points`; at the end of the road, those for the last row.
  static std::int32_t GetToNext(std::int32_t points);

  // clang-format off
  FIELDS(heightStart, bigHeight, smallHeight, initialDelay, fillDuration, delay, bigRewardSizeDelta,
      mediumRewardSizeDelta, smallRewardSizeDelta, currencySpritesAsset, gachaSpriteAsset, gadgetSpritesAsset,
      giveThemeAsset, tierSpritesAsset, rewardGroupAsset, frameSpriteAsset, cellTemplate, backgroundTemplate,
      homeButton, rankImage, topFade, scrollViewRectT, contentLayoutGroup, bar, fill, likes, confettis)
  // clang-format on

private:
  void BuildCells(std::int32_t points);
  void BuildCell(const RoadPlan::Cell& planned);
  void InitCellMap(UiContent_VictoryRoadCell& cell, const RoadPlan::Cell& planned);
  void DoBigMapCell(UiContent_VictoryRoadCell& cell);
  void DoSmallMapCell(UiContent_VictoryRoadCell& cell);
  void showReward(UiContent_VictoryRoadCell& cell, const RewardGroup& reward) const;
  engine::Asset<engine::Sprite> pictureOf(const RewardGroup& reward) const;
  void BuildBackgrounds();
  void CreateBackground(std::size_t league, float y, float height);
  void SetBar(float points);
  float GetCenterOfTwoMapCells() const;
  void scrollToThePlayer(std::int32_t points);

  engine::Routine afterRace();
  void TryDoPassNext(float points);
  void TryResizeMaps(float points);
  void collect();

  float heightStart = 60;  // height of the filled bar at 0 trophies
  float bigHeight = 700, smallHeight = 200;
  float initialDelay = 0.5f, fillDuration = 1, delay = 2;  // seconds: before, while and after the bar fills
  engine::Vector2 bigRewardSizeDelta{256, 256}, mediumRewardSizeDelta{150, 150}, smallRewardSizeDelta{100, 100};
  engine::Asset<CurrencySpritesAsset> currencySpritesAsset;
  engine::Asset<GachaSpriteAsset> gachaSpriteAsset;
  engine::Asset<GadgetSpritesAsset> gadgetSpritesAsset;
  engine::Asset<GiveThemeAsset> giveThemeAsset;
  engine::Asset<VictoryRoadTierSpritesAsset> tierSpritesAsset;
  engine::Asset<RewardGroupAsset> rewardGroupAsset;
  engine::Asset<FrameSpriteAsset> frameSpriteAsset;
  engine::Ref<engine::SceneObject> cellTemplate, backgroundTemplate, homeButton;
  engine::Ref<engine::Image> rankImage;
  engine::Ref<engine::RectTransform> topFade, scrollViewRectT, bar, fill;
  engine::Ref<engine::LayoutGroup> contentLayoutGroup;
  engine::Ref<engine::Label> likes;  // shows the trophies
  std::vector<engine::Ref<UiConfettiSystem>> confettis;

  RoadPlan plan;
  engine::Ref<UiContent_VictoryRoadCell> cellWithBigMap, cellWithSmallMap;
  std::vector<engine::Ref<UiContent_VictoryRoadCell>> cells;  // from the bottom up
  std::int32_t trophies = 0;                                  // saved trophies when the screen opened
  std::int32_t toMove = 0;                                    // trophies won in the last race
  std::int32_t toNext = 0;
  bool isRewardCollected = false;  // the won trophies reach the next row
  bool isPassedNext = false;       // the bar has reached the next row
};
