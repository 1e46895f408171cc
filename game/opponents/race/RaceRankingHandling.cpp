/*
 * Feeds the race display with the positions of the runners and keeps a separate list of arrivals.
 * `AddCharacter` fills the list that `onFrame` reads while the race is running, whereas
 * `GoalReached` adds the arrivals that `GetPlayerRanking` searches. Positions are plain z values,
 * and shares divide them by `finishLineZ`, so that has to be set before they mean anything.
 */
#include "game/opponents/race/RaceRankingHandling.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/level/LevelController.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/ui/race/UiCanvas_GamePlay.hpp"

#include <algorithm>

COMPONENT(RaceRankingHandling, engine::Behaviour);

static float zOnCourse(engine::Ref<MainCharacterController> character) { return character->transform().position().z; }

void RaceRankingHandling::AddCharacter(engine::Ref<MainCharacterController> character) {
  characterControllers.push_back(character);
}

float RaceRankingHandling::GetDistanceRemainingPercentage(engine::Ref<MainCharacterController> character) {
  // z = 250 with a finish at 1000 gives 0.25. Until the finish is set it is infinite, and the
  // result is 0.
  return engine::clamp01(zOnCourse(character) / instance->finishLineZ);
}

static bool SortByDistanceAscending(engine::Ref<MainCharacterController> a, engine::Ref<MainCharacterController> b) {
  return zOnCourse(a) < zOnCourse(b);
}

void RaceRankingHandling::SortRanking() { std::ranges::stable_sort(characterControllers, SortByDistanceAscending); }

void RaceRankingHandling::onFrame() {
  const engine::Ref<LevelController> level = LevelController::instance;
  if (!level || !level->RunStarted || level->RunEnding || level->runEndedCalled || !level->gameplayCanvas) return;
  UiCanvas_GamePlay& display = *level->gameplayCanvas;
  const float playerZ = zOnCourse(level->MainCharacterController_);
  display.SetPlayerDistanceRemaining(GetDistanceRemainingPercentage(level->MainCharacterController_));

  // Counts opponents only, in list order, so `SortRanking` changes which opponent an index stands
  // for.
  std::int32_t index = 0;
  engine::Ref<MainCharacterController> nextAhead;
  behindPlayer.clear();
  for (const auto& opponent : characterControllers) {
    if (!opponent || opponent->BasicRunner->IsPlayerController) continue;
    display.SetOpponentDistanceRemaining(index++, GetDistanceRemainingPercentage(opponent));
    const float lead = zOnCourse(opponent) - playerZ;
    // An opponent less than half a metre behind belongs to neither group.
    if (lead <= -0.5f) behindPlayer.push_back(opponent);
    // Keeps the nearest: of leads 10, 30 and 60 with a range of 50, the one at 10 wins.
    if (lead > 0 && lead <= detectionRange && (!nextAhead || zOnCourse(opponent) < zOnCourse(nextAhead)))
      nextAhead = opponent;
  }
  nextAhead ? display.TrackAheadOpponents(nextAhead->transform()) : display.HideAheadOpponentTracker();
  display.RefreshBehindOpponentTracker(behindPlayer);
}

// --- finish line

void RaceRankingHandling::GoalReached(std::string_view name, bool isPlayer) {
  // Taken before the arrival is added, so the first runner gets 0 + 1 = 1.
  const auto rank = static_cast<std::int32_t>(goalReachedPlayers.size()) + 1;
  const GoalDetail arrival{std::string(name), rank, Main::instance->RuntimeStatisticsValues->raceTime, isPlayer};
  goalReachedPlayers.push_back(arrival);
  if (const auto display = LevelController::instance->gameplayCanvas) display->UpdateQualifyText(rank);
  OnGoalReached.send(arrival);
}

std::int32_t RaceRankingHandling::GetPlayerRanking() const {
  const auto arrival = std::ranges::find(goalReachedPlayers, true, &GoalDetail::isPlayer);
  return arrival != goalReachedPlayers.end() ? arrival->rank : 0;
}

std::int32_t RaceRankingHandling::GoalDetail::GetBotIndex() const {
  const std::vector<std::string>& names = Main::instance->opponentNames;
  // The first match counts, so opponents of the same name share an index.
  const auto found = std::ranges::find(names, name);
  return found != names.end() ? static_cast<std::int32_t>(found - names.begin()) : -1;
}
