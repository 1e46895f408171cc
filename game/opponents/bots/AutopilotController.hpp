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

// Drives the runner on its object as a finger would: every bot has one, and so has the player's runner in autoplay. It
// carries out what its brain (BotMovement) decides, or, when a template says so, its scan mode (BotScanMode).
class AutopilotController : public engine::Behaviour {
public:
  using AutopilotSkillLevel = ::AutopilotSkillLevel;
  using LaneStates = ::LaneStates;

  AutopilotController();
  ~AutopilotController() override;

  // --- from the start to the goal

  // Gives the runner its start, and the driver a new brain.
  void StartAutopilot();
  // Takes over the player's runner, as it runs, with the skill and behaviour of the best bot.
  void StartAutoplay();
  // The runner waits at the start.
  void StopAutopilot();
  // The runner keeps the boost that it has.
  void StopBoosting() { boostRoutine.kill(); }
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
  // These three act in scan mode only.
  AutopilotSkillLevel skillLevel = AutopilotSkillLevel::Medium;
  BotPersonalityAsset::Personality personality;
  float startBoost = 0;  // seconds

  bool Finishsing = false;  // has crossed the line, and is steered no more
  bool Finished = false;    // has come to rest

  // --- what a template may set

  engine::Ref<BasicRunnerController> basicRunner;  // either of these two; else it is looked for on the object
  engine::Ref<MissionObject> missionObject;
  bool useNewBotMechanics = true;   // the brain, not the scan mode
  std::int32_t interval = 4;        // frames from one look at the track to the next
  bool onlyFollowTriggers = false;  // the scan mode never looks
  bool useSequences = false;        // it plays lists of gestures instead,
  bool randomizeActions = false;    // long random ones
  bool alwaysPreferTrampoline = false;
  bool alwaysPreferRamp = false;

  // --- for those who decide

  enum AutopilotBlockers : std::int32_t {
    None = 0,
    WaitForWorldZ = 1,       // until `pausedUntilWorldZ`
    WaitForJumpStart = 2,    // one look, in which the end of the jump is noted
    WaitForBlockActive = 4,  // until the track ahead is built
    LevelCompleted = 8,      // it has seen the finish line
  };
  static constexpr float swipeDistance = 1000;

  std::int32_t autopilotBlockers = None;
  float pausedUntilWorldZ = -std::numeric_limits<float>::infinity();
  engine::Vector3 jumpEndPos;
  void EnableBlocker(AutopilotBlockers blocker) { autopilotBlockers |= blocker; }
  bool isBlocked(AutopilotBlockers blocker) const { return (autopilotBlockers & blocker) != 0; }
  void SetPausedUntilWorldZ(float z);
  // Ends the waits for a place and for a jump as far as they are over; false while the place is still ahead.
  bool passWaits();

  // Every `interval`-th frame, and at once when that was asked for; never while time stands still.
  bool IsCheckFrame();
  bool checkSafeLaneAgainImmediate = false;
  std::int32_t frameCountOffset = 0;  // so that bots do not all look in the same frame

  // Where to go and what to do there; nothing is pending while its flags are 0.
  LaneState safeLane{0, 0};
  LaneStates laneStates;
  // The next step of `safeLane`, if its moment has come.
  void PerformBasicRunnerAction();
  void ActionTaken(bool clearBadLanes, std::int32_t clearFlags);
  std::int32_t framesSinceAction = 0;
  std::vector<std::int32_t> badLanes;  // that the scan mode has drifted through since
  float skipTrampolineZ = 0;           // the scan mode ignores those before it
  void swipeTo(std::int32_t side);     // below 0 left
  // To a random side, unless the track ends there.
  void SafeLandingClimbingBlocked();
  bool isChangingLane() const;
  // At a wall, and not moving sideways.
  bool isClimbingStraight() const;

  // Makes it a quick landing by chance, or else waits until the obstacle is reached.
  void SafeLanding(LaneState& laneState, bool force);
  static bool MakeDecision(float percentage, std::int32_t min = 0, std::int32_t max = 100);
  bool CanJumpOver(const LaneState& laneState, const engine::Vector3& currentPos) const;
  static bool CanJumpOver(const LaneObject& laneObject);
  static bool IsMovementStateOkForJump(MOVEMENTSTATE state);
  static bool IsInRange(float a, float b, float range) { return b - range < a && a < b + range; }
  float GetRandomActionChance() const;

  float boostUsed = 0;  // seconds towards the next boost
  engine::RoutineHandle boostRoutine;
  // Until its stamina is spent or the player is near.
  engine::Routine Boosting();
  bool InPreventBoostRange() const;

  std::unique_ptr<BotMovement> autopilotMachenics;  // the brain
  std::unique_ptr<BotScanMode> scanMode;            // from its first frame on, without `useNewBotMechanics`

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

  CONTROLSTATE controlAfterWaiting{};  // for track that is not built yet
  bool isBoosting = false;
  bool hasTeleport = false;
  engine::Vector3 telePosition;
};
