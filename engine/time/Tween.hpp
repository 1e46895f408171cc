#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Ref.hpp"

#include <cstdint>
#include <functional>

namespace engine {

class Transform;

ENUM(Ease,
    std::uint8_t,
    Linear,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InSine,
    OutSine,
    InOutSine,
    InBack,
    OutBack,
    InOutBack,
    OutElastic,
    OutBounce)

// t from 0 to 1, at both ends exact; the back easings swing out by `overshoot`.
float ease(Ease kind, float t, float overshoot = 1.70158f);

class TweenHandle {
public:
  bool isRunning() const;
  // The value stays where it is and onDone is not called.
  void cancel() const;

private:
  friend struct TweenTable;
  std::uint32_t index_ = 0;
  std::uint32_t generation_ = 0;
};

struct TweenOptions {
  Ease ease = Ease::OutQuad;
  bool unscaled = false;  // runs in real time
  float overshoot = 1.70158f;
  std::function<void()> onUpdate;  // after every change
  std::function<void()> onDone;    // may start the next one
};

// Tweens step before the per-frame callbacks, from the next frame on, and end silently with their owner. Several may
// run on one transform, the latest writes last; the one-axis forms leave the other two axes to whoever else moves the
// object.
TweenHandle tweenValue(Ref<Object> owner,
    float from,
    float to,
    float seconds,
    std::function<void(float)> onUpdate,
    TweenOptions options = {});
TweenHandle moveTo(Ref<Transform> transform, const Vector3& worldPosition, float seconds, TweenOptions options = {});
TweenHandle moveX(Ref<Transform> transform, float worldX, float seconds, TweenOptions options = {});
TweenHandle moveY(Ref<Transform> transform, float worldY, float seconds, TweenOptions options = {});
TweenHandle moveZ(Ref<Transform> transform, float worldZ, float seconds, TweenOptions options = {});
TweenHandle scaleTo(Ref<Transform> transform, const Vector3& localScale, float seconds, TweenOptions options = {});
// Swells by `amount` and settles back at the scale it had, also when it begins during another one. It has no easing.
TweenHandle punchScale(Ref<Transform> transform, const Vector3& amount, float seconds, TweenOptions options = {});
void cancelAllTweens();

}  // namespace engine
