/*
 * Counts the likes of the race onto a label while icons fly in, then moves the race on. init
 * starts DelayedPickup, which launches the icons and waits until AddLike has counted flying down
 * to zero. DelayedExit then either starts the next round or flushes the race and hands out a gift.
 * The onGoal callbacks must be set before the icons start, or arrivals would go uncounted and the
 * wait would not end.
 */
#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/rewards/GiftBoxAsset.hpp"
#include "game/meta/rewards/Reward.hpp"
#include "game/meta/screens/race/CurrentRound.hpp"
#include "game/ui/events/EventHandlerBase.hpp"
#include "game/ui/particles/UiContent_PickUp.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/util/text/NumberText.hpp"

// Shown between two rounds: counts the likes of the race, then goes on by itself: to the next round or, after the
// final, to a gift.
class UiCanvas_RaceNextScreen : public GUIPanel {
public:
  void init(const PanelArgs&, const LinkedLoads&) override {
    // Kept for the life of the screen, because CurrentRound::number() moves on once DelayedExit
    // changes roundsPassed.
    round = CurrentRound::number();
    engine::Time::setTimeScale(1);
    likesText->setText("0");
    CurrentRound::showOn(*anim, "to_Race_" + std::to_string(round + 1));
    pickUpLeft->onGoal = pickUpRight->onGoal = [this] { AddLike(); };
    startRoutine(DelayedPickup());
  }

  FIELDS(likesText, giftBoxAsset, anim, pickUpLeft, pickUpRight)

private:
  engine::Routine DelayedPickup() {
    const std::int32_t all = RaceModule::Instance()->likesCurrent;
    if (all > 0) {
      for (int frame = 0; frame < 3; ++frame) co_await engine::nextFrame;
      // The right side takes the remainder, so an odd number loses nothing: 7 likes become 3 + 4.
      flying = pickUpLeft->Play(all / 2) + pickUpRight->Play(all - all / 2);
    }
    while (flying > 0) co_await engine::nextFrame;
    co_await DelayedExit();
  }

  // There may be fewer icons than likes, so the last icon adds the rest.
  void AddLike() {
    // With 10 likes and 4 icons the counter shows 1, 2, 3 and then 10.
    likes = --flying > 0 ? likes + 1 : RaceModule::Instance()->likesCurrent;
    likesText->setText(NumberText::grouped(likes));
  }

  engine::Routine DelayedExit() {
    co_await engine::seconds(0.4f);
    RaceModule& race = *RaceModule::Instance();
    const bool goesOn = round < RaceModule::RoundCount;
    // An assignment, not an increment: after round 1 roundsPassed is 1 whatever it was before, and
    // number() gives 2.
    if (goesOn)
      race.roundsPassed = round;
    else
      race.Flush();
    co_await engine::nextFrame;
    if (goesOn)
      EventHandlerBase::_instance->DefaultBehaviour(
          Quennet::Input::ID::Button_StartGame, std::to_string(engine::toInt(PLAYMODE::multiplayer)));
    else
      giveGift(giftBoxAsset->giveBox.at(static_cast<std::size_t>(round - 1)));
  }

  static void giveGift(const GiftBox& box) {
    Reward reward;
    reward.currency = "LIKES";
    // Likes() is called once, so the race and the gift screen hold the same amount. This runs
    // after Flush, which therefore cannot affect the new value.
    reward.amount = RaceModule::Instance()->likesCurrent = box.Likes();
    GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_GetChest, {box.name, std::vector<Reward>{reward}});
  }

  engine::Ref<engine::Label> likesText;
  engine::Asset<GiftBoxAsset> giftBoxAsset;
  engine::Ref<engine::Animator> anim;
  engine::Ref<UiContent_PickUp> pickUpLeft, pickUpRight;

  std::int32_t round = 0;
  std::int32_t likes = 0;  // the number on the counter
  std::int32_t flying = 0;
};

COMPONENT(UiCanvas_RaceNextScreen, GUIPanel);
