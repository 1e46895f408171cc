/*
 * Keeps the record of a round, frame by frame: how long frames took, which states the player went
 * through, and whether each runner makes headway and keeps to the rules of its SolidsWatch.
 * afterFrame() settles whether the player rests before it calls follow(), which does not count a
 * resting player as stuck.
 */
#include "tools/races/RoundWatch.hpp"

#include "engine/time/Time.hpp"
#include "game/framework/flow/RuntimeStatisticsBase.hpp"
#include "game/level/LevelController.hpp"
#include "game/opponents/bots/AutopilotController.hpp"
#include "game/opponents/race/RaceRankingHandling.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"

#include <algorithm>
#include <iostream>
#include <numeric>

RoundWatch::RoundWatch(bool playerIsAimless_) : playerIsAimless(playerIsAimless_) {
  // The order is kept, and afterFrame() takes the first runner for the player.
  for (const auto& character : LevelController::instance->raceRanking->characterControllers)
    runners.push_back({.runner = character->BasicRunner,
        .z = character->transform().position().z,
        .solids = SolidsWatch(character->BasicRunner)});
}

void RoundWatch::afterFrame(float tookMicros) {
  frameMicros.push_back(tookMicros);
  seconds += engine::Time::frameTime();
  const BasicRunnerController& player = *runners.front().runner;
  metres = player.Position().z;
  if (std::ranges::count(states, player.MovementState()) == 0) states.push_back(player.MovementState());
  playerRests = player.isHaltAllMovement || (playerIsAimless && hangsOfItsOwnAccord(player));
  for (Progress& progress : runners) follow(progress);
}

// The counts are stored only while he is free, so in a hang they show what he has tried since. If
// it began with 3 left and 5 right, he still rests at 4 and 5, but no longer at 4 and 6.
bool RoundWatch::hangsOfItsOwnAccord(const BasicRunnerController& player) {
  const std::int32_t left = RuntimeStatisticsBase::Get(RUNTIMESTAT::CountSwipeLeft);
  const std::int32_t right = RuntimeStatisticsBase::Get(RUNTIMESTAT::CountSwipeRight);
  if (player.IsIn(MOVEMENTSTATE::WallClimb) && player.ClimbingBlocked)
    return left == leftSwipes || right == rightSwipes;
  leftSwipes = left;
  rightSwipes = right;
  return false;
}

void RoundWatch::follow(Progress& progress) {
  const BasicRunnerController& runner = *progress.runner;
  const engine::Vector3 position = runner.Position();
  // The track is built for the player: a bot that is far ahead has to wait for it.
  const auto driver = runner.getComponent<AutopilotController>();
  // The player is ruled out before driver is used, since he may have no autopilot; a bot must have
  // one.
  const bool waits = !runner.IsPlayerController && driver->isBlocked(AutopilotController::WaitForBlockActive);
  if (const SolidsFault fault = progress.solids.check(waits); fault != SolidsFault::None) {
    ++faults.at(engine::toInt(fault));
    std::cerr << "races: after " << seconds << " s " << runner.name() << ' ' << engine::nameOf(fault) << ' '
              << progress.solids.details() << '\n';
  }
  // Headway means a whole metre beyond the last mark, so creeping within it does not restart the
  // ten seconds.
  if (position.z >= progress.z + 1 || runner.goalReached || waits || (runner.IsPlayerController && playerRests)) {
    progress.z = position.z;
    progress.since = seconds;
  } else if (seconds - progress.since >= 10 && !std::exchange(progress.wasStuck, true)) {
    ++stuck;
    std::cerr << "races: " << runner.name() << " is stuck at " << position.x << ", " << position.y << ", " << position.z
              << " in the state " << engine::nameOf(runner.MovementState()) << '\n';
  }
}

std::int32_t RoundWatch::meanMicros() const {
  return frameMicros.empty()
             ? 0
             : engine::toInt32(std::accumulate(frameMicros.begin(), frameMicros.end(), 0.0) / frameMicros.size());
}

std::int32_t RoundWatch::slowMicros() const {
  std::vector<float> slowestFirst = frameMicros;
  std::ranges::sort(slowestFirst, std::greater{});
  // Sorted from slow to fast, 3600 frames give entry 3, which three others equal or exceed. With
  // fewer than 1000 frames it is the slowest one.
  return slowestFirst.empty() ? 0 : engine::toInt32(slowestFirst[slowestFirst.size() / 1000]);
}
