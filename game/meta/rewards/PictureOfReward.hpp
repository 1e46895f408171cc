#pragma once

#include "engine/content/Asset.hpp"

class CurrencySpritesAsset;
class GachaSpriteAsset;
class GadgetSpritesAsset;
struct RewardGroup;
namespace engine {
class Sprite;
}

// None for a theme key, and for a group that holds nothing.
engine::Asset<engine::Sprite> PictureOfReward(const RewardGroup& reward,
    const CurrencySpritesAsset& currencies,
    const GachaSpriteAsset& chests,
    const GadgetSpritesAsset& gadgets);
