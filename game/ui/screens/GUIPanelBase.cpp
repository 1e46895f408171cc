/*
 * Gives every panel its life cycle from creation to destruction. Close passes the request to the
 * manager by id, while CloseInternal does the work on the panel itself: it blocks input, calls the
 * closing hook and then either plays an animation or has the panel destroyed. After an animation,
 * AnimatorEventCall finishes the job.
 */
#include "game/ui/screens/GUIPanelBase.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/ui/events/InputListener.hpp"
#include "game/ui/screens/GUIPanelsBase.hpp"
#include "game/ui/screens/UIPanelAnimatorHelper.hpp"

COMPONENT(GUIPanel, GUIPanelBase);

namespace Quennet::Base {

COMPONENT(GUIPanelBase, engine::Behaviour);

namespace {

// Looks at the root first and then at its direct children; deeper levels are not searched.
engine::Ref<UIPanelAnimatorHelper> findAnimatorHelper(engine::Transform& root) {
  if (const auto helper = root.getComponent<UIPanelAnimatorHelper>()) return helper;
  for (engine::Transform* child : root.children())
    if (const auto helper = child->getComponent<UIPanelAnimatorHelper>()) return helper;
  return {};
}

}  // namespace

void GUIPanelBase::onCreate() {
  myTransform = &transform();
  myGraphicRaycaster = getComponent<engine::GraphicRaycaster>();
  if (transform().isA<engine::RectTransform>())
    transform().setLocalPosition(startPos);
  else
    transform().setPosition(startPos);
  if (closeButton) closeButton->SetArg1(std::to_string(engine::toInt(panelType)));
}

void GUIPanelBase::onDestroy() {
  const engine::Ref<GUIPanelsBase> manager = GUIPanelsBase::_instance;
  // The manager forgets the panel in every case, even when the destroyed hook below is skipped.
  if (manager) manager->forget(*this);
  // While the application restarts, the objects that a screen uses may be destroyed already.
  const bool restarting = !manager || !manager->object().activeInHierarchy();
  if (!MainBase::quitting && !restarting) destroyed();
}

void GUIPanelBase::SetGraphicRaycasterEnabled(bool enabled) {
  if (myGraphicRaycaster) myGraphicRaycaster->setEnabled(enabled);
}

void GUIPanelBase::Close(bool closeImmediate, bool destroyBackground) {
  GUIPanelsBase::_instance->CloseGUIPanel(id, closeImmediate, destroyBackground);
}

void GUIPanelBase::CloseInternal(bool closeImmediate, bool destroyBackground) {
  // A panel closes once; later calls return before they reach the background or the closing hook.
  if (closingBegan) return;
  close_handleDestroyBackground(destroyBackground);
  closingBegan = true;
  if (!rayCastAlwaysEnabled) SetGraphicRaycasterEnabled(false);
  closing();
  // Such a panel is not destroyed here, so something else has to do it, such as AnimatorEventCall.
  if (ignoreAnimationHelper) return;
  const bool hidden = !object().activeInHierarchy();  // an animation would not run
  const auto animation = findAnimatorHelper(transform());
  // The animation is tried only if there is a helper, the panel is visible and no immediate close
  // is wanted. If it does not start, the panel is destroyed at once; if it does, the panel has to
  // live until it ends.
  if (!animation || closeImmediate || hidden || !animation->PlayCloseAnimation())
    GUIPanelsBase::_instance->DestroyPanel(this);
}

void GUIPanelBase::AnimatorEventCall() {
  // The hook runs first, while the panel still exists.
  animatorEventFinished();
  GUIPanelsBase::_instance->DestroyPanel(this);
}

}  // namespace Quennet::Base
