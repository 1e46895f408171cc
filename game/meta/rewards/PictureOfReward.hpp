#pragma once

#include "engine/content/Asset.hpp"

class CurrencySpritesAsset;
class GachaSpriteAsset;
class GadgetSpritesAsset;
struct RewardGroup;
namespace engine {
class Sprite;
}

// Returns null for a theme key, and for an empty reward group.
engine::Asset<engine::Sprite> PictureOfReward(const RewardGroup& reward,
    const CurrencySpritesAsset& currencies,
    const GachaSpriteAsset& chests,
    const GadgetSpritesAsset& gadgets);
