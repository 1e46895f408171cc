#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/meta/tables/Rarity.hpp"

class FrameSpriteAsset;
namespace engine {
class Image;
}

// What fills the screen behind a reward, in the colour of its rarity.
class AnimatedBackground : public engine::Behaviour {
public:
  static inline engine::Ref<AnimatedBackground> instance;  // the newest

  // Nothing while there is none.
  static void ChangeColor(Rarity rarity);

  void onCreate() override { instance = this; }

  FIELDS(asset, image)

private:
  engine::Asset<FrameSpriteAsset> asset;
  engine::Ref<engine::Image> image;
};
