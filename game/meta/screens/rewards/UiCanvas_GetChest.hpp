#pragma once

#include "engine/content/Asset.hpp"
#include "game/meta/screens/rewards/RewardGetGUIPanelHelper.hpp"

class GachaSpriteAsset;
namespace engine {
class Animator;
class Image;
}  // namespace engine

// A chest that bursts open when it is tapped, which starts a chain of rewards. Its arguments are the key of the chest
// and a std::vector<Reward> of what the chest has given.
class UiCanvas_GetChest : public GUIPanel {
public:
  static inline Rarity BagRarity{};  // the rarity of the last chest that was opened

  void init(const PanelArgs& args, const LinkedLoads&) override;
  // Only the first tap has an effect.
  void Continue();

  FIELDS(gachaSpriteAsset, gachaImage, toRewardInSeconds, tapToCont, animator)

private:
  engine::Routine toFirstReward();

  engine::Asset<GachaSpriteAsset> gachaSpriteAsset;
  engine::Ref<engine::Image> gachaImage;
  float toRewardInSeconds = 0;
  engine::Ref<engine::SceneObject> tapToCont;
  engine::Ref<engine::Animator> animator;  // has the trigger "explode"

  RewardGetGUIPanelHelper p;
  bool isContinued = false;
};
