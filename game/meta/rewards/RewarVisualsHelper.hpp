#pragma once

#include "engine/content/Asset.hpp"

#include <string_view>

class CurrencySpritesAsset;
class GachaSpriteAsset;
class GadgetSpritesAsset;
class RewardGroupAsset;
namespace engine {
class Sprite;
}

// Finds the pictures of reward groups. It loads each table on first use, and keeps it.
class RewarVisualsHelper {
public:
  // Returns the picture of gold for every currency, and null for a theme key or an unknown group.
  engine::Asset<engine::Sprite> sprite(std::string_view groupID);

private:
  engine::Asset<RewardGroupAsset> _rewardGroupAsset;
  engine::Asset<CurrencySpritesAsset> _currencySpritesAsset;
  engine::Asset<GachaSpriteAsset> _gachaSpriteAsset;
  engine::Asset<GadgetSpritesAsset> _gadgetSpritesAsset;
};
