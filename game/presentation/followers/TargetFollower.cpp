/*
 * Moves an object after a target, with separate rules for each axis of position and rotation.
 * `onLateFrame` passes the target's position to the axes, which advance their `CurrentValue` by
 * style, interval and offset, and writes the results to the transform. The axes therefore hold the
 * real state: a change to the transform alone is overwritten in the next late frame while there is
 * a target. Rotation comes from its own axes while `UpdateRotation` is set, otherwise from the
 * centre values of the position axes.
 */
#include "game/presentation/followers/TargetFollower.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/VirtualCamera.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"
#include "game/presentation/cameras/CameraController.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

COMPONENT(TargetFollower, engine::Behaviour);
OPERATION(TargetFollower, WarpToTarget);
OPERATION(TargetFollower, TriggerAll);
OPERATION(TargetFollower, TriggerX);
OPERATION(TargetFollower, TriggerY);
OPERATION(TargetFollower, TriggerZ);
OPERATION(TargetFollower, TriggerRotationX);
OPERATION(TargetFollower, TriggerRotationY);
OPERATION(TargetFollower, TriggerRotationZ);
OPERATION(TargetFollower, MoveToTargetInstantX);
OPERATION(TargetFollower, MoveToTargetInstantY);
OPERATION(TargetFollower, MoveToTargetInstantZ);
OPERATION(TargetFollower, RotateToTargetInstantX);
OPERATION(TargetFollower, RotateToTargetInstantY);
OPERATION(TargetFollower, RotateToTargetInstantZ);
OPERATION(TargetFollower, MoveToTargetInSecondsY);
OPERATION(TargetFollower, Reset);
OPERATION(TargetFollower, FollowX);
OPERATION(TargetFollower, UnfollowX);
OPERATION(TargetFollower, FollowY);
OPERATION(TargetFollower, UnfollowY);
OPERATION(TargetFollower, SetupStartupSettings);
OPERATION(TargetFollower, SetRotationUpdateEnabled);
OPERATION(TargetFollower, ClearRotations);

namespace {

constexpr float negligible = 0.001f;

// Returns -1, 0 or 1. The small dead zone keeps a value that trembles around zero from switching
// sides.
float sideOf(float value) { return std::abs(value) < negligible ? 0 : std::copysign(1.0f, value); }

template <class Visit> void forAxes(TargetFollower::CameraSettings& axes, const engine::Vector3& values, Visit visit) {
  visit(axes.X, values.x);
  visit(axes.Y, values.y);
  visit(axes.Z, values.z);
}

engine::Vector3 advanced(TargetFollower::CameraSettings& axes, const engine::Vector3& target) {
  forAxes(axes, target, [](auto& axis, float value) { axis.advance(value); });
  return {axes.X.CurrentValue, axes.Y.CurrentValue, axes.Z.CurrentValue};
}

}  // namespace

// --- an axis

float TargetFollower::Axis::TargetValue() const {
  // For a target of 4: Automatic with an initial offset of -10 gives -6, Fixed with an offset of 2
  // gives 6, and Centered with 2 gives 2, because there only the side counts.
  switch (Offset) {
    case OffsetType::Automatic: return targetValue + InitOffsetValue;
    case OffsetType::Fixed: return targetValue + OffsetValue;
    case OffsetType::Centered: return sideOf(targetValue) * OffsetValue;
    default: return targetValue;
  }
}

void TargetFollower::Axis::SetTargetValue(float value) {
  targetValue = value;
  // A timed move interpolates from here, so the style must be set before this call.
  if (AxisStyle == UpdateStyle::InSeconds) startValue = CurrentValue;
}

float TargetFollower::Axis::CenterValue() const {
  if (Offset == OffsetType::Centered) return sideOf(targetValue) * CenterOffsetValue;
  return Offset == OffsetType::Fixed ? CenterOffsetValue : 0;
}

// With an `OffsetValue` of 2, a target of -1 gives 0.5, and one of 2 or more gives 1.
float TargetFollower::Axis::CenterPortion() const { return std::min(1.0f, std::abs(targetValue) / OffsetValue); }

