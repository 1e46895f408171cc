#pragma once

#include "engine/physics/Physics.hpp"
#include "game/opponents/bots/LaneState.hpp"

#include <optional>

class AutopilotController;
class BasicRunnerController;
class LaneObject;

// One look of a bot at the track from where it is now, and what it makes of it. It sees nothing but what a few lines
// hit. A side is -1 for the left and +1 for the right.
class BotLaneProbes {
public:
  using Vector3 = engine::Vector3;

  explicit BotLaneProbes(AutopilotController& driver);

  // The nearest obstacle, ramp or trigger; the start of a zipline is nothing.
  static engine::RayHit CastLaneObject(const Vector3& start, const Vector3& end);
  // What a hit means for this lane. The sight of the finish line ends the driver's decisions.
  LaneState LaneAnalytics(std::int32_t lane, const engine::RayHit& hit);
  // Both in one, for the lane that far beside the bot's.
  LaneState look(std::int32_t side, const Vector3& start, const Vector3& end);

  // Where to go and what to do there. `straight` is the bot's own lane.
  LaneState InGroundControll(LaneState& straight);
  // False when the air holds nothing to decide.
  bool InAirControl(LaneState& straight);
  // Above a hole with no jump left: a wall, or else ground at a side.
  void OutOfJump(LaneState& straight);
  // The lane of a wall to run along; IsBad when there is none.
  LaneState FindWallrunLane(std::int32_t lane, const Vector3& start);
  // Trampolines before ramps before windows before free lanes.
  std::optional<LaneState> GetLanePrefer(
      const LaneState& left, const LaneState& right, float dodge, const Vector3& hitPoint);
  bool HoleBeside(std::int32_t side, float distance);

private:
  // Each call is a new roll. A bot that does not notice an obstacle or a hole runs on as if it were not there.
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
  // The point of the ground that far ahead in that lane.
  Vector3 groundAhead(std::int32_t side, float distance) const;

  AutopilotController& driver;
  const BasicRunnerController& runner;
  const std::int32_t currentLane;
  const Vector3 feet;
  const Vector3 waist;
  const float dodgeDistance;  // how far ahead a change of lane has to be free
};
