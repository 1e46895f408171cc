#pragma once

#include "engine/base/Curve.hpp"
#include "engine/scene/Behaviour.hpp"

#include <string>
#include <vector>

namespace engine {
class Label;
}

// "3, 2, 1, go" before a race. The first step shows no text; then each text has a step, and the last step shows "go".
class Countdown : public engine::Behaviour {
public:
  // Ignored if there are no steps, or while the countdown runs.
  void BeginCountdownAnimation();

  bool CountdownInProgress = false;
  bool isLastStep = false;  // "go" is visible
  bool AnimationFinished = false;

  void onCreate() override;

  FIELDS(CountdownText,
      AnimationRoot,
      FullAnimationDuration,
      CountdownSteps,
      AnimationScaleCurve,
      LastStepRotationCurve,
      RotationStrength,
      lastStepScaleMultiplier)

private:
  engine::Routine count();
  engine::Routine animateStep();

  engine::Ref<engine::Label> CountdownText;
  engine::Ref<engine::Transform> AnimationRoot;
  float FullAnimationDuration = 3;  // seconds for all steps with a text
  std::vector<std::string> CountdownSteps;
  engine::Curve AnimationScaleCurve, LastStepRotationCurve;  // over the time of one step, from 0 to 1
  float RotationStrength = 25;                               // degrees
  float lastStepScaleMultiplier = 2;
};
