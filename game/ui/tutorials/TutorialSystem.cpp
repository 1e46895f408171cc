/*
 * Holds a run still while the player learns a move or reads a card, counts completed steps, and
 * opens the tutorials of the menu. StartWaitingForInput or WaitForPanel records what is awaited,
 * and onFrame polls until the swipe is made or the overlay has gone. Both then go through
 * InputReceived, which counts the step, closes the overlay and restarts time. The steps and their
 * counts live in the asset behind tutorialAsset(). Menu tutorials take another path: fetchTargets
 * calls an operation of the screen, which must answer through OfferTargets before that call
 * returns.
 */
#include "game/ui/tutorials/TutorialSystem.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/MovementController.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/race/UiCanvas_GamePlay.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/tutorials/TutorialAsset.hpp"
#include "game/ui/tutorials/TutorialBlocker.hpp"
#include "game/ui/tutorials/UICanvas_MenuTutorial.hpp"
#include "game/ui/tutorials/UiCanvas_Tutorial.hpp"
#include "game/util/gameplay/GameUtil.hpp"

#include <algorithm>
#include <utility>

COMPONENT(TutorialSystem, engine::Behaviour);
COMPONENT(TutorialBlocker, engine::Behaviour);

namespace {

constexpr GUIPANEL overlay = GUIPANEL::UiCanvas_Tutorial;

// None stands for a trigger that teaches no swipe; StartWaitingForInput refuses such a trigger
// before it has stopped anything.
SWIPETYPE swipeTaughtBy(GLOBALTYPE trigger) {
  switch (trigger) {
    case GLOBALTYPE::WaitForSwipeUpTrigger: return SWIPETYPE::Up;
    case GLOBALTYPE::WaitForSwipeDownTrigger: return SWIPETYPE::Down;
    case GLOBALTYPE::WaitForSwipeLeftTrigger: return SWIPETYPE::Left;
    case GLOBALTYPE::WaitForSwipeRightTrigger: return SWIPETYPE::Right;
    case GLOBALTYPE::WaitForHoldTrigger: return SWIPETYPE::Hold;
    default: return SWIPETYPE::None;
  }
}

// Returns null outside a level.
engine::Ref<MainCharacterController> pupil() {
  return LevelController::instance ? LevelController::instance->MainCharacterController_ : nullptr;
}

// Swipes on these screens are not meant for the runner, and the run must stay paused.
bool isRunPaused() {
  // A screen that is still loading counts too, so the run does not start again in the frames
  // before it appears.
  return GUIPanels::instance->isPanelActiveOrLoading(GUIPANEL::UiCanvas_PauseMenu) ||
         GUIPanels::instance->isPanelActiveOrLoading(GUIPANEL::UiCanvas_QuitRaceConfirmation);
}

}  // namespace

engine::Ref<TutorialSystem> TutorialSystem::GetOrCreateInstance() {
  return instance ? instance : MainBase::instance->object().addComponent<TutorialSystem>();
}

void TutorialSystem::onCreate() { instance = this; }

// Loads the asset on first use, because the system is created before the archives are open.
TutorialAsset& TutorialSystem::tutorialAsset() {
  if (!tutorialAsset_) {
    tutorialAsset_ = ResLoad::LoadBundleAsset<TutorialAsset>("XFiles/TutorialAsset", ResLoad::AssetExtension);
    // If the asset cannot be loaded, an empty one takes its place. Callers can then dereference
    // the result, and TryShowMenuTutorial finds no entry and logs an error.
    if (!tutorialAsset_) tutorialAsset_ = engine::createAsset<TutorialAsset>();
    // The counts are kept in the asset object itself. If the loader hands out the same object
    // again, a new system would otherwise go on from the counts of the previous one.
    for (TutorialAsset::TutorialState& state : tutorialAsset_->tutorialStates) state.triggerCount = 0;
  }
  return *tutorialAsset_;
}

// --- during a run

void TutorialSystem::StartWaitingForInput(GLOBALTYPE trigger, bool allowSkipping) {
  // While one swipe is awaited, a second trigger is dropped, so waitForSwipe and triggerType keep
  // belonging together.
  if (waitForSwipe != SWIPETYPE::None) return;
  const SWIPETYPE swipe = swipeTaughtBy(trigger);
  if (swipe == SWIPETYPE::None) return Log::WriteError("Unhandled tutorial trigger " + engine::nameOf(trigger));

  // Needs a running level, because the character is used without a check.
  MainCharacterController& player = *pupil();
  // Nothing has been stopped at this point. If the trigger teaches Up and the last swipe was Up,
  // the step is counted and the run goes on without a pause.
  if (allowSkipping && player.lastSwipeType == swipe) {
    countStep(trigger);
    return closeOverlay();
  }
  waitForSwipe = swipe;
  triggerType = trigger;
  // Set here, but counted down only once the overlay is really on screen; see waitForTheSwipe.
  minimumDisplayTimeLeft = ResLoad::instance->GeneralConfigs->uiSettings.TutorialInputDisableTime;
  player.MyAnimator->setSpeed(0);
  player.ActiveController->ControlState = CONTROLSTATE::MovementControl;
  Main::SetTimescale(0, true);
  GUIPanels::instance->ShowGuiPanelAsync(
      overlay, UiCanvas_Tutorial::GetArgs(UiCanvas_Tutorial::TutorialType::Movement));
}

