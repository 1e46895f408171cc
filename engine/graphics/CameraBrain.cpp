/*
 * Chooses the virtual camera to show, the override before the live one, and writes its state to
 * the transform and the real camera. step hands a change of camera to goLive, which records where
 * the blend starts and how long it lasts; step then mixes both views until that time has passed.
 */
#include "engine/graphics/CameraBrain.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/ImpulseSource.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"

namespace engine {

ASSET(CameraBlends, ConfigAsset);
COMPONENT(CameraBrain, Behaviour);

namespace {

CameraState blend(const CameraState& from, const CameraState& to, float t) {
  return {lerp(from.position, to.position, t),
      lerp(from.rotation, to.rotation, t),
      lerp(from.fieldOfView, to.fieldOfView, t)};
}

}  // namespace

Ref<Camera> CameraBrain::outputCamera() const { return getComponent<Camera>(); }

void CameraBrain::onLateFrame() { step(ignoreTimeScale_ ? Time::unscaledFrameTime() : Time::frameTime()); }

void CameraBrain::step(float seconds) {
  const auto wanted = override_ ? override_ : VirtualCamera::live();
  if (!wanted) return;  // the view stays where it is
  if (wanted != live_)
    goLive(wanted);
  else if (isBlending())
    blendElapsed_ += seconds;

  shown_ = live_->state();
  if (isBlending()) {
    if (blendSource_) blendFrom_ = blendSource_->state();
    // The elapsed time is below the duration here: 0.5 of 2 seconds gives 0.25 before easing.
    shown_ = blend(blendFrom_, shown_, ease(blendEase_, blendElapsed_ / blendSeconds_));
  }
  hasShown_ = true;

  // Only a copy is shaken, because a later blend may start from `shown_` and would keep the shake
  // in it.
  CameraState shaken = shown_;
  Impulses::shake(shaken);
  transform().setPosition(shaken.position);
  transform().setRotation(shaken.rotation);
  if (const auto camera = outputCamera()) camera->fieldOfView = shaken.fieldOfView;
}

void CameraBrain::goLive(Ref<VirtualCamera> next) {
  const std::string from = live_ ? live_->name() : std::string();
  // A blend that interrupts another one starts from the view as it is. Otherwise it starts from the previous camera,
  // which may go on moving.
  blendSource_ = isBlending() ? nullptr : live_;
  blendFrom_ = shown_;
  // Reset only after isBlending() was asked above, since that compares this very value.
  blendElapsed_ = 0;
  // A duration of 0 makes isBlending() false at once, so the first view is a cut.
  blendSeconds_ = hasShown_ ? defaultBlendTime_ : 0;
  blendEase_ = Ease::InOutSine;
  live_ = next;
  if (!hasShown_ || !customBlends_) return;
  for (const CameraBlend& custom : customBlends_->blends) {
    if ((!custom.from.empty() && custom.from != from) || (!custom.to.empty() && custom.to != next->name())) continue;
    blendSeconds_ = custom.seconds;
    blendEase_ = custom.ease;
    return;
  }
}

}  // namespace engine
