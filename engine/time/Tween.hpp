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

// Converts the share `t` of the duration, from 0 to 1, to the share of the way. Exact at both ends. `overshoot` is how
// far the three Back easings go beyond the ends.
float ease(Ease kind, float t, float overshoot = 1.70158f);

class TweenHandle {
public:
  bool isRunning() const;
  // Stops the tween: the value stays where it is, and onDone is not called.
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
  std::function<void()> onUpdate;  // called after every change
  std::function<void()> onDone;    // may start the next tween
};

// Tweens are stepped before all `onFrame` calls, beginning with the next frame. When their owner is destroyed they end,
// and onDone is not called. Several may run on one transform; the one that was started last writes last. `moveX`,
// `moveY` and `moveZ` leave the other two axes alone.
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
// Enlarges the transform by `amount` and returns to its normal scale, also if it begins during another punch.
// `options.ease` has no effect.
TweenHandle punchScale(Ref<Transform> transform, const Vector3& amount, float seconds, TweenOptions options = {});
void cancelAllTweens();

}  // namespace engine
