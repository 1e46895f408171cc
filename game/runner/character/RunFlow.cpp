// MainCharacterController: continuing and ending a run.

#include "engine/animation/Animator.hpp"
#include "engine/graphics/CameraBrain.hpp"
#include "engine/time/Routine.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/level/LevelController.hpp"
#include "game/opponents/ghosts/GhostDataRecorder.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/presentation/cameras/CameraController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/character/RunEndScreens.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/race/UiCanvas_ContinueRun.hpp"
#include "game/ui/race/UiCanvas_PauseMenu.hpp"
#include "game/ui/screens/GUIPanels.hpp"

void MainCharacterController::Continue() { ActiveController->Continue(); }

void MainCharacterController::ContinueRun() {
  // For the player this also resumes the energies and fills up Power, before the controller
  // continues.
  SetState(CharacterState::Alive);
  ActiveController->RunContinued();
}

void MainCharacterController::RunResumed() { restoreTimeScale(); }

void MainCharacterController::EndRun() {
  restoreTimeScale();
  ActiveController->RunEnded();
}

void MainCharacterController::EndMultiplayerRun() {
  // The multiplayer controller hears of the end first, while the time scale and the runner are
  // still untouched.
  LevelController::instance->multiplayerController->RunEnded();
  EndRun();
}

// Takes back the real-time modes that `ContinueTimer` may have set, which is done in multiplayer
// only.
void MainCharacterController::restoreTimeScale() {
  // While the pause menu is open the time scale is left alone, so that the game does not start
  // moving behind it.
  if (!UiCanvas_PauseMenu::MenuActive) Main::SetTimescale(1, false);
  if (LevelController::instance->playMode() != PLAYMODE::multiplayer) return;
  if (MyAnimator) MyAnimator->setUpdateMode(engine::AnimatorTime::Scaled);
  CameraController::instance->cameraBrain->setIgnoreTimeScale(false);
}

void MainCharacterController::ShowContinueRunPanel() {
  GUIPanels::instance->ShowGuiPanelAsync(GUIPANEL::UiCanvas_ContinueRun);
}

void MainCharacterController::AutoResumeRun() {
  // Uses the direct call and not the async one, because the next line needs the screen at once.
  GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_ContinueRun);
  if (const auto screen = GUIPanels::instance->GetInstance<UiCanvas_ContinueRun>()) screen->ContinueRunClicked();
}

engine::Routine MainCharacterController::ContinueTimer(
    std::function<void()> callback, float seconds, bool animatorUnscaled, bool cameraUnscaled) {
  continueTimerRunning = true;
  if (animatorUnscaled) MyAnimator->setUpdateMode(engine::AnimatorTime::Real);
  if (cameraUnscaled) CameraController::instance->cameraBrain->setIgnoreTimeScale(true);
  // With `seconds` of 0 or less, the callback runs immediately, without waiting for a frame.
  while (seconds > 0) {
    co_await engine::nextFrame;
    // A cancellation takes effect at the next frame. The animator and the camera then stay in real
    // time until `restoreTimeScale` resets them.
    if (!continueTimerRunning) co_return;
    if (!UiCanvas_PauseMenu::MenuActive) seconds -= MainBase::unscaledDeltaTime;
  }
  // Cleared before the callback, which may start another timer. Clearing it afterwards would
  // cancel that one.
  continueTimerRunning = false;
  callback();
}

void MainCharacterController::SaveGhostData() {
  // Taking the recorder out of the member makes a second call do nothing, so a run is saved once.
  const auto recorder = std::exchange(ghostDataRecorder, nullptr);
  BasicRunner->ghostDataRecorder = nullptr;
  if (!recorder) return;
  // The recording gets its final time and position before it is handed over for saving.
  recorder->endAt(CurrentTimestampMicros(), transform().position());
  LevelController::instance->SaveGhostDataAsync(*recorder, BasicRunner->GetRunDistanceTravelled());
}

std::int32_t MainCharacterController::CurrentTimestampMicros() const {
  return LevelController::instance->runDurationMicros;
}

void MainCharacterController::WinConditionReached(EndGameSituation situation) {
  // Only a multiplayer win is celebrated here; other situations just pause the character. The
  // sequence runs on as a routine while the state is already `Paused`.
  if (situation == EndGameSituation::MultiplayerWin) PlayMissionVictorySequence();
  SetState(CharacterState::Paused);
}

void MainCharacterController::LoadMissionCompletedMenu() {
  RunEndScreens::PlayWinMusic(0.1f);
  GUIPanels::instance->ShowGuiPanelAsync(GUIPANEL::UiCanvas_GameOver);
  UIController::instance->HideResources();
}
