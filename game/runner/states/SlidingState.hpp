#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// Low under an obstacle, for as long as its clip.
class SlidingState : public LiveRunnerState {
public:
  explicit SlidingState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::Sliding) {}

  void OnStateEnter() override;
  void Tick() override;
  // Also called by the runner without a switch, to end the slide.
  void OnStateExit() override;
  void InterruptState();

private:
  void SlideFinished();

  float SlideAnimLength = ruleClipLength(AnimationClipType::Slide);
  double slideStartTime = 0;
};
