/*
 * Shows the hero's stats and makes them rise as reward tokens fly in. The saved stats already
 * contain the rewards, so `Refresh` subtracts whatever is still in `tokenInfoList`. `_Animate`
 * fills that list and launches the icons; each arrival calls `AddToken`, which removes one entry
 * and refreshes the numbers. The routine ends some time after the list has run empty, and
 * `IsAnimating` reports true until then.
 */
#include "game/meta/screens/home/UiContent_Stats.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/rewards/StatsTokenConfigAsset.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/ui/cells/Tokens.hpp"
#include "game/ui/menus/MainMenuCamera.hpp"
#include "game/ui/menus/MenuCharController.hpp"
#include "game/ui/particles/UiContent_PickUp.hpp"
#include "game/util/text/NumberText.hpp"

COMPONENT(UiContent_Stats, engine::Behaviour);

// Every value other than run and climb yields `wallrun`, including NONE, so callers must filter
// NONE out first.
template <class T> static T ofStat(StatType stat, T run, T climb, T wallrun) {
  return stat == StatType::run ? run : stat == StatType::climb ? climb : wallrun;
}

std::int32_t UiContent_Stats::pointsOnTheirWay(StatType stat) const {
  std::int32_t points = 0;
  for (const Reward& token : tokenInfoList)
    if (token.stat == stat) points += statsConfig->Get(token.rarity).amount;
  return points;
}

void UiContent_Stats::Refresh() {
  // This is a copy, so the subtractions below do not reach the save. The power is computed from
  // the reduced values too.
  PlayerProgress::StatsValue shown = PlayerProgressModule::instance()->stats->value;
  shown.run -= pointsOnTheirWay(StatType::run);
  shown.climb -= pointsOnTheirWay(StatType::climb);
  shown.wallRun -= pointsOnTheirWay(StatType::wallrun);
  power->setText(NumberText::grouped(shown.Power()));
  run->setText(NumberText::grouped(shown.run));
  climb->setText(NumberText::grouped(shown.climb));
  wallRun->setText(NumberText::grouped(shown.wallRun));
}

void UiContent_Stats::Animate(std::vector<Reward> rewards) {
  if (!instance) return;
  // Stops an earlier animation. Its remaining tokens leave the list when the new rewards replace
  // it, and the next `Refresh` then shows their points at once.
  instance->animation.kill();
  instance->animation = instance->startRoutine(instance->_Animate(std::move(rewards)));
}

engine::Routine UiContent_Stats::_Animate(std::vector<Reward> rewards) {
  co_await engine::nextFrame;
  tokenInfoList = std::move(rewards);
  std::erase_if(tokenInfoList, [](const Reward& reward) { return reward.stat == StatType::NONE; });
  // Runs parallel to `tokenInfoList`: entry i is the target of token i.
  std::vector<engine::Vector2> goalPosList;
  for (const Reward& token : tokenInfoList)
    goalPosList.push_back(ofStat(token.stat, runIcon, climbIcon, wallrunIcon)->position().xy());

  pickUp->onGoal = [this] { AddToken(); };
  // `Play` returns the number of icons. Tokens without an icon count at once.
  tokenInfoList.resize(
      static_cast<std::size_t>(pickUp->Play(static_cast<std::int32_t>(tokenInfoList.size()), 0, goalPosList)));
  const std::vector<engine::Ref<engine::RectTransform>> icons = pickUp->GetParticles();
  for (std::size_t i = 0; i < tokenInfoList.size(); ++i) {
    const auto icon = icons[i]->getComponent<UiContent_StatToken>();
    icon->statType->setSprite(stats->Get(tokenInfoList[i].stat).sprite);
    icon->rarity->setSprite(frames->Get(tokenInfoList[i].rarity).tokenFrame);
  }
  // Must follow the resize. With 12 tokens and 10 icons, the last two are already cut from the
  // list, so their points show immediately.
  Refresh();

  constexpr float secondsToDance = 1.5f;
  if (tokenInfoList.empty()) co_return;
  while (!tokenInfoList.empty()) co_await engine::nextFrame;
  // Keeps the routine alive for the dance that the last `AddToken` started.
  co_await engine::seconds(secondsToDance);
}

void UiContent_Stats::AddToken() {
  if (tokenInfoList.empty()) return;
  // Arrivals are matched to tokens by order, not by icon: each one uses up the front entry. The
  // stat has to be read before the entry is erased.
  ofStat(tokenInfoList.front().stat, runAnim, climbAnim, wallrunAnim)->play(ANIM_PULSE, 0);
  tokenInfoList.erase(tokenInfoList.begin());
  Refresh();
  if (const auto menu = MainMenuCamera::instance; menu && menu->MenuCharacterController)
    menu->MenuCharacterController->AnimateDance();
  AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_Token_Collected, false);
}
