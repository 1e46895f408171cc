#pragma once

#include "engine/base/Curve.hpp"
#include "engine/scene/Behaviour.hpp"

#include <string>
#include <vector>

namespace engine {
class Label;
}

// "3, 2, 1, go" before a race: one step without a text, then one for each of its texts, the last as the word to start.
class Countdown : public engine::Behaviour {
public:
  // Ignored without steps, and while it counts.
  void BeginCountdownAnimation();

  bool CountdownInProgress = false;
  bool isLastStep = false;  // the word to start shows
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
  float FullAnimationDuration = 3;  // seconds, of the steps with a text
  std::vector<std::string> CountdownSteps;
  engine::Curve AnimationScaleCurve, LastStepRotationCurve;  // over a step, 0 to 1
  float RotationStrength = 25;                               // degrees
  float lastStepScaleMultiplier = 2;
};
