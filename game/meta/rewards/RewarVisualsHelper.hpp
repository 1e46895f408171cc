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

// Finds the pictures of reward groups; it loads each table when it first needs it, and keeps it.
class RewarVisualsHelper {
public:
  // Every currency looks like gold. None for a league's key and for an unknown group.
  engine::Asset<engine::Sprite> sprite(std::string_view groupID);

private:
  engine::Asset<RewardGroupAsset> _rewardGroupAsset;
  engine::Asset<CurrencySpritesAsset> _currencySpritesAsset;
  engine::Asset<GachaSpriteAsset> _gachaSpriteAsset;
  engine::Asset<GadgetSpritesAsset> _gadgetSpritesAsset;
};
