/*
 * Runs the training bags: each frame it works out the state of every slot and hands it to the
 * slot's view, which redraws only what changed. Waiting, training and collecting are not saved as
 * such; they follow from the saved start, the configured duration and the clock. `bagIn` caches
 * the parsed save and `ticksLeft` does the time arithmetic, for drawing as well as for taps. Taps
 * arrive in `InteractWithChest`, which starts, opens or refuses a bag. A Common bag is treated as
 * the tutorial bag throughout, and moves the lessons on.
 */
#include "game/meta/screens/home/UiContent_TimedChest.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/core/Log.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/TutorialPlayerProgressModule.hpp"
#include "game/meta/rewards/TimedChestConfigAsset.hpp"
#include "game/meta/screens/home/Teacher.hpp"
#include "game/meta/tables/SpriteCatalogues.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/Tools.hpp"
#include "game/util/text/NumberText.hpp"

#include <utility>

using PlayerProgress::TimedChestValue;
using Quennet::Input::ID;
using SlotState = UiContent_TimedChestSlot::State;

COMPONENT(UiContent_TimedChestSlot, engine::Behaviour);
OPERATION(UiContent_TimedChestSlot, Preview);
COMPONENT(UiContent_TimedChest, engine::Behaviour);

namespace {

TimedChestValue& savedBags() { return PlayerProgressModule::instance()->timedChest->value; }

// Does nothing during a tutorial step, which would block the event that closes the dialog.
void tellNotReady(const UiContent_TimedChestSlot& bag) {
  if (!Teacher::IsHoldingInput())
    GUIPanels::instance->ShowGuiPanelAsync(GUIPANEL::UiCanvas_TrainingBagNotReady, {bag.image->sprite()});
}

}  // namespace

// --- a slot

std::string UiContent_TimedChestSlot::WaitText(std::int32_t seconds) {
  // Hours are rounded down: 5400 gives "1h".
  return seconds < 3600 ? std::to_string(seconds) + "s" : std::to_string(seconds / 3600) + "h";
}

std::string UiContent_TimedChestSlot::RemainingText(std::int32_t seconds) {
  using NumberText::twoDigits;
  // 3900 seconds give 1 hour and 65 % 60 = 5 minutes, so "1h 05m". Whole days are not shown, so
  // the text is complete only below 24 hours.
  const std::int32_t hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
  if (hours > 0) return std::to_string(hours) + "h " + twoDigits(minutes) + "m";
  return (minutes > 0 ? twoDigits(minutes) + "m " : "") + twoDigits(seconds % 60) + "s";
}

void UiContent_TimedChestSlot::Show(State state, std::int32_t seconds) {
  // `shownState` holds nothing at first, so the first call counts as a change even for an empty
  // slot.
  const bool changed = std::exchange(shownState, state) != state;
  if (changed) {
    inputListener->setEnabled(state != State::empty);
    animator->play(engine::nameOf(state), 0);
    animator->step(0);
  }
  // The state matters as well as the number, because 7200 reads "2h" while waiting but "2h 00m" in
  // training. The exchange stands on the left of the `||` so that `shownSeconds` is updated in
  // either case.
  if (std::exchange(shownSeconds, seconds) != seconds || changed)
    timeText->setText(state == State::waiting ? WaitText(seconds) : RemainingText(seconds));
}

void UiContent_TimedChestSlot::Preview(State state) {
  Show(state);
  // Replaces the text that `Show` has just made from 0 seconds.
  timeText->setText(state == State::waiting ? "TRAIN 3h" : "7h 59m");
}

// --- all four slots

void UiContent_TimedChest::onCreate() {
  instance = this;
  if (!TutorialPlayerProgressModule::Instance()->IsActive(TutorialType::TrainingBag)) return;
  // Searches from the last slot down: with Common bags in slots 0 and 2, the finger points at slot
  // 2.
  for (std::int32_t slot = TimedChestValue::MAX - 1; slot >= 0; --slot)
    if (savedBags().GetRarity(slot) == Rarity::Common)
      return Teacher::PointAt(slots.at(slot)->getComponent<engine::RectTransform>(),
          ID::Button_TimedChestClicked,
          TutorialType::TrainingBag);
  // Reached when the lesson is active but no slot holds a Common bag. No step is set up then, so
  // this method does not restrict input.
  Log::WriteWarning("Something went wrong");
}

void UiContent_TimedChest::onFrame() {
  for (std::int32_t slot = 0; slot < TimedChestValue::MAX; ++slot) showSlot(slot);
}

const UiContent_TimedChest::Bag& UiContent_TimedChest::bagIn(std::int32_t slot) {
  const PlayerProgress::TimedChestEntry& saved = savedBags().entries.at(slot);
  Bag& bag = known.at(slot);
  // This runs for every slot in every frame, so the saved texts are parsed again only after a
  // change.
  if (bag.saved == saved) return bag;
  // Stored before the test for an empty slot, so that a slot that was just emptied is remembered
  // too and loses its old values.
  bag = {saved, saved.GetRarity(), 0, savedBags().GetStarted(slot)};
  if (saved.IsEmpty()) return bag;
  bag.waitInSeconds = timedChestConfigAsset->Get(bag.rarity).waitInSeconds;
  slots.at(slot)->image->setSprite(gachaSpriteAsset->Get(saved.chest).sprite);
  return bag;
}

