#pragma once

#include "engine/base/Math.hpp"
#include "engine/physics/Physics.hpp"
#include "engine/scene/Behaviour.hpp"
#include "game/opponents/ghosts/GhostDataForward.hpp"
#include "game/runner/movement/ControlState.hpp"

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

class MainCharacterController;
struct BaseMovementSettings;

// Whatever moves along the track by its own rules: the speed model, and the pipeline of a frame (see Step). There are
// no forces: a movement is swept through the world, what it meets may change it, and then it is applied. A frame that
// would carry it further than its probes reach is taken in several such steps.
class MovingObject : public engine::Behaviour {
public:
  using BaseMovementSettings = ::BaseMovementSettings;

  static constexpr int MaxRaycastHits = 20;
  static inline float MaxMovementPerFrame = 5;  // metres forward

  const BaseMovementSettings* BaseSettings = nullptr;
  // The record has to outlive its use.
  void InitSettings(const BaseMovementSettings& settings) { BaseSettings = &settings; }

  engine::Ref<MainCharacterController> MainController;
  engine::Ref<engine::Transform> MyTransform;
  // None when this run is not recorded.
  std::shared_ptr<GhostDataRecorder> ghostDataRecorder;

  CONTROLSTATE ControlState = CONTROLSTATE::FullControl;
  // Every one of these flags is set.
  bool HasControl(CONTROLSTATE flags) const { return (ControlState | flags) == ControlState; }
  bool isHaltAllMovement = false;  // no step of the frame runs
  bool isFinishingClimb = false;
  bool debugMovementValue = false;

  // --- speed, in metres a second; all modifiers are factors

  float speedUpModifier = 1;      // the states speed up and slow down with it; write it through SetSpeedUpModifier
  float SpeedBoostModifier = 1;   // the boost, and the rubber band of bots
  float LaneSpeedUpModifier = 1;  // pads
  float GeneralSpeedModifier = 1;
  float gadgetSpeedModifier = 1;
  float aiSpeedModifier = 1;
  float statSpeedBoost = 0;  // added to the base speed

  float SpeedIncreasePerStep() const;
  // What the steps of this run have added.
  float SpeedIncreased() const;
  float BaseMovementSpeed() const;
  float SpeedUpModifier() const { return speedUpModifier * SpeedBoostModifier * gadgetSpeedModifier; }
  // Sets `speedUpModifier` alone, and never below 0.05.
  void SetSpeedUpModifier(float value) { speedUpModifier = value > 0.05f ? value : 0.05f; }
  float TargetMovementSpeed() const { return BaseMovementSpeed() * SpeedUpModifier(); }
  float CurrentMovementSpeed() const {
    return TargetMovementSpeed() * GeneralSpeedModifier * LaneSpeedUpModifier * aiSpeedModifier;
  }
  // The base speed as a multiple of the one that a run starts with.
  float SpeedModifiedMult() const;
  float StatSpeedBoost() const { return statSpeedBoost; }
  void SetStatSpeedBoost(float value) { statSpeedBoost = value; }
  float GadgetBoostModifier() const { return gadgetSpeedModifier; }
  void SetGadgetBoostModifier(float value) { gadgetSpeedModifier = value; }
  float AISpeedBoost() const { return aiSpeedModifier; }
  void SetAISpeedBoost(float value) { aiSpeedModifier = value; }

  // --- time; in a frame of one step, and outside of the pipeline, these are the frame's

  float StepShare() const { return stepShare; }  // of the frame
  float StepTime() const;                        // seconds
  double Now() const;                            // the game clock at the end of the step

  // --- place and body

  engine::Vector3 Movement;  // of this step, metres
  engine::Vector3 MovementMultiplier = engine::Vector3::one;
  // Of the transform and of the collider's centre, before and after this frame.
  engine::Vector3 StartPosition, StartCenterPosition, EndPosition, EndCenterPosition;

  engine::Vector3 Position() const { return transform().position(); }
  void SetX(float x);
  void SetY(float y);

  engine::Ref<engine::Collider> ActiveCollider;  // a sphere, a capsule or a box
  void SetActiveCollider(engine::Ref<engine::Collider> collider);
  float CharacterWidth() const;
  float CharacterHeight() const;
  // Of the active collider, so many metres on along this frame's movement.
  engine::Vector3 GetCenterInWorld(float distance = 0) const;
  engine::Vector3 GetColliderBottomPos() const;

  // --- what it meets

  std::int32_t CollisionMask = 0;  // the layers that are swept
  std::int32_t SurroundMask = 0;   // the layers that are tested for overlaps
  bool CheckOverlaps = true;       // it is helped out of an obstacle that it stands in
  bool CheckCollisions = true;
  // Of this step's sweep: triggers first, then the nearest first.
  std::span<const engine::RayHit> Hits() const { return {hits.data(), static_cast<std::size_t>(HitCount)}; }
  // Forgets all contacts.
  void ResetState();
  // It may meet another obstacle in this frame.
  void ForgetCollision() { CollidedOnThisFrame = 0; }
  // No vertical movement while it overlaps anything.
  void FixMovement();

  // --- how far it has come

  // For the player only what has not gone into the run's statistics.
  float DistanceTravelledCounter = 0;
  float RunDurationCounter = 0;
  // Whole metres.
  std::int32_t GetRunDistanceTravelled() const;

  // Appends a line for logs.
  virtual std::string GetStateDebug(std::string text = {}) const { return text; }

  void onCreate() override;
  void onFrame() override;
  void onLateFrame() override;

  FIELDS(CheckOverlaps, CheckCollisions, debugMovementValue)

protected:
  // The parts of the pipeline that a way of moving fills in, in their order.
  virtual void ControllerUpdate() {}
  virtual void CheckWallHit() {}
  // These two get every hit within reach. True: it is dealt with, and is no contact.
  virtual void CheckRamp(const engine::RayHit& hit) = 0;
  virtual bool InterceptHit(const engine::RayHit& hit) = 0;
  virtual void OnEnter(const engine::RayHit& hit) = 0;
  virtual void OnStay(const engine::RayHit& hit) = 0;
  virtual void OnExit(engine::Ref<engine::Collider>) {}
  virtual void CheckHighGround() {}
  virtual void CheckRampMovementAndExit() {}
  virtual void LeaveSolids() {}
  virtual void ControllerLateCheck() {}

  // The last test of the surroundings has found it.
  bool IsOverlapping(engine::Ref<engine::Collider> collider) const;

  // An obstacle or a ramp was met in this step: further hits are left out, except triggers.
  bool CollidedOnThisFrame = false;

private:
  template <std::size_t capacity> struct Colliders {
    std::array<engine::Ref<engine::Collider>, capacity> items;
    int count = 0;
    bool contains(engine::Ref<engine::Collider> collider) const;
  };

  void Step();
  void BeginStep();
  void Sweep();
  void SortHits();
  void DispatchHits();
  void CheckHit(const engine::RayHit& hit);
  void DispatchExits();
  void ApplyMovement();
  void CountProgress();
  bool MayPlayerAdvance() const;
  void ReportPlayerProgress();

  float stepShare = 1;
  float shareToCome = 0;  // of the frame, after this step
  engine::Vector3 CapsuleDirection = engine::Vector3::up;
  std::array<engine::RayHit, MaxRaycastHits> hits;
  int HitCount = 0;
  Colliders<MaxRaycastHits> Previous, Current;  // the contacts of the last step and of this one
  Colliders<8> Overlaps;
};
