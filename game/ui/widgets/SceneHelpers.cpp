/*
 * Implements small components that work from their own callbacks. Some act once, at the start or
 * on creation, such as the safe area and the mask; UILookAt and MoveObjectToPosition act each
 * frame. ActivateEffect is registered as an operation and runs only when it is called.
 */
#include "game/ui/widgets/SceneHelpers.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/ui/widgets/NullSafeHelper.hpp"
#include "game/util/collections/ListExtensions.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <cmath>

COMPONENT(SafeArea, engine::Behaviour);
COMPONENT(UILookAt, engine::Behaviour);
COMPONENT(AdaptToParentScale, engine::Behaviour);
COMPONENT(ActivateObjectByAnimationEvent, engine::Behaviour);
OPERATION(ActivateObjectByAnimationEvent, ActivateEffect);
COMPONENT(InvertMaskImage, engine::Image);
COMPONENT(MoveObjectToPosition, engine::Behaviour);

void SafeArea::onStart() { Tools::HandleSafeAreaForPanel(getComponent<engine::RectTransform>(), true); }

void UILookAt::onLateFrame() {
  const engine::Ref<engine::Camera> camera = MainBase::ActiveCamera;
  if (!camera) return;
  if (!cameraTransform) cameraTransform = &camera->transform();
  // Looking along the camera's direction, rather than at the camera, keeps the object parallel to
  // the view wherever it stands on the screen.
  transform().lookAt(transform().position() + cameraTransform->forward());
}

void AdaptToParentScale::onStart() {
  const engine::Ref<engine::Transform> parent = transform().parent();
  if (!parent) return;
  const engine::Vector3 above = parent->localScale();
  // Only the sign is copied: a parent scale of -2 gives -1 here, and the product is positive
  // again. A scale of 0 has no useful sign and is skipped.
  if (adaptX && above.x != 0) transform().setLocalScale({std::copysign(1.0f, above.x), transform().localScale().y, 1});
  if (adaptY && above.y != 0) transform().setLocalScale({transform().localScale().x, std::copysign(1.0f, above.y), 1});
}

void ActivateObjectByAnimationEvent::ActivateEffect(std::int32_t index) {
  NullSafeHelper::NullSafeSetActive(IndexSafeHelper::NullAndIndexSafeGet(effect, index), true);
}

void InvertMaskImage::onCreate() {
  // A template may already carry the component, and then no second one is added.
  if (!getComponent<engine::OutsideMask>()) object().addComponent<engine::OutsideMask>();
}

// The object rests where it was created until setNewTarget is called. A target set before this
// runs is overwritten.
void MoveObjectToPosition::onCreate() { targetPos = transform().position(); }

void MoveObjectToPosition::onFrame() {
  constexpr float arrived = 0.1f;
  constexpr float turnsPerSecond = 10;
  // The steps below shrink with the distance, so the movement needs a threshold at which it counts
  // as finished.
  if (engine::distance(transform().position(), targetPos) < arrived) return;
  const float frameTime = engine::Time::frameTime();
  // Covers a share of the remaining way: speed 1 and a frame of 0.02 s give 2 percent.
  transform().setPosition(engine::lerp(transform().position(), targetPos, frameTime * speed));
  // The height is left out of the direction, so the object turns without tilting.
  const engine::Vector3 way = targetPos - transform().position();
  transform().setRotation(
      engine::lerp(transform().rotation(), engine::Quaternion::look({way.x, 0, way.z}), frameTime * turnsPerSecond));
}
