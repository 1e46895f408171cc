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

// An object that the player chases. It keeps its distance ahead of the player, on the ground or floating above
// obstacles. The `AutopilotController` on its object tells it to change lane, jump and slide. No race contains one.
class MissionObject : public engine::Behaviour {
public:
  // Each command is ignored while another movement does not allow it.
  void ChangeLane(std::int32_t lane);
  void Jump(float /*swipeDistance*/ = 0);
  void Slide(float /*swipeDistance*/ = 0);

  void SetDistToplayer(float distance) { distFromPlayer = distance; }
  void SetActiveCollider(engine::Ref<engine::Collider> collider);
  void EnableVisuals(bool enable);

  MOVEMENTSTATE movementState = MOVEMENTSTATE::Running;  // `Dead`: the object stays where it is
  std::int32_t currentLane = 0;
  bool LaneChangeInProgress = false, JumpInProgress = false, SlideInProgress = false, OnHighGround = false;
  engine::Vector3 Movement;  // in this frame
  engine::Ref<engine::Collider> ActiveCollider;
  float totalDistanceRan = 0;
  bool isReached = false;  // it has travelled its whole distance

  // --- settings of the template, in metres

  float distFromPlayer = 50;
  bool useDistFromPlayer = true;
  float fixedDistanceMod = 0;  // added to the distance
  float distToTravelMax = 0;
  bool floatOverObjects = false;
  float heightModifier = 0;    // height above the ground or the obstacle below
  float fallingSpeed = 0.99f;  // factor by which the additional height above an obstacle shrinks in each frame
  float raycastOffset = 2;
  std::string animTriggerName;  // trigger that is set from time to time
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
