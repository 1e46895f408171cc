#pragma once

#include "engine/base/Enum.hpp"
#include "engine/base/Math.hpp"
#include "engine/scene/Ref.hpp"
#include "game/runner/skills/LikesAsset.hpp"

#include <cstdint>
#include <string>
#include <vector>

class BasicRunnerController;
class LaneObject;
namespace engine {
class Collider;
}

ENUM(SolidsFault, std::uint8_t, None, PassesThrough, StaysInside, RunsOnAir, HangsOnWall, IsPaidTwice)

// Looks at one runner after every frame, and holds it to what is true of solid things, moving ones included: nobody
// passes through one or stays in it, nobody runs where nothing carries him or is held up while he runs along a wall,
// and no contact pays likes twice.
class SolidsWatch {
public:
  explicit SolidsWatch(engine::Ref<BasicRunnerController> runner_) : runner(runner_) {}

  // The fault that became complete in this frame. One that lasts is told once. Who waits may hang in the air.
  SolidsFault check(bool waits);
  // The obstacle that the last fault was about, if there was one, and where the runner was.
  const std::string& details() const { return details_; }

private:
  // Where the middle of the body was in the frame of a box.
  struct Sighting {
    engine::Ref<engine::Collider> box;
    engine::Vector3 place;
  };

  SolidsFault fault(SolidsFault kind, const engine::Collider* obstacle);
  SolidsFault checkWay();
  SolidsFault checkFooting(bool waits);
  SolidsFault checkWallRun(bool waits);
  SolidsFault checkLikes();
  bool isCarried() const;

  engine::Ref<BasicRunnerController> runner;
  std::vector<Sighting> near, nearBefore;
  float secondsInside = 0, secondsOnAir = 0, secondsHeld = 0, lastHeight = 0, lastZ = 0;
  // Of the player's last contact that was paid for.
  engine::Ref<LaneObject> paidFor;
  LikesAsset::ActionType paidAction{};
  double paidAt = 0;
  std::int32_t swipesThen = 0;
  std::int32_t likes = 0;
  std::string details_;
};
