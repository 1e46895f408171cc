#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/opponents/bots/BotBehaviorAsset.hpp"
#include "game/opponents/bots/BotPersonalityAsset.hpp"
#include "game/opponents/bots/LaneState.hpp"

#include <limits>
#include <memory>

class BasicRunnerController;
class BotMovement;
class BotScanMode;
class LaneObject;
class MissionObject;
enum class CONTROLSTATE : std::int32_t;
enum class MOVEMENTSTATE : std::int32_t;

// Drives the runner on its object with the same gestures as a player. Every bot has one, and so has the player's runner
// in autoplay. It carries out the decisions of its brain (`BotMovement`) or, if a template asks for it, of its scan
// mode (`BotScanMode`).
class AutopilotController : public engine::Behaviour {
public:
  using AutopilotSkillLevel = ::AutopilotSkillLevel;
  using LaneStates = ::LaneStates;

  AutopilotController();
  ~AutopilotController() override;

  // --- start and finish

  // Lets the runner start and creates a new brain.
  void StartAutopilot();
  // Takes control of the player's runner while it runs, with the skill and behaviour of the best bot.
  void StartAutoplay();
  // Stops the runner, which then waits in its start pose.
  void StopAutopilot();
  // Stops the boost routine. The runner keeps its current boost.
  void StopBoosting() { boostRoutine.kill(); }
  // Called when the runner has come to rest behind the finish line.
  void RunEnd();
  // Moves the runner to `toPos` in the next frame, unless it is already further ahead. From then on it is held at the x
  // of `toPos`.
  void Teleport(const engine::Vector3& toPos);
  void Death(float zPos);

  // These members are set by the code that creates or starts the bot.
  std::int32_t skill = 0;  // chance in percent that the bot reacts to an obstacle
  BotBehaviorAsset::BotLevel level{};
  BotBehaviorAsset::BehaviorDefinition behavior;
  float nextBoost = 0;  // seconds of running before the next boost
  bool isMainPlayer = false;
  // Only the scan mode uses these three.
  AutopilotSkillLevel skillLevel = AutopilotSkillLevel::Medium;
  BotPersonalityAsset::Personality personality;
  float startBoost = 0;  // duration of the boost at the start, in seconds

  bool Finishsing = false;  // has crossed the finish line and is no longer steered
  bool Finished = false;    // has come to rest

  // --- settings of the template

  // These two are searched for on the object if they are null.
  engine::Ref<BasicRunnerController> basicRunner;
  engine::Ref<MissionObject> missionObject;
  bool useNewBotMechanics = true;   // use the brain, not the scan mode
  std::int32_t interval = 4;        // frames between two checks of the track
  bool onlyFollowTriggers = false;  // the scan mode does not check the track
  bool useSequences = false;        // the scan mode plays lists of gestures instead of checking the lanes
  bool randomizeActions = false;    // the lists are long and random
  bool alwaysPreferTrampoline = false;
  bool alwaysPreferRamp = false;

  // --- for the brain and the scan mode

  enum AutopilotBlockers : std::int32_t {
    None = 0,
    WaitForWorldZ = 1,       // until the runner reaches `pausedUntilWorldZ`
    WaitForJumpStart = 2,    // for one check, which stores the end of the jump
    WaitForBlockActive = 4,  // until the track ahead is built
    LevelCompleted = 8,      // the bot has seen the finish line
  };
  static constexpr float swipeDistance = 1000;

  std::int32_t autopilotBlockers = None;
  float pausedUntilWorldZ = -std::numeric_limits<float>::infinity();
  engine::Vector3 jumpEndPos;
  void EnableBlocker(AutopilotBlockers blocker) { autopilotBlockers |= blocker; }
  bool isBlocked(AutopilotBlockers blocker) const { return (autopilotBlockers & blocker) != 0; }
  void SetPausedUntilWorldZ(float z);
  // Ends the waits for a place and for a jump if they are over. Returns false while the place is still ahead.
  bool passWaits();

  // Returns true in every `interval`-th frame, or if `checkSafeLaneAgainImmediate` is set. Always returns false while
  // the time scale is 0.
  bool IsCheckFrame();
  bool checkSafeLaneAgainImmediate = false;
  std::int32_t frameCountOffset = 0;  // random, so that the bots do not all check in the same frame

  // The lane to take and the action to do there. No action is pending while its flags are 0.
  LaneState safeLane{0, 0};
  LaneStates laneStates;
  // Does the next step of `safeLane` if it is due.
  void PerformBasicRunnerAction();
  void ActionTaken(bool clearBadLanes, std::int32_t clearFlags);
  std::int32_t framesSinceAction = 0;
  std::vector<std::int32_t> badLanes;  // lanes that the scan mode has crossed since its last action
  float skipTrampolineZ = 0;           // the scan mode ignores trampolines before this z
  void swipeTo(std::int32_t side);     // changes lane: to the left if `side` is negative, otherwise to the right
  // Changes to a random side, or to the other one if the track ends there.
  void SafeLandingClimbingBlocked();
  bool isChangingLane() const;
  // Returns true if the runner climbs a wall without moving sideways.
  bool isClimbingStraight() const;

  // Decides at random, or always if `force` is true, for a quick landing. Otherwise waits until the obstacle is
  // reached.
  void SafeLanding(LaneState& laneState, bool force);
  static bool MakeDecision(float percentage, std::int32_t min = 0, std::int32_t max = 100);
  bool CanJumpOver(const LaneState& laneState, const engine::Vector3& currentPos) const;
  static bool CanJumpOver(const LaneObject& laneObject);
  static bool IsMovementStateOkForJump(MOVEMENTSTATE state);
  static bool IsInRange(float a, float b, float range) { return b - range < a && a < b + range; }
  float GetRandomActionChance() const;

  float boostUsed = 0;  // seconds counted towards the next boost
  engine::RoutineHandle boostRoutine;
  // Boosts until the stamina is used up or the player is near.
  engine::Routine Boosting();
  bool InPreventBoostRange() const;

  std::unique_ptr<BotMovement> autopilotMachenics;  // the brain
  std::unique_ptr<BotScanMode> scanMode;            // created in `onStart` if `useNewBotMechanics` is false

  void onCreate() override;
  void onStart() override;
  void onFrame() override;
  void onDisable() override;
  void onDestroy() override;

  // clang-format off
  FIELDS(basicRunner, missionObject, useNewBotMechanics, interval, onlyFollowTriggers, useSequences, randomizeActions,
         alwaysPreferTrampoline, alwaysPreferRamp, skillLevel)
  // clang-format on

private:
  void CheckBlockActivePosition();
  void CheckPendingTeleport();
  void approachSafeLane();
  void slide();
  void jump(std::int32_t reason, float pauseBeyondObstacle);
  bool JumpTimingOk() const;
  bool SlideTimingOk() const;

  CONTROLSTATE controlAfterWaiting{};  // the control state to restore after a wait for the track
  bool isBoosting = false;
  bool hasTeleport = false;
  engine::Vector3 telePosition;
};