void TargetFollower::Axis::begin(float current, float target) {
  maxValue = std::numeric_limits<float>::infinity();
  // Must precede `SetTargetValue`, which copies it as the start of a timed move.
  CurrentValue = current;
  SetTargetValue(target);
  // The distance that an Automatic offset keeps: an object at 5 with its target at 15 stays 10
  // behind.
  InitOffsetValue = current - target;
  LastUpdateTime = static_cast<float>(engine::Time::time());
}

void TargetFollower::Axis::advance(float target) {
  // Compare with the previous target, without the offset. With its offset the value would differ in every frame, and a
  // timed move would restart each time.
  const float wanted = std::min(target, maxValue);
  // Only an Automatic axis accepts the new target here; others keep the one they were given.
  if (AxisInterval == UpdateInterval::Automatic && std::abs(targetValue - wanted) > negligible) SetTargetValue(wanted);
  LastUpdateTime = static_cast<float>(engine::Time::time());

  if (AxisStyle == UpdateStyle::Instant) CurrentValue = TargetValue();
  // `Smoothening` is a speed here, in units per second, but a duration in seconds for a timed
  // move. At 5 and a frame of 0.02 seconds, the value moves by 0.1 at most.
  if (AxisStyle == UpdateStyle::Smooth)
    CurrentValue = engine::moveTowards(CurrentValue, TargetValue(), Smoothening * engine::Time::frameTime());
  if (AxisStyle != UpdateStyle::InSeconds) return;

  elapsed += engine::Time::frameTime();
  // Without a curve, a move from 12 to 0 in 4 seconds is at 9 after the first second. A duration
  // of zero skips this block and so never divides.
  if (elapsed < Smoothening) {
    const float share = elapsed / Smoothening;
    CurrentValue =
        engine::lerp(startValue, TargetValue(), progressCurve.keys.empty() ? share : progressCurve.evaluate(share));
    return;
  }
  CurrentValue = TargetValue();
  // Reset before the callback, which may start the next move. The exchange likewise empties
  // `targetReached` first, so a new callback set inside the old one survives. A callback takes the
  // place of `rest` and has to end the timed style itself, or the move would run again.
  elapsed = 0;
  if (const auto reached = std::exchange(targetReached, {}))
    reached();
  else
    rest();
}

// Ignored unless the axis is Triggered. Without `immediate`, the value travels to the target by
// the axis style.
void TargetFollower::Axis::trigger(float value, bool immediate) {
  if (AxisInterval != UpdateInterval::Triggered) return;
  SetTargetValue(std::min(value, maxValue));
  if (immediate) CurrentValue = TargetValue();
}

// Sets the value without the offset, whatever the interval. The next `advance` may move it on
// towards the target with its offset.
void TargetFollower::Axis::jumpTo(float value) {
  SetTargetValue(value);
  CurrentValue = value;
}

void TargetFollower::Axis::moveInSeconds(float value, float seconds) {
  AxisStyle = UpdateStyle::InSeconds;
  Offset = OffsetType::Fixed;
  // A Fixed offset of 0 makes the move end exactly at `value`.
  OffsetValue = elapsed = 0;
  Smoothening = seconds;
  SetTargetValue(value);
}

void TargetFollower::Axis::follow(float offset) {
  // Comes first, because it resets the interval and offset that are set next.
  rest();
  AxisInterval = UpdateInterval::Automatic;
  Offset = OffsetType::Fixed;
  OffsetValue = offset;
}

// After this the axis holds its target until `trigger` or another method gives it a new one.
void TargetFollower::Axis::rest() {
  AxisStyle = UpdateStyle::Smooth;
  AxisInterval = UpdateInterval::Triggered;
  Offset = OffsetType::NoOffset;
  OffsetValue = 0;
  Smoothening = defaultSmoothening;
}

// --- the follower

void TargetFollower::onLateFrame() {
  if (!Target) return;
  transform().setPosition(advanced(Settings, Target->position()));
  // Automatic rotation axes head for zero. The angles are kept in `tempRotation`, because angles
  // read back from a rotation can differ from those that were set.
  if (UpdateRotation) return transform().setEulerAngles(tempRotation = advanced(RotationSettings, {}));
  // With all centre values at 0 the object looks straight forward; others tilt the view to their
  // side.
  const engine::Vector3 center(Settings.X.CenterValue(), Settings.Y.CenterValue(), Settings.Z.CenterValue());
  transform().setRotation(engine::Quaternion::look(engine::Vector3::forward + center));
}

