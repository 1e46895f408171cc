/*
 * Shows a counter that climbs while a race loads. Status updates raise a target in partly random
 * steps, and each frame moves the displayed number one closer to it, so a jump in loading appears
 * as runners joining one by one. The active camera is off from show until the closing animation or
 * closing turns it on again.
 */
#include "game/ui/race/UiCanvas_MultiplayerLobby.hpp"

#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/flow/LoadingScreenBase.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"

#include <algorithm>
#include <utility>

COMPONENT(UiCanvas_MultiplayerLobby, GUIPanel);

namespace {

void playLobbyMusic(BackgroundMusic music) {
  if (DataHandler::instance->isMusicEnabled()) AudioSystem::instance->playBackgroundMusic(music);
}

void switchActiveCamera(bool on) {
  if (MainBase::ActiveCamera) MainBase::ActiveCamera->setEnabled(on);
}

}  // namespace

void UiCanvas_MultiplayerLobby::init(const PanelArgs& args, const LinkedLoads&) {
  if (args.size() != 1) return;
  runnersTotalCount = panelArg<std::int32_t>(args, 0);
  showCount();
  RunnersText->setText(Loc::getString(Loc::ID::txt_runners));
  playLobbyMusic(BackgroundMusic::Menu);
}

void UiCanvas_MultiplayerLobby::show() {
  switchActiveCamera(false);
  // The first runners are added here only if no status has arrived before the screen is shown.
  if (loadingStatus <= LoadingStatus::NotStarted) addSomeRunners();
  if (LoadingScreenBase::_instance) LoadingScreenBase::_instance->ShowScreenDarkenImmediate(true);
}

void UiCanvas_MultiplayerLobby::UpdateLoadingStatus(LoadingStatus newStatus) {
  if (newStatus <= loadingStatus) return;
  loadingStatus = newStatus;
  // From SpeedUpStarted on, the target is the full total, whatever the random steps have added so
  // far.
  if (newStatus < LoadingStatus::SpeedUpStarted)
    addSomeRunners();
  else
    runnersLoaded = runnersTotalCount;
}

void UiCanvas_MultiplayerLobby::addSomeRunners() {
  // With a total of 19, the integer division gives 3, and the random part comes on top. The min
  // keeps the target from passing the total.
  runnersLoaded = std::min(runnersLoaded + runnersTotalCount / 6 + engine::Random::range(1, 3), runnersTotalCount);
}

void UiCanvas_MultiplayerLobby::onFrame() {
  if (loaded >= runnersLoaded) return;
  ++loaded;
  showCount();
}

void UiCanvas_MultiplayerLobby::showCount() {
  // The player is added to both numbers: 0 loaded of 19 opponents reads 1/20.
  RunnersLoadedText->setText(std::to_string(loaded + 1) + "/" + std::to_string(runnersTotalCount + 1));
}

void UiCanvas_MultiplayerLobby::closing() { switchActiveCamera(true); }

void UiCanvas_MultiplayerLobby::StartAnimateClosing() {
  // The exchange lets the routine start once; further calls do nothing.
  if (!std::exchange(closingAnimationBegan, true)) startRoutine(animateClosing());
}

engine::Routine UiCanvas_MultiplayerLobby::animateClosing() {
  playLobbyMusic(BackgroundMusic::In_Game_Theme_1);
  // The camera is on again before the wait, while LobbyFadeOutAnimationFinished turns true only
  // after it.
  switchActiveCamera(true);
  co_await engine::seconds(0.2f);
  animationFinished = true;
}
