/*
 * Fills the lobby before a round: init draws names and skins for the opponents into Main, writes
 * the race texts, adds the player's card and schedules one delayed routine per opponent. Each
 * routine raises runnerCount and calls showRunner, which picks the content of the card from that
 * count. TotalWaitTime has its final value after init, because ShowCells adds up the delays there.
 * closing switches to the music of the race's location.
 */
#include "game/meta/screens/race/UiCanvas_Matchmaking.hpp"

#include "engine/animation/Animator.hpp"
#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/screens/race/CurrentRound.hpp"
#include "game/opponents/bots/NamingGenerationAsset.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/presentation/audio/LocationToMusicAsset.hpp"
#include "game/ui/cells/UiContent_MatchmakingCell.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/Tools.hpp"

COMPONENT(UiCanvas_Matchmaking, GUIPanel);

void UiCanvas_Matchmaking::init(const PanelArgs&, const LinkedLoads&) {
  Main& main = *Main::instance;
  numberOfOpponents = CurrentRound::runners() - 1;
  main.opponentNames = ResLoad::instance->namingAsset->GetRandomNames(numberOfOpponents + 1);
  // showRunner reads the names with at(), so the list must cover indexes 0 to numberOfOpponents -
  // 1 even if fewer names came back.
  main.opponentNames.resize(static_cast<std::size_t>(numberOfOpponents + 1));
  main.GenerateSkinIndex(numberOfOpponents);

  const RaceModule& race = *RaceModule::Instance();
  raceIndexText->setText(
      Tools::StringFormat(Loc::getString(Loc::ID::txt_race_number), {std::to_string(race.RaceIndex() + 1)}));
  raceNameText->setText(Loc::translated(race.Race().name));
  // The label's own text is the format and is overwritten here, so its placeholder is gone
  // afterwards.
  ReachTopText->setText(Tools::StringFormat(ReachTopText->text(), {std::to_string(CurrentRound::QualifyingCount())}));
  qualifyText->setText(CurrentRound::qualifyingRule());
  CurrentRound::showOn(*qualifyingAnim, "Result");

  // Must be saved before the first showRunner, which replaces the label's text with the numbers.
  format = runnersText->text();
  showRunner();
  ShowCells();
  main.RuntimeStatisticsValues->isLevelStartInstant = false;
}

// Shows the opponents at irregular intervals, spread over the minimum duration of the lobby.
void UiCanvas_Matchmaking::ShowCells() {
  const float wait = ResLoad::instance->GeneralConfigs->MatchMakingMinimumWaitInSeconds;
  for (std::int32_t opponent = 0; opponent < numberOfOpponents; ++opponent) {
    // A negative wait counts as 1 second. Each gap lies between 0 and 2 * step: with 6 seconds and
    // 4 opponents the step is 1.5, the first opponent has no delay, and the others follow after
    // gaps of 0 to 3 seconds, so the last comes after 9 seconds at most.
    const float step = (wait < 0 ? 1 : wait) / static_cast<float>(numberOfOpponents);
    if (opponent > 0) accumulatedDelay += step + engine::Random::range(-step, step);
    startRoutine(DelayedShowCell(accumulatedDelay));
  }
}

// Needs no opponent index: whichever routine wakes next shows the next opponent in the list.
engine::Routine UiCanvas_Matchmaking::DelayedShowCell(float delay) {
  co_await engine::nextFrame;
  co_await engine::seconds(delay);
  ++runnerCount;
  showRunner();
}

// Adds the card of the runner who was found last.
void UiCanvas_Matchmaking::showRunner() {
  runnersText->setText(
      Tools::StringFormat(format, {std::to_string(runnerCount), std::to_string(numberOfOpponents + 1)}));

  engine::SceneObject& card = *engine::instantiate(runnerCell, runnerCell->transform().parent());
  card.setActive(true);
  UiContent_MatchmakingCell& cell = *card.getComponent<UiContent_MatchmakingCell>();
  // The player is runner 1, so a count of 1 gives -1 and the player's card, and a count of 2 gives
  // opponent 0.
  if (const std::int32_t opponent = runnerCount - 2; opponent >= 0) {
    cell.SetRunnerName(Main::instance->opponentNames.at(static_cast<std::size_t>(opponent)));
    cell.SetPotrait(CurrentRound::opponentPortrait(opponent));
  } else {
    cell.SetRunnerName(PlayerProgressModule::instance()->customization->value.DisplayName());
    cell.SetPotrait(CurrentRound::playerPortrait());
    card.getComponent<engine::Image>()->setColor(playerCellColor);
  }
}

void UiCanvas_Matchmaking::closing() {
  if (!DataHandler::instance->isMusicEnabled()) return;
  const auto tracks =
      ResLoad::LoadBundleAsset<LocationToMusicAsset>("XFiles/Audio/LocationToMusicAsset", ResLoad::AssetExtension);
  if (tracks) AudioSystem::instance->playBackgroundMusic(tracks->Get(RaceModule::Instance()->Race().location).music);
}
