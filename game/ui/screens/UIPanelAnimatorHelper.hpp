#pragma once

#include "engine/animation/Animator.hpp"
#include "engine/animation/Timeline.hpp"

#include <string>
#include <vector>

// Opens and closes a screen with animations. Stands on the screen's root or on a child of it.
class UIPanelAnimatorHelper : public engine::Behaviour {
public:
  engine::Ref<engine::Animator> animator;
  engine::Ref<engine::TimelinePlayer> CutsceneClip;  // closes the screen in place of the animator
  std::string parameterName = "PanelAnimation";
  std::int32_t panelAnimation = 0;  // which one opens it
  std::string closeParameterName = "CloseAnimation";
  std::vector<std::int32_t> closeAnimations;
  std::int32_t closePanelAnimation = 0;  // which of them closes it
  bool randCloseAnimation = false;

  // Another opening animation; only before the first frame.
  void SetCustomInt(std::int32_t value);
  // False when there is none, so that nobody will tell its end.
  bool PlayCloseAnimation();
  bool PlayCutsceneCloseAnimation();
  // The screen goes; for an event of its close animation, or that animation's last state.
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

// On the last state of a close animation.
class UiPanelAnimatorStateCallback : public engine::StateBehaviour {
public:
  void onStateEntered(engine::Animator& animator, const engine::AnimatorStateInfo& state, int layer) override;

private:
  engine::Ref<UIPanelAnimatorHelper> animatorHelper;
};