void TutorialSystem::onFrame() {
  // The swipe comes first: a card is not polled while waitForSwipe is set.
  if (waitForSwipe != SWIPETYPE::None)
    waitForTheSwipe();
  else if (waitForTutorialPanel)
    waitForTheCard();
}

void TutorialSystem::waitForTheSwipe() {
  const GUIPanels& screens = *GUIPanels::instance;
  const engine::Ref<MainCharacterController> player = pupil();
  // Ends the waiting without touching the character or the time scale, as the run is being left.
  if (Main::instance->menuIsLoading) return CancelAllTutorials();
  // The level has gone, the home screen is up, or the overlay was closed without the swipe.
  // Clearing the trigger first makes InputReceived count no step, and `true` makes it give the
  // control back.
  if (!player || screens.isPanelActiveOrLoading(GUIPANEL::UiCanvas_Home) || !screens.isPanelActiveOrLoading(overlay)) {
    triggerType = {};
    return InputReceived(true);
  }
  // Repeated each frame, so that the run stays stopped if something else has changed the time
  // scale meanwhile.
  Main::SetTimescale(0, false);
  // The overlay is still loading. Returning here keeps the display time from running out before
  // the player can see the hint.
  if (!screens.isPanelActive(overlay)) return;

  // Tested before the frame time is subtracted. With 0.05 s left and frames of 0.02 s, the tests
  // see 0.05, 0.03, 0.01 and -0.01, so the fourth frame is the first to listen. The time must be
  // unscaled, because the time scale is 0.
  const bool listening = minimumDisplayTimeLeft <= 0 && !isRunPaused();
  minimumDisplayTimeLeft -= engine::Time::unscaledFrameTime();
  player->ActiveController->ControlState = listening ? CONTROLSTATE::FullControl : CONTROLSTATE::MovementControl;
  // No force is needed, since a listening frame has just set FullControl.
  if (listening && player->lastSwipeType == waitForSwipe) return InputReceived(false);
  // Undoes whatever else was swiped. Without the reset, a swipe made too early would still be in
  // lastSwipeType when listening begins, and would pass as the answer.
  player->ActiveController->ForceStopAllMovement();
  player->lastSwipeType = SWIPETYPE::None;
}

void TutorialSystem::WaitForPanel(engine::Ref<UiCanvas_Tutorial> card) {
  tutorialCanvas = card;
  waitForTutorialPanel = true;
}

void TutorialSystem::waitForTheCard() {
  if (GUIPanels::instance->isPanelActiveOrLoading(overlay)) return Main::SetTimescale(0, false);
  // Must run before the flag is cleared, because InputReceived reads waitForTutorialPanel to
  // decide whether the system is finished.
  InputReceived(true);
  waitForTutorialPanel = false;
  GameUtil::PlaySlowMotion(0.6f, 0.1f, 1);
}

// `force` matters only if a swipe was awaited, since only StartWaitingForInput takes control away.
// After a card with no swipe pending, ControlState is left as it is.
void TutorialSystem::InputReceived(bool force) {
  // Takes the trigger out before counting it, so a second call cannot count the same step twice.
  if (const GLOBALTYPE trigger = std::exchange(triggerType, {}); trigger != GLOBALTYPE{}) countStep(trigger);
  closeOverlay();
  const bool heldBack = std::exchange(waitForSwipe, SWIPETYPE::None) != SWIPETYPE::None;
  if (const engine::Ref<MainCharacterController> player = pupil()) {
    if (force && heldBack) player->ActiveController->ControlState = CONTROLSTATE::FullControl;
    // Forgets the swipe, so that the next step with allowSkipping is not completed by the one that
    // answered this step.
    player->lastSwipeType = SWIPETYPE::None;
    player->MyAnimator->setSpeed(1);
  }
  // Under the pause menu or the quit question, time stays stopped.
  if (!isRunPaused()) Main::SetTimescale(1, true);
  if (waitForTutorialPanel && DataHandler::instance->CheckTutorial()) Done();
}

void TutorialSystem::closeOverlay() {
  const auto screen = GUIPanels::instance->GetInstance<UiCanvas_Tutorial>();
  if (!screen) return;
  screen->HideAll();
  screen->Close();
}

