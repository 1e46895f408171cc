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

// The tutorial of the first run: at its triggers the game pauses until the player makes the required swipe. The system
// also starts the tutorials of the menu. It is on the object of MainBase, and exists only while it is needed.
class TutorialSystem : public engine::Behaviour {
public:
  // Null while there is no tutorial.
  static inline engine::Ref<TutorialSystem> instance;
  static engine::Ref<TutorialSystem> GetOrCreateInstance();

  SWIPETYPE waitForSwipe{};  // None: the game is not waiting for a swipe
  bool HoldsTheRun() const { return waitForSwipe != SWIPETYPE::None || waitForTutorialPanel; }

  // Waits for the swipe that belongs to `triggerType`. With `allowSkipping` the step is completed at once if the
  // player's last swipe was the right one.
  void StartWaitingForInput(GLOBALTYPE triggerType, bool allowSkipping);
  // Counts a trigger of the first run. The last step ends the tutorial for good.
  void TriggerTutorialDone(GLOBALTYPE triggerType);
  // Pauses the game until `card` is closed.
  void WaitForPanel(engine::Ref<UiCanvas_Tutorial> card);
  // Stops waiting for a swipe or a card.
  void CancelAllTutorials();
  // Opens the panel if it is not open.
  engine::Ref<UiCanvas_Tutorial> GetTutorialPanel();

  // Starts the menu tutorial with this flag, unless it was shown before or its screen is not open.
  void TryShowMenuTutorial(IntValueFlag tutorialSaveValue);
  // The targets that a screen offers for a menu tutorial: the buttons to press and, if a hand is to point at them, a
  // second list with a child of each button.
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
  float minimumDisplayTimeLeft = 0;  // unscaled seconds during which swipes are ignored
  GLOBALTYPE triggerType{};          // the trigger of the present step
  std::int32_t tutorialId = 1;
  bool waitForTutorialPanel = false;
};
