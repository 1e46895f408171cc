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

// A simpler way to decide than `BotMovement`. It sweeps a box along three lanes for holes, ramps and trampolines, or
// plays lists of gestures. It steers chase objects, and runners whose template asks for it. The bots of a race use
// `BotMovement`.
class BotScanMode {
public:
  ENUM_IN_CLASS(AutopilotAction, std::uint8_t, Wait100ms, InputLeft, InputRight, InputUp, InputDown, Hold200ms, Count)

  struct ActionSequence {
    float score = 0;
    std::array<float, 5> distances{};  // free metres to the left, to the right, ahead, above and below
    std::int32_t currentLane = 0;
    MOVEMENTSTATE currentState{};
    std::vector<AutopilotAction> autopilotActions;
    bool isBad = false;
    bool operator==(const ActionSequence&) const = default;
  };

  static constexpr std::size_t maxActionSequences = 100;
  static constexpr float minScore = 0;  // lowest score of a sequence that is kept
  static constexpr float minLaneDistance = 12;
  static constexpr float raycastMinDist = 0.01f;

  // `driver` owns this object.
  explicit BotScanMode(AutopilotController& driver);
  ~BotScanMode() { StopExecuting(); }

  void Tick();

  // --- lanes

  // Returns a lane with the flag `IsBad` if no lane is worth a change. Below the highest skill, the result is sometimes
  // a random action.
  LaneState GetSafeLane(std::int32_t startLane, float range, AutopilotSkillLevel skill);
  // Returns the box to sweep, which covers the lane and its neighbours.
  static void GetBoxcastCenterAndHalfExtents(
      std::int32_t startLane, const engine::Vector3& pos, engine::Vector3& halfExtents, engine::Vector3& center);
  bool IsCurrentLaneSafe(float minSafeDistance) const;
  static std::int32_t CalculatePointsForLane(const LaneState& laneState, const engine::Vector3& currentPos);
  // These decide once for each ramp or trampoline.
  bool PreferTrampoline(float obstacleZ);
  bool PreferRamp(float obstacleZ);

  // --- lists of gestures

  std::vector<ActionSequence> actionSequences;  // sequences that went well, the best first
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
