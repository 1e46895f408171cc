#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/runner/movement/MovementState.hpp"

#include <string>
#include <vector>

namespace engine {
class Animator;
class CapsuleCollider;
class Renderer;
class SphereCollider;
}  // namespace engine

// Something to be chased: it keeps its distance ahead of the player, along the ground or floating over what stands
// there, and changes lane, jumps and slides when the AutopilotController on its object says so. No race has one.
class MissionObject : public engine::Behaviour {
public:
  // Each is ignored while the object is busy with something that rules it out.
  void ChangeLane(std::int32_t lane);
  void Jump(float /*swipeDistance*/ = 0);
  void Slide(float /*swipeDistance*/ = 0);

  void SetDistToplayer(float distance) { distFromPlayer = distance; }
  void SetActiveCollider(engine::Ref<engine::Collider> collider);
  void EnableVisuals(bool enable);

  MOVEMENTSTATE movementState = MOVEMENTSTATE::Running;  // Dead: it stays where it is
  std::int32_t currentLane = 0;
  bool LaneChangeInProgress = false, JumpInProgress = false, SlideInProgress = false, OnHighGround = false;
  engine::Vector3 Movement;  // of this frame
  engine::Ref<engine::Collider> ActiveCollider;
  float totalDistanceRan = 0;
  bool isReached = false;  // its distance is used up

  // --- from its template; metres

  float distFromPlayer = 50;
  bool useDistFromPlayer = true;
  float fixedDistanceMod = 0;  // on top of that
  float distToTravelMax = 0;
  bool floatOverObjects = false;
  float heightModifier = 0;    // above what it floats over
  float fallingSpeed = 0.99f;  // what a frame leaves of the height that it had over an obstacle
  float raycastOffset = 2;
  std::string animTriggerName;  // fired now and then
  engine::Ref<engine::Animator> animator;
  engine::Ref<engine::SphereCollider> StandCollider;
  engine::Ref<engine::CapsuleCollider> SlideCollider;

  void onStart() override;
  void onLateFrame() override;
  void onTrigger(engine::Ref<engine::Collider> other) override;

  // clang-format off
  FIELDS(distFromPlayer, useDistFromPlayer, fixedDistanceMod, distToTravelMax, floatOverObjects, heightModifier,
         fallingSpeed, raycastOffset, animTriggerName, animator, StandCollider, SlideCollider, currentLane)
  // clang-format on

private:
  void InitMissionObj();
  void CheckMissionObject();
  void CalcPosition();
  void floatTowards(float goalZ, engine::Ref<engine::Collider> below);
  void followGround(float groundPosY);
  void play(std::int32_t trigger);
  engine::Routine changingLane(std::int32_t lane);
  engine::Routine jumping();
  engine::Routine sliding();

  engine::Ref<engine::Transform> player;
  float distToTravel = 0;
  float targetLaneX = 0;
  float heightModifierFromRaycast = 0;
};
