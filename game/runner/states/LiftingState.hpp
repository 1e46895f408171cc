#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

class RotoNPC;

// The rescue drone carries the runner: up out of the hole, then forward over the obstacles, until a swipe up or down
// releases the runner.
class LiftingState : public LiveRunnerState {
public:
  explicit LiftingState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::Lifting) {}

  void OnStateEnter() override;
  void Tick() override;
  void LateTick() override;
  void OnStateExit() override;
  void RequestLaneChange() override;
  void RequestSlide() override;
  void RequestJump() override { RequestSlide(); }
  void CheckHit(const engine::RayHit& hit) override;
  // Returns true if the drone is neither rising from the hole nor changing lane.
  bool IsHovering() const { return !ride.liftingUp && !ride.LaneChangeInProgress; }

private:
  enum class Trend { Steady, Up, Down };

  // The values of one ride, reset when the state is entered.
  struct Ride {
    bool liftingUp = true, movingForward = false;
    bool liftedAboveGround = false, rotoSteering = false, highObstacleFront = false;
    float endHeightValue = 0;

    Trend speedTrend{};
    float currentSpeedUp = 0, speedChangeEventValue = 0;  // forward, in metres per second
    double speedUpStartTime = 0;

    Trend heightTrend{};
    float heightbeforeIncrease = 0;
    double heightChangeTime = 0;

    bool laneChangeEnabled = false, LaneChangeRequestPending = false, LaneChangeInProgress = false;
    bool SlideRequestPending = false;
    float laneChangeStartX = 0, laneChangeEndX = 0;
    double laneChangeStartTime = 0;
  };

  RotoNPC& rotoNPC() const;
  void InitProgressValues();
  void StartSteering();
  void LiftUp();
  void EnableForwardMoving();
  void DisableForwardMoving();
  void CarryForward();
  void SetSpeedTrend(Trend trend);
  void SetHeightTrend(Trend trend);
  void SpeedChange();
  void HeightChange();
  void PerformLaneChange();
  void LaneChangeProgressCheck();

  Ride ride;
  engine::Quaternion rootDefaultRotation;  // rotation of the model before the ride
};
