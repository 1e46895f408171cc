#pragma once

#include "engine/animation/Animator.hpp"
#include "engine/animation/Timeline.hpp"

#include <string>
#include <vector>

// Plays the animations that open and close a screen. It is on the root of the screen, or on a child of it.
class UIPanelAnimatorHelper : public engine::Behaviour {
public:
  engine::Ref<engine::Animator> animator;
  engine::Ref<engine::TimelinePlayer> CutsceneClip;  // if set, closes the screen instead of the animator
  std::string parameterName = "PanelAnimation";
  std::int32_t panelAnimation = 0;  // number of the opening animation
  std::string closeParameterName = "CloseAnimation";
  std::vector<std::int32_t> closeAnimations;
  std::int32_t closePanelAnimation = 0;  // index in `closeAnimations`
  bool randCloseAnimation = false;

  // Selects another opening animation. Works only before the first frame.
  void SetCustomInt(std::int32_t value);
  // Returns false if there is no close animation. AnimationFinished is not called then.
  bool PlayCloseAnimation();
  bool PlayCutsceneCloseAnimation();
  // Closes the screen. Called by an event of the close animation, or by its last state.
  void AnimationFinished();

  void onStart() override;
  void onFrame() override;

  FIELDS(animator,
      CutsceneClip,
      parameterName,
      panelAnimation,
      closeParameterName,
      closeAnimations,
      closePanelAnimation,
      randCloseAnimation)

private:
  bool openAnimationTriggered = false;
  bool closing = false;
  float closeTimer = 0;
};

// For the last state of a close animation.
class UiPanelAnimatorStateCallback : public engine::StateBehaviour {
public:
  void onStateEntered(engine::Animator& animator, const engine::AnimatorStateInfo& state, int layer) override;

private:
  engine::Ref<UIPanelAnimatorHelper> animatorHelper;
};
