#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/framework/core/GlobalTypes.hpp"
#include "game/framework/input/SwipeType.hpp"
#include "game/persistence/save/SaveValues.hpp"

#include <cstdint>
#include <optional>
#include <vector>

class TutorialAsset;
class UiCanvas_Tutorial;

// Leads through the first run: at its triggers the game stands still until the player makes the swipe that is shown.
// It also starts the tutorials of the menu. Stands on the main behaviour's object while it is needed.
class TutorialSystem : public engine::Behaviour {
public:
  // None outside of a tutorial.
  static inline engine::Ref<TutorialSystem> instance;
  static engine::Ref<TutorialSystem> GetOrCreateInstance();

  SWIPETYPE waitForSwipe{};  // None: the game goes on
  bool HoldsTheRun() const { return waitForSwipe != SWIPETYPE::None || waitForTutorialPanel; }

  // One step. With `allowSkipping` it counts at once when the player has just made that swipe.
  void StartWaitingForInput(GLOBALTYPE triggerType, bool allowSkipping);
  // A stage has been reached; the last one ends the tutorial for good.
  void TriggerTutorialDone(GLOBALTYPE triggerType);
  // The game stands still until this card is closed.
  void WaitForPanel(engine::Ref<UiCanvas_Tutorial> card);
  // Nothing is waited for any more.
  void CancelAllTutorials();
  // Opens it when it is not open.
  engine::Ref<UiCanvas_Tutorial> GetTutorialPanel();

  // The one that this flag stands for, unless it has been shown or its screen is not the open one.
  void TryShowMenuTutorial(IntValueFlag tutorialSaveValue);
  // The answer of the screen's operation that such a tutorial names: the buttons to press and, if a hand is to point at
  // them, a second list with a child of each.
  using Targets = std::vector<std::vector<engine::Ref<engine::Transform>>>;
  void OfferTargets(Targets targets) { offeredTargets = std::move(targets); }

  void onCreate() override;
  void onFrame() override;

private:
  void waitForTheSwipe();
  void waitForTheCard();
  void InputReceived(bool force);
  bool countStep(GLOBALTYPE trigger);
  void closeOverlay();
  std::optional<Targets> fetchTargets(engine::Component& screen, const std::string& method);
  void Done();
  TutorialAsset& tutorialAsset();

  engine::Asset<TutorialAsset> tutorialAsset_;
  std::optional<Targets> offeredTargets;
  engine::Ref<UiCanvas_Tutorial> tutorialCanvas;
  float minimumDisplayTimeLeft = 0;  // real seconds in which no swipe counts
  GLOBALTYPE triggerType{};          // of the step in progress
  std::int32_t tutorialId = 1;
  bool waitForTutorialPanel = false;
};
