#pragma once

#include "engine/content/Asset.hpp"
#include "game/meta/screens/rewards/RewardGetGUIPanelHelper.hpp"

class GachaSpriteAsset;
namespace engine {
class Animator;
class Image;
}  // namespace engine

// A chest that a tap bursts open: the beginning of a chain of rewards. Opened with the chest's key and a
// std::vector<Reward> of what it has granted.
class UiCanvas_GetChest : public GUIPanel {
public:
  static inline Rarity BagRarity{};  // of the last chest that was opened

  void init(const PanelArgs& args, const LinkedLoads&) override;
  // Only the first tap counts.
  void Continue();

  FIELDS(gachaSpriteAsset, gachaImage, toRewardInSeconds, tapToCont, animator)

private:
  engine::Routine toFirstReward();

  engine::Asset<GachaSpriteAsset> gachaSpriteAsset;
  engine::Ref<engine::Image> gachaImage;
  float toRewardInSeconds = 0;
  engine::Ref<engine::SceneObject> tapToCont;
  engine::Ref<engine::Animator> animator;  // with the trigger "explode"

  RewardGetGUIPanelHelper p;
  bool isContinued = false;
};
