#pragma once

#include "game/opponents/bots/BotConfigAsset.hpp"
#include "game/opponents/bots/LaneState.hpp"

class AutopilotController;
class BasicRunnerController;

// The brain of a bot. It keeps the bot near the player, times its boosts, gets it off walls and off the drone, and
// hands its driver the lane and the action that BotLaneProbes has chosen.
class BotMovement {
public:
  using BotSkill = BotConfigAsset::BotSkill;
  static constexpr float MaxDistanceBehidePlayer = 35;
  static constexpr float MoveToPlayerPozitionZ = -10;

  // The driver owns it, and has a runner.
  explicit BotMovement(AutopilotController& controller);

  void Tick();
  // The rubber band: the rules of the bot's level, one at a time.
  void CheckSkill();
  LaneState FindSafeLane();
  // Fetches a good bot that has fallen far behind the player. No race asks for that.
  void CheckPlayerLeaveBehide();

  BotConfigAsset::ConfigGroup configGroup;

private:
  void continueRule(float lead);
  bool applyFirstRule(const std::vector<BotConfigAsset::Config>& rules, bool inFront, float lead);
  void placeAtPlayer(float lead);
  void countTowardsBoost();
  void performPendingAction();
  void chooseLane();
  void TryClimbChangingWindowLane();
  void rideDrone();
  bool SafeRotoDropping();

  AutopilotController& controller;
  BasicRunnerController& basicRunner;

  // The lane that it has just left is not taken again for a moment.
  std::int32_t preventBackLane = LaneState::noLane;
  float elapse = 0;

  // The rule that is running.
  bool performing = false;
  BotSkill skillPerformed{};
  bool inFrontCheck = false;
  float skillTarget = 0;  // metres or seconds
  float boostSec = 0;
};
