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

// Moves a lane object through the air to a target, with its colliders off, for at most ten seconds. A collectable that
// lands at the player is collected. Create it with std::make_shared. A new flight is ignored while another one runs.
class MoveTowardsTarget : public std::enable_shared_from_this<MoveTowardsTarget> {
public:
  static constexpr float minDistSquared = 0.81f;  // square of the distance at which the target counts as reached
  static constexpr float MaxFlyDuration = 10;

  explicit MoveTowardsTarget(engine::Ref<engine::Transform> transform) : myTransform(transform) {}

  bool isMovingTowardsTarget() const { return moveTowards.isRunning(); }
  // An object that was scaled down grows back to full size on the way.
  void PerformMoveTowardsInParabola(
      const engine::Vector3& target, float speed, float arcHeight, engine::Ref<LaneObject> laneObject);
  // Follows a moving target, with a hop at the start. Ends at once if the target is ahead of the object.
  void PerformMoveTowardsTarget(engine::Ref<engine::Transform> target, float speed);
  // Moves with a hop and with growing speed.
  void PerformMoveTowardsTarget(const engine::Vector3& target, float speed, float jumpHeightModifier);

  // Ends the flight at the current position. The lane object's colliders are switched on again, and it releases this
  // mover. Further calls do nothing.
  void HandleDestroyComponent();
  void TryCollectingLaneObject();
  std::string ToString() const;

  bool cleaned = false;

private:
  using Self = std::shared_ptr<MoveTowardsTarget>;  // each flight holds a reference to its mover
  engine::Routine parabola(Self self, engine::Vector3 target, float speed, float arcHeight);
  engine::Routine chase(Self self, engine::Ref<engine::Transform> target, float speed);
  engine::Routine accelerate(Self self, engine::Vector3 target, float speed, float jumpHeightModifier);
  void start(engine::Routine flight);
  void link(engine::Ref<LaneObject> laneObject);
  // Both end the flight if they return false.
  bool exists();
  bool goesOn();
  bool hasArrived(const engine::Vector3& target) const;
  void finish(const engine::Vector3& target);

  engine::RoutineHandle moveTowards;
  engine::Ref<LaneObject> MyLaneObject;
  engine::Ref<engine::Transform> myTransform;
};
