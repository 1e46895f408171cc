#pragma once

#include "engine/physics/Physics.hpp"
#include "game/opponents/bots/LaneState.hpp"

#include <optional>

class AutopilotController;
class BasicRunnerController;
class LaneObject;

// Checks the track from the bot's current position and decides what to do. It only knows what a few line casts hit. The
// parameter `side` is -1 for the left and +1 for the right.
class BotLaneProbes {
public:
  using Vector3 = engine::Vector3;

  explicit BotLaneProbes(AutopilotController& driver);

  // Returns the nearest obstacle, ramp or trigger. Returns an empty hit if that is the start of a zipline.
  static engine::RayHit CastLaneObject(const Vector3& start, const Vector3& end);
  // Returns the meaning of a hit for this lane. If the hit is the finish line, the bot takes no further decisions.
  LaneState LaneAnalytics(std::int32_t lane, const engine::RayHit& hit);
  // Casts a line and returns the meaning of the hit, for the lane that lies `side` lanes beside the bot's lane.
  LaneState look(std::int32_t side, const Vector3& start, const Vector3& end);

  // Returns the lane to take and the action to do there. `straight` is the bot's own lane.
  LaneState InGroundControll(LaneState& straight);
  // Stores the decision in `straight`. Returns false if there is nothing to decide in the air.
  bool InAirControl(LaneState& straight);
  // Called above a hole when no jump is left. Chooses a wall to run along, otherwise ground at one side.
  void OutOfJump(LaneState& straight);
  // Returns the lane of a wall to run along, with the flag `IsBad` if there is none.
  LaneState FindWallrunLane(std::int32_t lane, const Vector3& start);
  // Prefers trampolines, then ramps, then windows, then free lanes. Returns nullopt if no side can be used.
  std::optional<LaneState> GetLanePrefer(
      const LaneState& left, const LaneState& right, float dodge, const Vector3& hitPoint);
  bool HoleBeside(std::int32_t side, float distance);

private:
  // Each call makes a new random decision. A bot that does not notice an obstacle or a hole runs on as if it were not
  // there.
  bool noticesIt() const;
  bool jumpsRatherThanDodges() const;
  bool slidesRatherThanJumps() const;
  bool triesWallRun() const;

  void judgeObject(LaneState& state, const LaneObject& object, const engine::RayHit& hit);
  void judgeWindow(LaneState& state, const LaneObject& object) const;
  void judgePad(LaneState& state, const LaneObject& object) const;

  LaneState meetObstacle(LaneState& straight, const Vector3& hitPoint);
  LaneState meetHole(LaneState& straight, const Vector3& hitPoint);
  std::optional<LaneState> searchSides(const Vector3& lowStart, const Vector3& hitPoint);
  std::optional<LaneState> wallBeside();
  bool isWallToRunAlong(std::int32_t side, const LaneState& verdict) const;
  bool avoidHoleBelow(LaneState& straight, const Vector3& landing);
  void lookFarBelow(LaneState& straight);
  Vector3 across(std::int32_t side) const;
  // Returns the point on the ground `distance` metres ahead, in the lane on that side.
  Vector3 groundAhead(std::int32_t side, float distance) const;

  AutopilotController& driver;
  const BasicRunnerController& runner;
  const std::int32_t currentLane;
  const Vector3 feet;
  const Vector3 waist;
  const float dodgeDistance;  // metres ahead that must be free for a change of lane
};
