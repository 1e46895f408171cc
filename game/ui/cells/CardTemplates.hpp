/*
 * Declares components that mostly just hold references to the parts of a card or row, for other
 * code to fill. Only ChapterTemplate and CharacterTemplate have methods. The character card is
 * given a hand through SetClickNotificationTransform, and from then on its onLateFrame moves,
 * times and removes that hand without further calls.
 */
#pragma once

#include "engine/animation/Animator.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Layout.hpp"
#include "game/presentation/characters/Character.hpp"
#include "game/ui/events/InputListener.hpp"

#include <vector>

// Parts of cards and rows for characters, missions and leaderboards. No screen of the game uses them.

class AccessoryTemplate : public engine::Behaviour {
public:
  ::AccessoryType AccessoryType{};
  // The leading :: is needed because the member has the same name as its type.
  engine::Ref<::InputListener> InputListener;
  engine::Ref<engine::Image> AccessoryBGImage, AccessoryImage, LockedImage;
  FIELDS(AccessoryType, InputListener, AccessoryBGImage, AccessoryImage, LockedImage)
};

class CharacterSelectTemplate : public engine::Behaviour {
public:
  engine::Ref<engine::Image> CharacterImage, SelectedImage, LockedImage;
  FIELDS(CharacterImage, SelectedImage, LockedImage)
};

class LeaderboardRowTemplate : public engine::Behaviour {
public:
  engine::Ref<engine::Image> RowNumberBGImage, UserNameBGImage, UserAvatarImage, UserScoreBG, RewardBG, RewardImage;
  engine::Ref<engine::Label> RowNumberText, UserNameText, UserScoreText, RewardAmountText;
  // Separate from UserScoreText: nothing here keeps the number and the shown text in step, so
  // whoever changes one must set the other.
  std::int32_t UserScore = 0;
  bool player = false;
  FIELDS(RowNumberBGImage,
      RowNumberText,
      UserNameBGImage,
      UserAvatarImage,
      UserNameText,
      UserScoreBG,
      UserScoreText,
      RewardBG,
      RewardAmountText,
      RewardImage,
      UserScore,
      player)
};

class LoginRewardTemplate : public engine::Behaviour {
public:
  engine::Ref<engine::Label> DayNumberText, RewardSumText;
  engine::Ref<engine::Image> BGImage, RewardIcon, CollectedImage;
  engine::Ref<engine::Animator> CollectAnim;
  FIELDS(DayNumberText, BGImage, RewardIcon, RewardSumText, CollectAnim, CollectedImage)
};

class MissionButton : public engine::Behaviour {
public:
  engine::Ref<InputListener> ButtonInputListener;
  engine::Ref<engine::Image> ButtonBGImage, LockedImage, DoneImage, UnlockImage;
  engine::Ref<engine::Label> MissionNumberText;
  engine::Ref<engine::SceneObject> StarsHolder;
  std::vector<engine::Ref<engine::Image>> Stars;
  FIELDS(ButtonInputListener, ButtonBGImage, MissionNumberText, LockedImage, DoneImage, UnlockImage, StarsHolder, Stars)
};

// Has no members of its own; it exists as a type that can be registered and attached.
class SkillBar : public engine::Behaviour {};

// The missions of one chapter, along a line.
class ChapterTemplate : public engine::Behaviour {
public:
  // ReCalcYourself uses this and MissionElementsLayout without a check, so both must be set before
  // it is called.
  engine::Ref<engine::Image> ChapterStrikeImage;
  engine::Ref<engine::Label> ChapterNumberText;
  // Gets the chapter's own height as its preferred height, so that the layout reserves as much
  // room as the chapter takes.
  engine::Ref<engine::LayoutElement> MissionElementsLayout;
  FIELDS(ChapterStrikeImage, ChapterNumberText, MissionElementsLayout)

  // Call this after the height of the chapter has changed.
  void ReCalcYourself();
};

// The card of a character. An animated hand can point at its button for a while.
class CharacterTemplate : public engine::Behaviour {
public:
  engine::Ref<engine::SceneObject> HiddenBonusSceneObject, UnlockButton, NotEnoughCoinsButton,
      CharacterNotificationIcon, NewStamp;
  engine::Ref<engine::Label> BonusText, CharacterSelectButtonText, NotEnoughCoinsText, CharacterSelectedText;
  engine::Ref<InputListener> CharacterButton, CharacterSelectButton;
  engine::Ref<engine::Image> CharacterSelectButtonImage, NotEnoughCurrencyImage, CharacterImage, SelectedImage;
  engine::Ref<engine::Animator> EnvelopeOpenAnimation, CharacterSelectedAnimation;
  // The hand is put at this position in each late frame. Without a holder onLateFrame returns
  // before the countdown, so the hand neither moves nor disappears.
  engine::Ref<engine::Transform> SelectButtonClickNotificationHolder;
  // Counted from SetClickNotificationTransform. It does not include the closing animation, which
  // follows it. With 0 the hand starts to disappear in the first late frame.
  float ClickNotificationVisibleTime = 0;  // seconds
  // The card's own methods read neither this nor the two flags below; they are kept for the code
  // that fills the card.
  Character character{};
  bool ComingSoonCharacter = false;
  bool BonusOpening = false;
  FIELDS(HiddenBonusSceneObject,
      BonusText,
      CharacterButton,
      CharacterSelectButton,
      CharacterSelectButtonImage,
      CharacterSelectButtonText,
      UnlockButton,
      NotEnoughCoinsButton,
      NotEnoughCoinsText,
      NotEnoughCurrencyImage,
      CharacterImage,
      SelectedImage,
      CharacterSelectedText,
      CharacterNotificationIcon,
      NewStamp,
      EnvelopeOpenAnimation,
      SelectButtonClickNotificationHolder,
      ClickNotificationVisibleTime,
      CharacterSelectedAnimation,
      character,
      ComingSoonCharacter,
      BonusOpening)

  engine::Ref<engine::Transform> ClickNotification;  // the hand
  // The card only clears this, when the hand is removed. Code that starts to load a hand has to
  // set it itself, as SetClickNotificationTransform leaves it alone.
  bool ClickNotificationActiveOrLoading = false;
  // The card destroys the hand after `ClickNotificationVisibleTime`.
  void SetClickNotificationTransform(engine::Ref<engine::Transform> hand);

  // Goes on moving the hand during the closing animation, so it stays on the button until it is
  // destroyed.
  void onLateFrame() override;

private:
  // Called at once if the hand has no animator, otherwise after the length of its closing clip. By
  // then the hand may already be gone, so its reference is checked before the object is destroyed.
  void removeHand();

  // Seconds until the hand starts to disappear; restarted with each new hand.
  float clickNotificationTimer = 0;
  // The pending call of removeHand. While it runs, no second one is started.
  engine::RoutineHandle disappearing;
};
