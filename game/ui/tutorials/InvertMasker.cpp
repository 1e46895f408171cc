/*
 * Moves the bright rectangle towards the target late in each frame, starting from where it was
 * when the target changed. The dark image is a child of that rectangle, so it is laid back over
 * this object's own area after each move.
 */
#include "game/ui/tutorials/InvertMasker.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/RectTransform.hpp"
#include "game/framework/core/Log.hpp"

COMPONENT(InvertMasker, engine::Behaviour);

void InvertMasker::onCreate() {
  Instance = this;
  engine::keepAcrossScenes(&object());
  onLateFrame();
}

void InvertMasker::SetTarget(engine::Ref<engine::RectTransform> rect) {
  if (!rect) Log::WriteWarning("target set is null, use clear instead");
  target = rect;
}

void InvertMasker::cover(engine::RectTransform& rect) const {
  rect.setPosition(transform().position());
  rect.setSize(getComponent<engine::RectTransform>()->size());
}

void InvertMasker::onLateFrame() {
  // Without a target nothing is darkened, so the mask need not be drawn.
  const bool wasShown = mask->object().activeSelf();
  mask->object().setActive(static_cast<bool>(target));
  if (!target) return;

  // A newly shown mask starts at full size, so the light narrows down to the target.
  if (!wasShown) cover(*mask);
  if (!wasShown || target != targetPrev) {
    targetPrev = target;
    t = 0;
    maskPos = mask->position();
    maskSize = mask->size();
  }
  t += engine::Time::frameTime();
  // With 0.5 seconds, 0.25 gives half the way. A duration of zero jumps there without a division.
  const float ClampedNormalizedTime = transitionDur > 0 ? engine::clamp01(t / transitionDur) : 1;
  const engine::Vector3 middle = target->transformPoint(engine::Vector3(target->rect().center()));
  mask->setPosition(maskPos + (middle - maskPos) * ClampedNormalizedTime);
  mask->setSize(maskSize + (target->size() + engine::Vector2(padding, padding) - maskSize) * ClampedNormalizedTime);
  cover(*invertMaskImage);
}
