/*
 * The first tap plays the burst, waits, closes this panel and hands the rewards to the helper,
 * which shows the first one. The rarity looked up in init goes into the static BagRarity, from
 * which UiCanvas_GetCurrency later picks its number of flying coins.
 */
#include "game/meta/screens/rewards/UiCanvas_GetChest.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "engine/ui/Image.hpp"
#include "game/meta/screens/rewards/AnimatedBackground.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/presentation/audio/AudioSystem.hpp"

#include <utility>

COMPONENT(UiCanvas_GetChest, GUIPanel);
OPERATION(UiCanvas_GetChest, Continue);

void UiCanvas_GetChest::init(const PanelArgs& args, const LinkedLoads&) {
  p = {0, panelArg<std::vector<Reward>>(args, 1), panelType};
  const GachaSprite chest = gachaSpriteAsset->Get(panelArg<std::string>(args, 0));
  gachaImage->setSprite(chest.sprite);
  BagRarity = chest.rarity;
  AnimatedBackground::ChangeColor(chest.rarity);
  AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Reward_Shown, false);
}

void UiCanvas_GetChest::Continue() {
  // std::exchange returns the old flag while setting it, so a tap during the wait cannot start a
  // second routine and a second chain.
  if (std::exchange(isContinued, true)) return;
  tapToCont->setActive(false);
  animator->setTrigger("explode");
  AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Reward_Collected, false);
  startRoutine(toFirstReward());
}

engine::Routine UiCanvas_GetChest::toFirstReward() {
  co_await engine::seconds(toRewardInSeconds);
  Close();
  // A chest without rewards has no first item to show, so the chain ends here.
  if (p.r.empty())
    p.Terminate();
  else
    p.NextItem();
}
