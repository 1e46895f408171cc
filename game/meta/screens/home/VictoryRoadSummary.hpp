#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"

#include <string>

class CurrencySpritesAsset;
class GachaSpriteAsset;
class GadgetSpritesAsset;
class RewardGroupAsset;
class VictoryRoadTierSpritesAsset;
namespace engine {
class Image;
class Label;
class Slider;
}  // namespace engine

// A summary of the victory road: trophies, league, and the progress towards the next reward.
class VictoryRoadSummary : public engine::Behaviour {
public:
  struct Standing {
    std::int32_t trophies = 0;
    std::int32_t trophiesRangeMin = 0;  // trophies for the last reward reached
    std::int32_t trophiesRangeMax = 0;  // trophies for the next reward
    std::string rewardID;               // group of the next reward; empty at the end of the road
    std::int32_t racesUnlocked = 0;     // number of races reached on the road
    std::int32_t raceIndex = 0;         // index of the last race reached, in the race list
  };

  static Standing CurrentStanding();
  void Show(const Standing& standing);

  void onStart() override { Show(CurrentStanding()); }

  FIELDS(victoryRoadTierSpritesAsset,
      currencySpritesAsset,
      gachaSpriteAsset,
      gadgetSpritesAsset,
      rewardGroupAsset,
      trophiesText,
      rankIcon,
      rewardIcon,
      trophiesBar)

private:
  engine::Asset<VictoryRoadTierSpritesAsset> victoryRoadTierSpritesAsset;
  engine::Asset<CurrencySpritesAsset> currencySpritesAsset;
  engine::Asset<GachaSpriteAsset> gachaSpriteAsset;
  engine::Asset<GadgetSpritesAsset> gadgetSpritesAsset;
  engine::Asset<RewardGroupAsset> rewardGroupAsset;
  engine::Ref<engine::Label> trophiesText;
  engine::Ref<engine::Image> rankIcon;
  engine::Ref<engine::Image> rewardIcon;
  engine::Ref<engine::Slider> trophiesBar;
};
