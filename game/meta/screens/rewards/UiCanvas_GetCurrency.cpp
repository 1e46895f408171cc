/*
 * Shows one currency reward and, for gold, animates a counter from the balance before the reward
 * to the saved one. init puts the counter back by the amount and starts fly, which launches the
 * particles after three frames; each arrival calls AddCoin, which moves the counter on. The
 * balance must already include the reward when the screen opens, because the starting value is
 * found by subtraction.
 */
#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/screens/rewards/AnimatedBackground.hpp"
#include "game/meta/screens/rewards/UiCanvas_GetChest.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/particles/UiContent_PickUp.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/text/NumberText.hpp"
#include "game/util/text/StringExtensions.hpp"

// Shows coins that fly into a counter on this screen. The rarer the training bag, the more coins fly.
class UiCanvas_GetCurrency : public GUIPanel {
public:
  void init(const PanelArgs& args, const LinkedLoads&) override {
    p = RewardGetGUIPanelHelper::Of(*this, args);
    p.PlaySound();
    AnimatedBackground::ChangeColor(Rarity::Rare);
    UIController::instance->UpdateCoinsText();

    const Reward reward = p.reward();
    // Upper case on both sides makes the comparison ignore how the currency was written in the
    // reward.
    const bool isGold = stringExtensions::ToUpper(reward.currency) == "GOLD";
    image->setSprite(asset->Get(reward.currency).sprite);
    nameText->setText(isGold ? Loc::getString(Loc::ID::txt_gold_coins) : reward.currency);
    countText->setText("x" + NumberText::grouped(reward.amount));
    // The counter shows gold only.
    counter->setActive(isGold);
    if (!isGold) return;
    // With 500 coins saved and a reward of 100, the counter starts at 400.
    showCoins(savedCoins() - reward.amount);
    // Set before the flight starts, so that the first arrival is counted too.
    pickUp->onGoal = [this] { AddCoin(); };
    startRoutine(fly());
  }

  void NextItem() { p.TryNextItem(); }

  // clang-format off
  FIELDS(toGoalOffetCommonRare, toGoalOffetEpic, toGoalOffetLegendary, isForceSound, asset, nameText, countText,
      coinText, counter, image, pickUp)
  // clang-format on

private:
  static std::int32_t savedCoins() { return PlayerProgressModule::instance()->resources->value.coins(); }

  void showCoins(std::int32_t amount) {
    coins = amount;
    coinText->setText(NumberText::grouped(coins));
  }

  engine::Routine fly() {
    for (int frame = 0; frame < 3; ++frame) co_await engine::nextFrame;
    // BagRarity was set by the chest screen. The number that Play returns is kept, because AddCoin
    // divides the reward by it and recognises the last arrival with it.
    switch (UiCanvas_GetChest::BagRarity) {
      case Rarity::Legendary: particleCount = pickUp->Play(30, toGoalOffetLegendary); break;
      case Rarity::Epic: particleCount = pickUp->Play(20, toGoalOffetEpic); break;
      default: particleCount = pickUp->Play(10, toGoalOffetCommonRare);
    }
  }

  void AddCoin() {
    // Integer division drops the remainder, so the last arrival sets the saved balance instead of
    // adding a share. For 100 gold and 30 particles each arrival adds 3: from 400 the counter
    // reaches 487 after 29 arrivals, and the 30th sets 500. The division runs only while the count
    // is below particleCount, so the divisor is never zero.
    showCoins(++addCoinCount < particleCount ? coins + p.reward().amount / particleCount : savedCoins());
    AudioSystem::instance->playEffectClip(AudioEffectClips::Click, isForceSound);
  }

  // Seconds by which the flight takes longer, by the rarity of the bag.
  float toGoalOffetCommonRare = 0, toGoalOffetEpic = 0.25f, toGoalOffetLegendary = 0.5f;
  bool isForceSound = true;
  engine::Asset<CurrencySpritesAsset> asset;
  engine::Ref<engine::Label> nameText, countText, coinText;
  engine::Ref<engine::SceneObject> counter;
  engine::Ref<engine::Image> image;
  engine::Ref<UiContent_PickUp> pickUp;

  RewardGetGUIPanelHelper p;
  std::int32_t coins = 0;  // the number on the counter
  std::int32_t particleCount = 0;
  std::int32_t addCoinCount = 0;  // coins that have arrived
};

COMPONENT(UiCanvas_GetCurrency, GUIPanel);
OPERATION(UiCanvas_GetCurrency, NextItem);
