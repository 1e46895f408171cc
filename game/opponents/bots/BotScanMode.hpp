#pragma once

#include "engine/base/Math.hpp"
#include "engine/time/Routine.hpp"
#include "game/opponents/bots/AutopilotSkillLevel.hpp"
#include "game/opponents/bots/LaneState.hpp"
#include "game/runner/movement/MovementState.hpp"

#include <array>
#include <vector>

class AutopilotController;
namespace engine {
struct RayHit;
}

// A driver's simpler way to decide: it sweeps a box along its three lanes for holes, ramps and trampolines, or plays
// lists of gestures. It steers chase objects, and runners whose template asks for it; the bots of a race have a brain.
class BotScanMode {
public:
  ENUM_IN_CLASS(AutopilotAction, std::uint8_t, Wait100ms, InputLeft, InputRight, InputUp, InputDown, Hold200ms, Count)

  struct ActionSequence {
    float score = 0;
    std::array<float, 5> distances{};  // free metres to the left, to the right, straight on, above and below
    std::int32_t currentLane = 0;
    MOVEMENTSTATE currentState{};
    std::vector<AutopilotAction> autopilotActions;
    bool isBad = false;
    bool operator==(const ActionSequence&) const = default;
  };

  static constexpr std::size_t maxActionSequences = 100;
  static constexpr float minScore = 0;  // of a sequence that is kept
  static constexpr float minLaneDistance = 12;
  static constexpr float raycastMinDist = 0.01f;

  // The driver owns it.
  explicit BotScanMode(AutopilotController& driver);
  ~BotScanMode() { StopExecuting(); }

  void Tick();

  // --- lanes

  // IsBad when no lane is worth it. Below the best skill it is sometimes a random action.
  LaneState GetSafeLane(std::int32_t startLane, float range, AutopilotSkillLevel skill);
  // The box that it sweeps, as wide as that lane and its neighbours.
  static void GetBoxcastCenterAndHalfExtents(
      std::int32_t startLane, const engine::Vector3& pos, engine::Vector3& halfExtents, engine::Vector3& center);
  bool IsCurrentLaneSafe(float minSafeDistance) const;
  static std::int32_t CalculatePointsForLane(const LaneState& laneState, const engine::Vector3& currentPos);
  // Makes up its mind once for each of them.
  bool PreferTrampoline(float obstacleZ);
  bool PreferRamp(float obstacleZ);

  // --- lists of gestures

  std::vector<ActionSequence> actionSequences;  // that went well, the best first
  float totalScore = 0;
  ActionSequence GetNextSequence(float minDistance) const;
  void AddNewActionSequence(const ActionSequence& sequence);
  void DestroyCurrentSequence();
  bool isRunningSequence() const { return sequenceExecution.isRunning(); }
  void StopExecuting() { sequenceExecution.kill(); }

private:
  void tickChaseObject();
  void CheckHits();
  void CollisionDeath();
  void CheckBestLaneMissionObject();

  void tickRunner();
  void CheckPersonalityBehaviour();
  void easeStartBoost();
  void leaveDroneInTime();
  void reportIfStuck();
  void jumpOffDroneAtLast();
  void lookAndAct();
  bool CheckBestLaneBasicRunner();
  void TrackBasicRunnerOnObstacle();
  void driftHome();

  void noteHit(const engine::RayHit& hit, std::int32_t startLane);
  const LaneState* helpfulLane();
  LaneState bestScoredLane();
  engine::Routine ExecuteCurrentActionSequence();

  AutopilotController& driver;
  float skipRampZ = 0;
  float liftTimer = 0, liftExitTime = 0;
  std::int32_t framesLifting = 0;
  float timeSinceLaneChange = 0, nextLaneChangePossible = 0;
  float stuckCheckTimer = 0;
  std::int32_t stuckCheckCounter = 0;  // seconds without progress
  engine::Vector3 lastPosition;
  ActionSequence currentSequence;
  engine::RoutineHandle sequenceExecution;
};
