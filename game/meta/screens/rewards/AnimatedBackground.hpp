#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/meta/tables/Rarity.hpp"

class FrameSpriteAsset;
namespace engine {
class Image;
}

// The background of a reward screen, in the colour of the reward's rarity.
class AnimatedBackground : public engine::Behaviour {
public:
  static inline engine::Ref<AnimatedBackground> instance;  // the newest one

  // Does nothing if there is no background.
  static void ChangeColor(Rarity rarity);

  void onCreate() override { instance = this; }

  FIELDS(asset, image)

private:
  engine::Asset<FrameSpriteAsset> asset;
  engine::Ref<engine::Image> image;
};
