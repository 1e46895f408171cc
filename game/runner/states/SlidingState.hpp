#pragma once

#include "game/runner/states/LiveRunnerState.hpp"

// A slide with a low collider. It lasts as long as its animation clip.
class SlidingState : public LiveRunnerState {
public:
  explicit SlidingState(BasicRunnerController& owner) : LiveRunnerState(owner, MOVEMENTSTATE::Sliding) {}

  void OnStateEnter() override;
  void Tick() override;
  // The `BasicRunnerController` also calls this directly to end a slide, without a change of state.
  void OnStateExit() override;
  void InterruptState();

private:
  void SlideFinished();

  float SlideAnimLength = ruleClipLength(AnimationClipType::Slide);
  double slideStartTime = 0;
};