void TargetFollower::SetTarget(engine::Ref<engine::Transform> target) {
  Target = target;
  if (!Target) return;
  // Starts the axes from the present positions, so an Automatic offset keeps the distance at this
  // moment.
  const engine::Vector3 own = transform().position(), theirs = Target->position();
  Settings.X.begin(own.x, theirs.x);
  Settings.Y.begin(own.y, theirs.y);
  Settings.Z.begin(own.z, theirs.z);
}

void TargetFollower::WarpToTarget() {
  // Changes the current values only. The transform follows in the next late frame, after the axes
  // have advanced from there.
  if (Target) forAxes(Settings, Target->position(), [](Axis& axis, float value) { axis.CurrentValue = value; });
}

void TargetFollower::TriggerAll(bool immediate) {
  if (Target) forAxes(Settings, Target->position(), [=](Axis& axis, float value) { axis.trigger(value, immediate); });
}

// Gives the Triggered axes a position to head for, even without a `Target`.
void TargetFollower::Estimate(const engine::Vector3& position) {
  forAxes(Settings, position, [](Axis& axis, float value) { axis.trigger(value, false); });
}

void TargetFollower::moveInstantly(Axis& axis, float engine::Vector3::*coordinate, float value) {
  // Both the axis and the transform are set: the transform so that the move shows at once, the
  // axis so that the next late frame doesn't undo it.
  axis.jumpTo(value);
  engine::Vector3 position = transform().position();
  position.*coordinate = value;
  transform().setPosition(position);
}

void TargetFollower::MoveToTargetInstant(const engine::Vector3& position) {
  forAxes(Settings, position, [](Axis& axis, float value) { axis.jumpTo(value); });
  transform().setPosition(position);
}

void TargetFollower::rotateInstantly(Axis& axis, float engine::Vector3::*coordinate, float value) {
  axis.jumpTo(value);
  tempRotation.*coordinate = value;
  transform().setEulerAngles(tempRotation);
}

void TargetFollower::Reset() {
  // Goes to the origin, not to where the object started.
  MoveToTargetInstant({});
  forAxes(RotationSettings, {}, [](Axis& axis, float value) { axis.jumpTo(value); });
  transform().setEulerAngles(tempRotation = {});
}

void TargetFollower::RotateToTargetInSecondsX(float value, float seconds, std::function<void()> callback) {
  RotationSettings.X.moveInSeconds(value, seconds);
  // Replaces an earlier callback. It runs only if `onLateFrame` updates the rotation, so
  // `UpdateRotation` must be set and a target present.
  RotationSettings.X.targetReached = std::move(callback);
}

void TargetFollower::FollowX() {
  // Subtracts the active camera's x from the target's: with the camera at 3, a target at 10 gives
  // 7. The controller and its active camera must exist.
  Settings.X.follow(-CameraController::instance->ActiveCamera->transform().position().x);
}

void TargetFollower::UnfollowX() {
  // Makes the axis Triggered, or the next call would be ignored. That call sets the value to 0 at
  // once; the Off style and Manual interval then hold it there against later updates and triggers.
  Settings.X.rest();
  Settings.X.trigger(0, true);
  Settings.X.Smoothening = 0;
  Settings.X.AxisStyle = UpdateStyle::Off;
  Settings.X.AxisInterval = UpdateInterval::Manual;
}

void TargetFollower::SetupStartupSettings() {
  UpdateRotation = true;
  // The jumps set the values from which the timed moves start, so they come first. Height goes
  // from 12 to 0 and the x rotation from 10 to 0 in the same 4 seconds.
  MoveToTargetInstantY(12);
  RotateToTargetInstantX(10);
  MoveToTargetInSecondsY(0, 4);
  RotateToTargetInSecondsX(0, 4, [this] { RotationXReached(); });
}

void TargetFollower::endRotation(Axis& axis) {
  axis.rest();
  // One switch for all three rotation axes: the end of one also stops the others, and the view
  // follows the centre values again.
  UpdateRotation = false;
}

void TargetFollower::ClearRotations() {
  RotationXReached();
  RotationYReached();
  RotationZReached();
  // Clears the stored angles too, so a later instant rotation about one axis doesn't bring back
  // the old angles of the others.
  transform().setEulerAngles(tempRotation = {});
}
