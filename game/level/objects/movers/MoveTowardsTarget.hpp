#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Ref.hpp"
#include "engine/time/RoutineHandle.hpp"

#include <memory>
#include <string>

class LaneObject;
namespace engine {
class Routine;
class Transform;
}  // namespace engine

// Flies a lane object to a place, with its colliders off, for at most ten seconds. A collectable that lands at the
// player is handed over. Made with std::make_shared; while one flight runs no other starts.
class MoveTowardsTarget : public std::enable_shared_from_this<MoveTowardsTarget> {
public:
  static constexpr float minDistSquared = 0.81f;  // nearer is there
  static constexpr float MaxFlyDuration = 10;

  explicit MoveTowardsTarget(engine::Ref<engine::Transform> transform) : myTransform(transform) {}

  bool isMovingTowardsTarget() const { return moveTowards.isRunning(); }
  // What was shrunk grows back on the way.
  void PerformMoveTowardsInParabola(
      const engine::Vector3& target, float speed, float arcHeight, engine::Ref<LaneObject> laneObject);
  // With a hop, after something that moves; not if that is ahead.
  void PerformMoveTowardsTarget(engine::Ref<engine::Transform> target, float speed);
  // With a hop, ever faster.
  void PerformMoveTowardsTarget(const engine::Vector3& target, float speed, float jumpHeightModifier);

  // Ends the flight where it is, once; the lane object collides again and forgets this mover.
  void HandleDestroyComponent();
  void TryCollectingLaneObject();
  std::string ToString() const;

  bool cleaned = false;

private:
  using Self = std::shared_ptr<MoveTowardsTarget>;  // a flight keeps its mover
  engine::Routine parabola(Self self, engine::Vector3 target, float speed, float arcHeight);
  engine::Routine chase(Self self, engine::Ref<engine::Transform> target, float speed);
  engine::Routine accelerate(Self self, engine::Vector3 target, float speed, float jumpHeightModifier);
  void start(engine::Routine flight);
  void link(engine::Ref<LaneObject> laneObject);
  // Both end the flight when they say no.
  bool exists();
  bool goesOn();
  bool hasArrived(const engine::Vector3& target) const;
  void finish(const engine::Vector3& target);

  engine::RoutineHandle moveTowards;
  engine::Ref<LaneObject> MyLaneObject;
  engine::Ref<engine::Transform> myTransform;
};
