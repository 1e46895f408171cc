#pragma once

#include "game/ui/screens/GUIPanelBase.hpp"

#include <string_view>

namespace engine {
class Animator;
}

// A hint during a run: the swipe that the tutorial system waits for, or a card that the player has to close.
class UiCanvas_Tutorial : public GUIPanel {
public:
  ENUM_IN_CLASS(TutorialType, std::int32_t, None, Movement, Glove, CollectHammer, Glide, Stunt, CollectLetter)

  static PanelArgs GetArgs(TutorialType type) { return {type}; }

  TutorialType tutorialType{};

  // These also darken the screen; `ShowSwipeUp` only if it shows the text about stunts.
  void ShowTutorialHand(std::string_view trigger);
  void ShowLetterInfo(std::string_view letter);
  void ShowSwipeUp(bool showStuntInfo);
  void HideTutorialHand();
  void HideLetterInfo() { showCard(LetterInfo, false); }
  void HideSwipeUp() { showCard(SwipeUp, false); }
  void HideAll();

  void init(const PanelArgs& args, const LinkedLoads& linkedLoads) override;

  // clang-format off
  FIELDS(TutorialHand, SwipeUp, SwipeUpStuntText, SwipeDown, SwipeLeft, SwipeRight, GloveInfo, CollectableInfo, GlideInfo,
      StuntInfo, LetterInfo, PanelDarken)
  // clang-format on

private:
  void SetupMovementTutorial();
  void showCard(engine::Ref<engine::SceneObject> card, bool shown);

  engine::Ref<engine::Animator> TutorialHand;
  engine::Ref<engine::SceneObject> SwipeUp, SwipeUpStuntText, SwipeDown, SwipeLeft, SwipeRight;
  engine::Ref<engine::SceneObject> GloveInfo, CollectableInfo, GlideInfo, StuntInfo, LetterInfo;
  engine::Ref<engine::SceneObject> PanelDarken;
};
