/*
 * Starts a screen's opening animation through an animator parameter, and closes the screen with a
 * timeline clip or an animator trigger. The opening number is sent once, by an early SetCustomInt
 * or else by onStart. Both ways of closing end in AnimationFinished, which tells the screen: the
 * clip gets there by a countdown in onFrame, the animator by an event or its last state.
 */
#include "game/ui/screens/UIPanelAnimatorHelper.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/ui/screens/GUIPanelBase.hpp"

COMPONENT(UIPanelAnimatorHelper, engine::Behaviour);
OPERATION(UIPanelAnimatorHelper, SetCustomInt);
OPERATION(UIPanelAnimatorHelper, AnimationFinished);
ASSET(UiPanelAnimatorStateCallback, engine::StateBehaviour);

void UIPanelAnimatorHelper::onStart() {
  if (!animator) return;
  animator->setKeepStateOnDisable(true);
  if (!openAnimationTriggered) SetCustomInt(panelAnimation);
}

void UIPanelAnimatorHelper::SetCustomInt(std::int32_t value) {
  if (openAnimationTriggered) {
    Log::WriteWarning("SetCustomInt " + std::to_string(value) + " called too late");
    return;
  }
  animator->setInt(parameterName, value);
  openAnimationTriggered = true;
}

bool UIPanelAnimatorHelper::PlayCloseAnimation() {
  if (CutsceneClip) return PlayCutsceneCloseAnimation();
  if (!animator) return false;
  std::int32_t value = 0;
  if (!closeAnimations.empty()) {
    // With `closeAnimations` {3, 5}, a random 7 gives index 1 and so the value 5. A fixed index
    // outside the list makes at() throw.
    const std::size_t index = randCloseAnimation ? MainBase::instance->RandomGenerator.next() % closeAnimations.size()
                                                 : static_cast<std::size_t>(closePanelAnimation);
    value = closeAnimations.at(index);
  }
  animator->setInt(closeParameterName, value);
  animator->setTrigger("CloseTrigger");
  // An empty list leaves the value 0, which counts as no animation.
  return value != 0;
}

bool UIPanelAnimatorHelper::PlayCutsceneCloseAnimation() {
  // A clip without length counts as no animation, so no countdown starts.
  if (CutsceneClip->duration() <= 0) return false;
  closeTimer = CutsceneClip->duration();
  closing = true;
  CutsceneClip->play();
  return true;
}

void UIPanelAnimatorHelper::onFrame() {
  if (!closing) return;
  // Unscaled time keeps the countdown running while game time is slowed or stopped.
  closeTimer -= engine::Time::unscaledFrameTime();
  if (closeTimer > 0) return;
  // Cleared first, so that one countdown reports its end only once.
  closing = false;
  AnimationFinished();
}

void UIPanelAnimatorHelper::AnimationFinished() {
  if (const auto screen = getComponentInParents<GUIPanelBase>()) screen->AnimatorEventCall();
}

void UiPanelAnimatorStateCallback::onStateEntered(engine::Animator& animator, const engine::AnimatorStateInfo&, int) {
  if (!animatorHelper) animatorHelper = animator.getComponent<UIPanelAnimatorHelper>();
  if (animatorHelper) animatorHelper->AnimationFinished();
}