// Returns true if this completes the step.
bool TutorialSystem::countStep(GLOBALTYPE trigger) {
  TutorialAsset& steps = tutorialAsset();
  steps.IncreaseTutorialCount(tutorialId, trigger);
  // FindTutorial logs an error if no step is complete, so the count is checked first.
  if (steps.TutorialDoneCount(tutorialId, trigger) == 0) return false;
  const TutorialAsset::TutorialState step = steps.FindTutorial(tutorialId, trigger);
  Analytics::Instance->TutorialStepDone(step.tutorialId, step.stepId);
  return true;
}

// The only place that looks at tutorialEnd. A step completed through InputReceived is counted and
// reported, but does not set TutorialDone.
void TutorialSystem::TriggerTutorialDone(GLOBALTYPE trigger) {
  if (!countStep(trigger) || !tutorialAsset().FindTutorial(tutorialId, trigger).tutorialEnd) return;
  DataHandler::instance->userData->setIntFlag(IntValueFlag::TutorialDone, true);
  // Save now, because this run has no end, and the player may close the game.
  DataHandler::instance->savePlayerData({.asyncSave = true});
  if (const auto display = GUIPanels::instance->GetInstance<UiCanvas_GamePlay>()) display->ShowTutorialEndHint();
  Done();
}

// Clears the instance first, so that GetOrCreateInstance adds a new system instead of returning
// the one being destroyed.
void TutorialSystem::Done() {
  instance = nullptr;
  engine::destroy(engine::Ref<engine::Component>(this));
}

// Only the waiting ends. No step is counted, and the overlay, the time scale, the animator's speed
// and the control state stay as they are, so a caller that wants the run to go on must restore
// them.
void TutorialSystem::CancelAllTutorials() {
  waitForSwipe = SWIPETYPE::None;
  triggerType = {};
  waitForTutorialPanel = false;
}

engine::Ref<UiCanvas_Tutorial> TutorialSystem::GetTutorialPanel() {
  GUIPanels& screens = *GUIPanels::instance;
  if (!screens.isPanelActive(overlay)) screens.ShowGUIPanel(overlay);
  return tutorialCanvas = screens.GetInstance<UiCanvas_Tutorial>();
}

// --- in the menu

void TutorialSystem::TryShowMenuTutorial(IntValueFlag flag) {
  const std::vector<TutorialAsset::MenuTutorial>& all = tutorialAsset().menuTutorials;
  const auto tutorial = std::ranges::find(all, flag, &TutorialAsset::MenuTutorial::tutorialSaveValue);
  if (tutorial == all.end()) return Log::WriteError("Tutorial not found with saveValue: " + engine::nameOf(flag));
  if (DataHandler::instance->userData->getIntFlag(flag)) return;

  GUIPanels& screens = *GUIPanels::instance;
  // The tutorial's own screen is not open yet and is not counted here: with 1, exactly one panel
  // must be open now. UICanvas_MenuTutorial::init adds its own screen to the number later. With -1
  // the check is skipped.
  const std::int32_t others = tutorial->otherActivePanelsCount;
  if (others >= 0 && others != screens.activePanelCount())
    return Log::WriteError(
        "Unallowed count of panels open or another panel was loading for tutorial: " + engine::nameOf(flag));
  const engine::Ref<GUIPanelBase> screen = screens.GetInstance(tutorial->neededPanel);
  if (!screen) return;
  // The value of GUIPANEL and the class of the screen must have the same name; a screen of another
  // class is refused.
  const std::string name = engine::nameOf(tutorial->neededPanel);
  if (screen->classInfo().name != name) return Log::WriteError("Component " + name + " not found");

  const std::optional<Targets> targets = fetchTargets(*screen, tutorial->methodToFetchTargets);
  // Null has already been logged by fetchTargets. An empty list means that the screen did answer,
  // but with nothing to press.
  if (!targets) return;
  if (targets->empty()) return Log::WriteError("ShowMenuTutorial: Missing targets.");
  screens.ShowGuiPanelAsync(GUIPANEL::UICanvas_MenuTutorial,
      UICanvas_MenuTutorial::GetArgs(flag, *targets, others, tutorial->cutoutOnly, tutorial->forceFullParent));
}

// Calls the operation `method` of the screen, which offers the targets. Logs an error and returns null if there are
// none.
std::optional<TutorialSystem::Targets> TutorialSystem::fetchTargets(
    engine::Component& screen, const std::string& method) {
  const engine::Operation* const operation = screen.classInfo().findOperation(method);
  if (!operation) {
    Log::WriteError("Needed method for tutorial not found: " + method);
  } else if (operation->parameterCount > 0) {
    Log::WriteError("Needed method for tutorial takes parameters. Not handled.");
  } else {
    // Removes any offer left from an earlier call, so that what is found after the call can only
    // come from this operation.
    offeredTargets.reset();
    operation->call(screen, nullptr);
    // Moves the offer out and leaves the member empty.
    if (offeredTargets) return std::exchange(offeredTargets, {});
    Log::WriteError("Invalid return type for tutorial method");
  }
  return {};
}
