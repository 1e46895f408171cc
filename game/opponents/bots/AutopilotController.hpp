#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/opponents/bots/BotBehaviorAsset.hpp"
#include "game/opponents/bots/BotPersonalityAsset.hpp"
#include "game/opponents/bots/LaneState.hpp"

#include <memory>

class BasicRunnerController;
class BotMovement;
class BotScanMode;
class MissionObject;

// Drives the runner on its object as a finger would: every bot has one, and so has the player's runner in autoplay. It
// carries out what its brain (BotMovement) decides, or, when a template says so, its scan mode (BotScanMode).
class AutopilotController : public engine::Behaviour {
public:
  using AutopilotSkillLevel = ::AutopilotSkillLevel;

  // Gives the runner its start, and the driver a new brain.
  void StartAutopilot();
  // Takes over the player's runner, as it runs, with the skill and behaviour of the best bot.
  void StartAutoplay();
  // The runner waits at the start.
  void StopAutopilot();
  void StopBoosting();
  // The runner has come to rest behind the goal.
  void RunEnd();
  // In the next frame, unless it is further already; from then on it is held at this x.
  void Teleport(const engine::Vector3& toPos);
  void Death(float zPos);

  // Set by whoever makes or starts the bot.
  std::int32_t skill = 0;  // the chance in percent that it reacts to an obstacle
  BotBehaviorAsset::BotLevel level{};
  BotBehaviorAsset::BehaviorDefinition behavior;
  float nextBoost = 0;  // seconds of running before the next one
  bool isMainPlayer = false;
  AutopilotSkillLevel skillLevel = AutopilotSkillLevel::Medium;
  BotPersonalityAsset::Personality personality;
  float startBoost = 0;  // seconds

  bool Finishsing = false;  // has crossed the line, and is steered no more
  bool Finished = false;    // has come to rest

  engine::Ref<BasicRunnerController> basicRunner;
};
