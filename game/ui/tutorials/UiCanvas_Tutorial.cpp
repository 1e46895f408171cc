/*
 * Shows the hint or card for one tutorial type and lets TutorialSystem hold the run until the
 * screen is closed. For a movement, the hint follows the system's waitForSwipe, which must be set
 * before this screen opens. That path returns without WaitForPanel, because the system already
 * polls for the swipe.
 */
#include "game/ui/tutorials/UiCanvas_Tutorial.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/core/Log.hpp"
#include "game/ui/tutorials/TutorialSystem.hpp"

COMPONENT(UiCanvas_Tutorial, GUIPanel);

void UiCanvas_Tutorial::init(const PanelArgs& args, const LinkedLoads&) {
  HideAll();
  tutorialType = panelArg<TutorialType>(args, 0);
  switch (tutorialType) {
    case TutorialType::Movement: return SetupMovementTutorial();
    case TutorialType::Glove:
    case TutorialType::Stunt:
      showCard(tutorialType == TutorialType::Glove ? GloveInfo : StuntInfo, true);
      // These cards can appear when no system exists, so one is created to hold the run. The other
      // types only use a system that is already there.
      TutorialSystem::GetOrCreateInstance();
      break;
    case TutorialType::CollectHammer: showCard(CollectableInfo, true); break;
    // No card is switched on here; ShowLetterInfo does that when it is given the letter. The run
    // is still held.
    case TutorialType::CollectLetter: break;
    default: return;
  }
  if (TutorialSystem::instance) TutorialSystem::instance->WaitForPanel(this);
}

void UiCanvas_Tutorial::SetupMovementTutorial() {
  if (!TutorialSystem::instance) return Log::WriteError("SetupMovementTutorial TutorialSystem null");
  const SWIPETYPE swipe = TutorialSystem::instance->waitForSwipe;
  switch (swipe) {
    case SWIPETYPE::Left: return SwipeLeft->setActive(true);
    case SWIPETYPE::Right: return SwipeRight->setActive(true);
    case SWIPETYPE::Up: return ShowSwipeUp(false);
    case SWIPETYPE::Down: return SwipeDown->setActive(true);
    case SWIPETYPE::Hold: return showCard(GlideInfo, true);
    default: Log::WriteError("Unhandled swipeType " + engine::nameOf(swipe) + " " + engine::nameOf(swipe));
  }
}

// All cards share one darkening layer, so hiding any card also removes the darkness behind
// another.
void UiCanvas_Tutorial::showCard(engine::Ref<engine::SceneObject> card, bool shown) {
  card->setActive(shown);
  PanelDarken->setActive(shown);
}

void UiCanvas_Tutorial::ShowTutorialHand(std::string_view trigger) {
  showCard(&TutorialHand->object(), true);
  TutorialHand->setTrigger(trigger);
}

void UiCanvas_Tutorial::HideTutorialHand() { showCard(&TutorialHand->object(), false); }

void UiCanvas_Tutorial::ShowLetterInfo(std::string_view letter) {
  showCard(LetterInfo, true);
  LetterInfo->getComponentInChildren<engine::Label>()->setText(letter);
}

void UiCanvas_Tutorial::ShowSwipeUp(bool showStuntInfo) {
  SwipeUp->setActive(true);
  // With `false` this also switches the darkening off, so a plain swipe hint leaves the run
  // clearly visible.
  showCard(SwipeUpStuntText, showStuntInfo);
}

void UiCanvas_Tutorial::HideAll() {
  // Also switches off the shared darkening, so the loop only has to deal with the hints
  // themselves.
  HideTutorialHand();
  for (const auto hint :
      {SwipeUp, SwipeDown, SwipeLeft, SwipeRight, GloveInfo, CollectableInfo, GlideInfo, StuntInfo, LetterInfo})
    hint->setActive(false);
}