std::int64_t UiContent_TimedChest::ticksLeft(std::int32_t slot) {
  // If the clock was set back, restart the training. It would otherwise last until the clock reached the old time
  // again.
  if (bagIn(slot).started > Tools::getDateTime()) PlayerProgressModule::instance()->StartTimeChest(slot);
  // Looked up again, because a restart above changes the saved start time.
  const Bag& bag = bagIn(slot);
  // A tick is 100 ns, so a second has 10,000,000. A bag of 120 seconds that started 20 seconds ago
  // has 100 seconds left, or 1,000,000,000 ticks.
  return bag.started.ticks + bag.waitInSeconds * DateTime::ticksPerSecond - Tools::getTicks();
}

void UiContent_TimedChest::showSlot(std::int32_t slot) {
  UiContent_TimedChestSlot& view = *slots.at(slot);
  const Bag& bag = bagIn(slot);
  if (bag.saved.IsEmpty()) return view.Show(SlotState::empty);
  if (!bag.saved.IsStarted()) return view.Show(SlotState::waiting, bag.waitInSeconds);

  // Only started bags get this far, since `ticksLeft` counts from the start time. Overdue bags
  // give a negative value, which becomes 0.
  const std::int64_t left = std::max<std::int64_t>(ticksLeft(slot), 0);
  // Decided in ticks, not in whole seconds: with 5,000,000 ticks left, the text is "00s" but the
  // bag is still training.
  const SlotState state = left > 0 ? SlotState::training : SlotState::collecting;
  view.Show(state, static_cast<std::int32_t>(left / DateTime::ticksPerSecond));
  if (bag.rarity == Rarity::Common) teach(slot, state);
}

void UiContent_TimedChest::teach(std::int32_t slot, SlotState state) {
  TutorialPlayerProgressModule& lessons = *TutorialPlayerProgressModule::Instance();
  // This method is called in each frame for a started Common bag, so outside the countdown lesson
  // it must leave spotlight and input alone.
  if (!lessons.IsActive(TutorialType::TrainingBagCountDown)) return;
  const auto rect = slots.at(slot)->getComponent<engine::RectTransform>();
  if (state == SlotState::collecting) {
    Teacher::PointAt(rect, ID::Button_TimedChestClicked, TutorialType::TrainingBagCollect);
    lessons.Advance(TutorialType::TrainingBagCountDown, TutorialType::TrainingBagCollect);
  } else {
    Teacher::PointAt(rect, ID::Button_TimedChestClicked, TutorialType::TrainingBagCountDown);
    // `PointAt` has just shown the finger, but there is nothing to tap yet. Spotlight and text
    // stay, and a tap on the unfinished bag has no effect in `InteractWithChest`.
    if (Teacher::Instance) Teacher::Instance->HideFinger();
  }
}

void UiContent_TimedChest::InteractWithChest(std::int32_t slot) {
  const TimedChestValue& bags = savedBags();
  if (slot < 0 || slot >= TimedChestValue::MAX || bags.GetEmpty(slot)) return;
  const bool isFirstBag = bags.GetRarity(slot) == Rarity::Common;
  // During the tutorial, no other bag may start: the player would have to wait for it before the tutorial can go on.
  if (!isFirstBag && Teacher::IsHoldingInput() && !bags.GetIsStarted(slot)) return;
  // Another bag blocks this one as long as it is saved as started, even if its time is up. It has
  // to be opened first.
  for (std::int32_t other = 0; other < TimedChestValue::MAX; ++other)
    if (other != slot && !bags.GetEmpty(other) && bags.GetIsStarted(other)) return tellNotReady(*slots.at(slot));

  if (!bags.GetIsStarted(slot)) {
    PlayerProgressModule::instance()->StartTimeChest(slot);
    // Starting the first bag ends the lesson that `onCreate` set up. From the next frame, `teach`
    // can take over with the countdown.
    if (isFirstBag)
      TutorialPlayerProgressModule::Instance()->Advance(TutorialType::TrainingBag, TutorialType::TrainingBagCountDown);
  } else if (ticksLeft(slot) <= 0) {
    open(slot);
  } else if (!isFirstBag) {
    tellNotReady(*slots.at(slot));
  }
}

void UiContent_TimedChest::open(std::int32_t slot) {
  PlayerProgressModule& progress = *PlayerProgressModule::instance();
  // A copy, because `Collect` changes the slot while the chest and rarity are still needed here.
  const PlayerProgress::TimedChestEntry bag = savedBags().entries.at(slot);
  GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_GetChest, {bag.chest, progress.GetChestRewards(bag.chest)});
  progress.Collect(slot);
  progress.timedChest->Save();
  if (bag.GetRarity() != Rarity::Common) return;
  TutorialPlayerProgressModule::Instance()->Advance(TutorialType::TrainingBagCollect, TutorialType::UpgradeGadget);
  // Lifts the input filter of the last `PointAt`. Otherwise only taps on a bag would still get
  // through.
  Teacher::Dismiss();
}
