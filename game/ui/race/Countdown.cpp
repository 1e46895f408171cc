/*
 * Runs the countdown as a routine: count sets the text of each step and waits for animateStep,
 * which scales the root over the frames of that step. isLastStep tells animateStep to add the
 * rotation and the larger scale, so it is set before the wait.
 */
#include "game/ui/race/Countdown.hpp"

#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Label.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/TextIds.hpp"

COMPONENT(Countdown, engine::Behaviour);

void Countdown::onCreate() { AnimationRoot->object().setActive(false); }

void Countdown::BeginCountdownAnimation() {
  // An empty list must not start, because animateStep divides by the number of steps.
  if (!CountdownSteps.empty() && !CountdownInProgress) startRoutine(count());
}

engine::Routine Countdown::count() {
  CountdownInProgress = true;
  AnimationFinished = false;
  CountdownText->setText("");
  AnimationRoot->object().setActive(true);
  co_await animateStep();

  for (std::size_t step = 0; step < CountdownSteps.size(); ++step) {
    isLastStep = step + 1 == CountdownSteps.size();
    // The last entry of the list gives a step but its text is not shown. Four entries in 3 seconds
    // take 0.75 s each, and the step without text adds another 0.75 s.
    CountdownText->setText(isLastStep ? Loc::getString(Loc::ID::txt_go_countdown) : CountdownSteps[step]);
    co_await animateStep();
  }
  AnimationFinished = true;
  isLastStep = CountdownInProgress = false;
}

engine::Routine Countdown::animateStep() {
  const float stepTime = FullAnimationDuration / static_cast<float>(CountdownSteps.size());
  float elapsed = 0;
  // The body runs at least once, so a step without duration still shows its final pose for a
  // frame. The share may end slightly above 1.
  do {
    elapsed += engine::Time::frameTime();
    const float share = stepTime > 0 ? elapsed / stepTime : 1;
    if (isLastStep)
      AnimationRoot->setLocalEulerAngles({0, 0, LastStepRotationCurve.evaluate(share) * RotationStrength});
    const float scale = (isLastStep ? lastStepScaleMultiplier : 1) * AnimationScaleCurve.evaluate(share);
    AnimationRoot->setLocalScale(engine::Vector3::one * scale);
    co_await engine::nextFrame;
  } while (elapsed < stepTime);
}
