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

// Base class of everything that moves along the track. It contains the speed calculation and the steps of a frame (see
// `Step`). There are no physical forces: the collider is swept along the planned movement, the hits may change that
// movement, and then it is applied. A long frame is split into several steps, so that no step is longer than the line
// casts that check it.
class MovingObject : public engine::Behaviour {
public:
  using BaseMovementSettings = ::BaseMovementSettings;

  static constexpr int MaxRaycastHits = 20;
  static inline float MaxMovementPerFrame = 5;  // metres forward

  const BaseMovementSettings* BaseSettings = nullptr;
  // `settings` must exist as long as this object uses it.
  void InitSettings(const BaseMovementSettings& settings) { BaseSettings = &settings; }

  engine::Ref<MainCharacterController> MainController;
  engine::Ref<engine::Transform> MyTransform;
  // Null if this run is not recorded.
  std::shared_ptr<GhostDataRecorder> ghostDataRecorder;

  CONTROLSTATE ControlState = CONTROLSTATE::FullControl;
  // Returns true if every flag in `flags` is set.
  bool HasControl(CONTROLSTATE flags) const { return (ControlState | flags) == ControlState; }
  bool isHaltAllMovement = false;  // stops all movement
  bool isFinishingClimb = false;
  bool debugMovementValue = false;

  // --- speed in metres per second; all modifiers are factors

  float speedUpModifier = 1;      // changed by the states; set it with `SetSpeedUpModifier`
  float SpeedBoostModifier = 1;   // set by the boost, and by the rules that keep bots near the player
  float LaneSpeedUpModifier = 1;  // set by speed pads
  float GeneralSpeedModifier = 1;
  float gadgetSpeedModifier = 1;
  float aiSpeedModifier = 1;
  float statSpeedBoost = 0;  // added to the base speed

  float SpeedIncreasePerStep() const;
  // Returns the speed that the speed steps of this run have added.
  float SpeedIncreased() const;
  float BaseMovementSpeed() const;
  float SpeedUpModifier() const { return speedUpModifier * SpeedBoostModifier * gadgetSpeedModifier; }
  // Sets only `speedUpModifier`, to at least 0.05.
  void SetSpeedUpModifier(float value) { speedUpModifier = value > 0.05f ? value : 0.05f; }
  float TargetMovementSpeed() const { return BaseMovementSpeed() * SpeedUpModifier(); }
  float CurrentMovementSpeed() const {
    return TargetMovementSpeed() * GeneralSpeedModifier * LaneSpeedUpModifier * aiSpeedModifier;
  }
  // Returns the base speed divided by the speed at the start of a run.
  float SpeedModifiedMult() const;
  float StatSpeedBoost() const { return statSpeedBoost; }
  void SetStatSpeedBoost(float value) { statSpeedBoost = value; }
  float GadgetBoostModifier() const { return gadgetSpeedModifier; }
  void SetGadgetBoostModifier(float value) { gadgetSpeedModifier = value; }
  float AISpeedBoost() const { return aiSpeedModifier; }
  void SetAISpeedBoost(float value) { aiSpeedModifier = value; }

  // --- time of the current step; outside of a step, these return the values of the whole frame

  float StepShare() const { return stepShare; }  // part of the frame, up to 1
  float StepTime() const;                        // seconds
  double Now() const;                            // game time at the end of the step

  // --- position and body

  engine::Vector3 Movement;  // of this step, in metres
  engine::Vector3 MovementMultiplier = engine::Vector3::one;
  // Positions of the transform and of the collider's centre, before and after this frame.
  engine::Vector3 StartPosition, StartCenterPosition, EndPosition, EndCenterPosition;

  engine::Vector3 Position() const { return transform().position(); }
  void SetX(float x);
  void SetY(float y);

  engine::Ref<engine::Collider> ActiveCollider;  // must be a sphere, a capsule or a box
  void SetActiveCollider(engine::Ref<engine::Collider> collider) { ActiveCollider = collider; }
  float CharacterWidth() const;
  float CharacterHeight() const;
  // Returns the centre of the active collider, moved `distance` metres in the direction of the movement.
  engine::Vector3 GetCenterInWorld(float distance = 0) const;
  engine::Vector3 GetColliderBottomPos() const;

  // --- contacts

  std::int32_t CollisionMask = 0;  // the layers checked by the sweep
  std::int32_t SurroundMask = 0;   // the layers checked for overlaps
  bool CheckOverlaps = true;       // a runner inside an obstacle is moved out of it
  bool CheckCollisions = true;
  // The hits of this step's sweep: triggers first, then sorted by distance.
  std::span<const engine::RayHit> Hits() const { return {hits.data(), static_cast<std::size_t>(HitCount)}; }
  // Removes all contacts.
  void ResetState();
  // Allows another contact with an obstacle in this step.
  void ForgetCollision() { CollidedOnThisFrame = 0; }
  // Sets the vertical movement to 0 if the active collider overlaps anything.
  void FixMovement();

  // --- distance and duration

  // For the player, these only contain the part that has not been added to the run's statistics yet.
  float DistanceTravelledCounter = 0;
  float RunDurationCounter = 0;
  // Returns the whole metres of this run.
  std::int32_t GetRunDistanceTravelled() const;

  // Appends the state to `text`, for log messages.
  virtual std::string GetStateDebug(std::string text = {}) const { return text; }

  void onCreate() override;
  void onFrame() override;
  void onLateFrame() override;

  FIELDS(CheckOverlaps, CheckCollisions, debugMovementValue)

protected:
  // The steps of a frame that subclasses implement, in the order in which they are called.
  virtual void ControllerUpdate() {}
  virtual void CheckWallHit() {}
  // These two receive every hit within reach. If `InterceptHit` returns true, the hit does not count as a contact.
  virtual void CheckRamp(const engine::RayHit& hit) = 0;
  virtual bool InterceptHit(const engine::RayHit& hit) = 0;
  virtual void OnEnter(const engine::RayHit& hit) = 0;
  virtual void OnStay(const engine::RayHit& hit) = 0;
  virtual void OnExit(engine::Ref<engine::Collider>) {}
  virtual void CheckHighGround() {}
  virtual void CheckRampMovementAndExit() {}
  virtual void LeaveSolids() {}
  virtual void ControllerLateCheck() {}

  // Returns true if the last overlap check has found `collider`.
  bool IsOverlapping(engine::Ref<engine::Collider> collider) const;

  // Set when an obstacle or a ramp was hit in this step. Further hits are then ignored, except triggers.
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
  float shareToCome = 0;  // part of the frame that follows this step
  std::array<engine::RayHit, MaxRaycastHits> hits;
  int HitCount = 0;
  Colliders<MaxRaycastHits> Previous, Current;  // the contacts of the last step and of this one
  Colliders<8> Overlaps;
};
