/*
 * Animates numbers and transforms over time. Each start function stores a Tween with its start and
 * end values in the shared list `tweens` and returns a handle; nothing changes until stepTweens
 * next runs, which advances each running tween, eases its progress and writes the value. Callbacks
 * may start or cancel tweens in the middle of this loop. For that reason an ended tween only
 * leaves an empty slot, and the slots are cleared away after the loop.
 */
#include "engine/time/Tween.hpp"

#include "engine/base/Log.hpp"
#include "engine/base/RecycledMemory.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/FrameSteps.hpp"
#include "engine/time/RoutineTable.hpp"
#include "engine/time/RunningList.hpp"
#include "engine/time/Time.hpp"

#include <cmath>
#include <memory>
#include <utility>

namespace engine {

namespace {

enum class Target : std::uint8_t { Value, Position, X, Y, Z, Scale, Punch };

struct Tween {
  Target target;
  Ref<Object> owner;  // the transform, for all but Value
  // X, Y and Z use one component of `from` and `to`, and Value uses only x.
  Vector3 from;       // Punch: the scale at rest
  Vector3 to;         // Punch: how much it swells
  float seconds;
  TweenOptions options;
  std::function<void(float)> onValue;
  float elapsed = 0;
};

// Allocates tweens from recycled memory, because objects that swing start a new tween for every swing.
template <class T> struct Recycling {
  using value_type = T;
  // allocate_shared converts the allocator to one for its own block type, which needs the
  // constructor template. As there is no state, all copies are equal, and one may give back what
  // another has taken.
  Recycling() = default;
  template <class Other> Recycling(const Recycling<Other>&) {}
  T* allocate(std::size_t count) { return static_cast<T*>(takeMemory(count * sizeof(T))); }
  void deallocate(T* memory, std::size_t count) { giveMemory(memory, count * sizeof(T)); }
  bool operator==(const Recycling&) const = default;
};

// Shared pointers, so that a tween may be cancelled while its own callbacks run.
RunningList<std::shared_ptr<Tween>>& tweens = *new RunningList<std::shared_ptr<Tween>>();

void apply(const Tween& tween, float t) {
  const float share = ease(tween.options.ease, t, tween.options.overshoot);
  // At the end `to` is taken as it is, because adding the difference to `from` may miss it by a
  // rounding error.
  const Vector3 now = share == 1 ? tween.to : tween.from + (tween.to - tween.from) * share;
  if (tween.target == Target::Value) return tween.onValue(now.x);

  Transform& transform = static_cast<Transform&>(*tween.owner);
  // Read anew at every step, so that a tween on one axis keeps what another has just written to
  // the others.
  const Vector3 position = transform.position();
  switch (tween.target) {
    case Target::Value: break;
    case Target::Position: transform.setPosition(now); break;
    case Target::X: transform.setPosition({now.x, position.y, position.z}); break;
    case Target::Y: transform.setPosition({position.x, now.y, position.z}); break;
    case Target::Z: transform.setPosition({position.x, position.y, now.z}); break;
    case Target::Scale: transform.setLocalScale(now); break;
    // Swells along half a sine wave: a scale of 1 with an amount of 0.2 reaches 1.2 at half time.
    // The last step writes the resting scale itself, since the sine of a rounded pi is not quite
    // 0.
    case Target::Punch: transform.setLocalScale(t == 1 ? tween.from : tween.from + tween.to * std::sin(t * pi)); break;
  }
}

// The tween's callbacks and what they hold are released at once, or when the running callback has returned.
void end(std::size_t position) {
  tweens.end(position);
  // The slot is emptied before the tween is destroyed at the end of this function. Destructors of
  // captured objects may therefore use the list again.
  const auto dropped = std::exchange(tweens[position], nullptr);
}

void step(std::size_t position) {
  // This copy keeps the tween and its callbacks alive if one of them cancels it.
  const std::shared_ptr<Tween> tween = tweens[position];
  if (!tween->owner) return end(position);
  // A tween of 0 seconds is done in its first step, and the division below is never reached with
  // 0.
  tween->elapsed += tween->options.unscaled ? Time::unscaledFrameTime() : Time::frameTime();
  // Slightly shorter, so that rounding errors in the sum of the frame lengths do not cost one more frame.
  const bool done = tween->elapsed >= tween->seconds * (1 - 1e-6f);
  try {
    apply(*tween, done ? 1 : tween->elapsed / tween->seconds);
    if (tween->options.onUpdate && tweens.runs(position)) tween->options.onUpdate();
    // onValue or onUpdate may have cancelled the tween, and then onDone must not follow.
    if (!done || !tweens.runs(position)) return;
    // Ends before onDone, so that the handle no longer counts as running there and a new punch
    // does not find this one.
    end(position);
    if (tween->options.onDone && tween->owner) tween->options.onDone();
  } catch (...) {
    // An exception ends only this tween; the loop in stepTweens goes on with the next.
    logCurrentException("tween");
    end(position);
  }
}

// During a punch the current scale is swollen. A second punch that took it as its start would
// leave the object enlarged, so it takes over the resting scale of the first.
Vector3 scaleAtRest(const Ref<Transform>& transform) {
  for (std::size_t position = 0; position < tweens.size(); ++position) {
    const Tween* const tween = tweens[position].get();
    if (tween && tween->target == Target::Punch && tween->owner == transform) return tween->from;
  }
  return transform->localScale();
}

// Four parabolas that meet at 1, with their lowest points at 0, 0.75, 0.9375 and 0.984375.
// `strength` is `width` squared, so the first reaches 1 exactly at 1 / 2.75. For t = 0.5 the
// second applies: 7.5625 * 0.04545² + 0.75 = 0.7656.
float bounce(float t) {
  constexpr float strength = 7.5625f;
  constexpr float width = 2.75f;
  if (t < 1 / width) return strength * t * t;
  const float middle = t < 2 / width ? 1.5f : t < 2.5f / width ? 2.25f : 2.625f;
  const float height = t < 2 / width ? 0.75f : t < 2.5f / width ? 0.9375f : 0.984375f;
  t -= middle / width;
  return strength * t * t + height;
}

// An easing whose second half mirrors the first.
template <class In> float inOut(float t, In in) { return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2; }

}  // namespace

// TweenHandle's friend: makes handles and finds tweens by them.
struct TweenTable {
  using List = RunningList<std::shared_ptr<Tween>>;
  // The handle keeps the list's name for the tween, not its position, and looks the position up at
  // each use.
  static TweenHandle add(Tween tween) {
    const List::Name name = tweens.add(std::allocate_shared<Tween>(Recycling<Tween>(), std::move(tween)));
    TweenHandle handle;
    handle.index_ = name.index;
    handle.generation_ = name.generation;
    return handle;
  }
  static std::size_t find(const TweenHandle& handle) { return tweens.find({handle.index_, handle.generation_}); }
};

bool TweenHandle::isRunning() const {
  const std::size_t position = TweenTable::find(*this);
  // A tween whose owner is gone stays in the list until its next step, but no longer counts as
  // running.
  return position != TweenTable::List::none && tweens[position]->owner;
}

void TweenHandle::cancel() const {
  const std::size_t position = TweenTable::find(*this);
  if (position != TweenTable::List::none) end(position);
}

float ease(Ease kind, float t, float overshoot) {
  // The formulas below meet 0 and 1 only roughly, for instance OutElastic, so both ends are
  // returned directly.
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  const auto quad = [](float x) { return x * x; };
  const auto cubic = [](float x) { return x * x * x; };
  const auto sine = [](float x) { return 1 - std::cos(x * pi / 2); };
  // Negative at first, which is the swing backwards: x = 0.5 with a swing of 1.70158 gives 0.25 *
  // (1.35079 - 1.70158) = -0.088.
  const auto back = [](float x, float swing) { return x * x * ((swing + 1) * x - swing); };
  switch (kind) {
    case Ease::Linear: return t;
    case Ease::InQuad: return quad(t);
    // The Out easings run the In curve backwards from the end: t = 0.25 gives 1 - 0.75² = 0.4375.
    case Ease::OutQuad: return 1 - quad(1 - t);
    case Ease::InOutQuad: return inOut(t, quad);
    case Ease::InCubic: return cubic(t);
    case Ease::OutCubic: return 1 - cubic(1 - t);
    case Ease::InOutCubic: return inOut(t, cubic);
    case Ease::InSine: return sine(t);
    case Ease::OutSine: return 1 - sine(1 - t);
    case Ease::InOutSine: return (1 - std::cos(t * pi)) / 2;
    case Ease::InBack: return back(t, overshoot);
    case Ease::OutBack: return 1 - back(1 - t, overshoot);
    case Ease::InOutBack: return inOut(t, [&](float x) { return back(x, overshoot * 1.525f); });
    case Ease::OutElastic: return std::exp2(-10 * t) * std::sin((t * 10 - 0.75f) * 2 * pi / 3) + 1;
    case Ease::OutBounce: return bounce(t);
  }
  return t;
}

TweenHandle tweenValue(
    Ref<Object> owner, float from, float to, float seconds, std::function<void(float)> onUpdate, TweenOptions options) {
  // `onUpdate` becomes onValue, which receives the number. The onUpdate in `options` is separate
  // and is called after it.
  return TweenTable::add(
      {Target::Value, owner, {from, 0, 0}, {to, 0, 0}, seconds, std::move(options), std::move(onUpdate)});
}

namespace {

TweenHandle move(
    Target target, const Ref<Transform>& transform, const Vector3& to, float seconds, TweenOptions&& options) {
  // The start is the position at the moment of this call, not at the first step.
  return TweenTable::add({target, transform, transform->position(), to, seconds, std::move(options)});
}

}  // namespace

TweenHandle moveTo(Ref<Transform> transform, const Vector3& worldPosition, float seconds, TweenOptions options) {
  return move(Target::Position, transform, worldPosition, seconds, std::move(options));
}
TweenHandle moveX(Ref<Transform> transform, float worldX, float seconds, TweenOptions options) {
  // The zeros are interpolated too, but apply uses only x here.
  return move(Target::X, transform, {worldX, 0, 0}, seconds, std::move(options));
}
TweenHandle moveY(Ref<Transform> transform, float worldY, float seconds, TweenOptions options) {
  return move(Target::Y, transform, {0, worldY, 0}, seconds, std::move(options));
}
TweenHandle moveZ(Ref<Transform> transform, float worldZ, float seconds, TweenOptions options) {
  return move(Target::Z, transform, {0, 0, worldZ}, seconds, std::move(options));
}
TweenHandle scaleTo(Ref<Transform> transform, const Vector3& localScale, float seconds, TweenOptions options) {
  return TweenTable::add({Target::Scale, transform, transform->localScale(), localScale, seconds, std::move(options)});
}
TweenHandle punchScale(Ref<Transform> transform, const Vector3& amount, float seconds, TweenOptions options) {
  return TweenTable::add({Target::Punch, transform, scaleAtRest(transform), amount, seconds, std::move(options)});
}

void cancelAllTweens() {
  // Tweens that are started while another one is destroyed here live on.
  const std::size_t count = tweens.size();
  for (std::size_t position = 0; position < count; ++position)
    if (tweens.runs(position)) end(position);
}

void stepTweens() {
  // Tweens that callbacks add lie beyond this count and wait for the next call.
  const std::size_t count = tweens.size();
  for (std::size_t position = 0; position < count; ++position)
    if (tweens.runs(position)) step(position);
  // Only after the loop, because step and end rely on positions that do not shift.
  tweens.compact();
}

void endRoutinesAndTweens() {
  cancelAllTweens();
  RoutineTable::endEverything();
}

}  // namespace engine
