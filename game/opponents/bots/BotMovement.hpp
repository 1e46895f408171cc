#pragma once

#include "game/opponents/bots/BotConfigAsset.hpp"
#include "game/opponents/bots/LaneState.hpp"

class AutopilotController;
class BasicRunnerController;

// The brain of a bot. It keeps the bot near the player, decides when to boost, gets it off walls and off the drone, and
// passes the lane and action chosen by `BotLaneProbes` to the bot's `AutopilotController`.
class BotMovement {
public:
  using BotSkill = BotConfigAsset::BotSkill;
  static constexpr float MaxDistanceBehidePlayer = 35;
  static constexpr float MoveToPlayerPozitionZ = -10;

  // `controller` owns this object and must have a runner.
  explicit BotMovement(AutopilotController& controller);

  void Tick();
  // Keeps the bot near the player: applies the rules of the bot's level, one at a time.
  void CheckSkill();
  LaneState FindSafeLane();
  // Moves a good bot that has fallen far behind to a place near the player. The game does not call this.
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

  // The lane that the bot has just left, which it may not take again for half a second.
  std::int32_t preventBackLane = LaneState::noLane;
  float elapse = 0;

  // The rule that is active.
  bool performing = false;
  BotSkill skillPerformed{};
  bool inFrontCheck = false;
  float skillTarget = 0;  // metres or seconds, depending on the rule
  float boostSec = 0;
};
