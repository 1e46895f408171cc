/*
 * Registers the card parts and implements the two that act by themselves. A chapter fits its line
 * to its height; a character card moves its hand along with the button, counts down, plays the
 * closing animation and then destroys the hand.
 */
#include "game/ui/cells/CardTemplates.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/util/scene/SceneTools.hpp"

COMPONENT(AccessoryTemplate, engine::Behaviour);
COMPONENT(CharacterSelectTemplate, engine::Behaviour);
COMPONENT(LeaderboardRowTemplate, engine::Behaviour);
COMPONENT(LoginRewardTemplate, engine::Behaviour);
COMPONENT(MissionButton, engine::Behaviour);
COMPONENT(SkillBar, engine::Behaviour);
COMPONENT(ChapterTemplate, engine::Behaviour);
COMPONENT(CharacterTemplate, engine::Behaviour);

void ChapterTemplate::ReCalcYourself() {
  constexpr float overhang = 15;
  const float height = getComponent<engine::RectTransform>()->height();
  MissionElementsLayout->setPreferredHeight(height);
  engine::RectTransform& strike = *ChapterStrikeImage->rectTransform();
  // A chapter 300 high whose line has a local y of -20 gets a line of 300 + 20 + 15 = 335.
  strike.setHeight(height - strike.localPosition().y + overhang);
}

void CharacterTemplate::SetClickNotificationTransform(engine::Ref<engine::Transform> hand) {
  // A removal still pending for the previous hand would otherwise destroy the new one.
  disappearing.kill();
  ClickNotification = hand;
  clickNotificationTimer = ClickNotificationVisibleTime;
}

void CharacterTemplate::onLateFrame() {
  if (!ClickNotification || !SelectButtonClickNotificationHolder) return;
  ClickNotification->setPosition(SelectButtonClickNotificationHolder->position());
  clickNotificationTimer -= engine::Time::frameTime();
  // The timer stays below zero while the closing animation plays; isRunning() keeps the trigger
  // from being set again in each of those frames.
  if (clickNotificationTimer > 0 || disappearing.isRunning()) return;

  const auto animator = ClickNotification->getComponent<engine::Animator>();
  if (!animator) return removeHand();
  animator->setTrigger("Disappear");
  disappearing = callDelayed(
      Tools::GetAnimationClipLength(animator, "tutorial_hand_Click-Here_Disappear"), [this] { removeHand(); });
}

void CharacterTemplate::removeHand() {
  if (ClickNotification) engine::destroy(&ClickNotification->object());
  // Without a hand, onLateFrame returns at once.
  ClickNotification = {};
  ClickNotificationActiveOrLoading = false;
}
