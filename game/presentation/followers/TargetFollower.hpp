#pragma once

#include "engine/base/Curve.hpp"
#include "engine/base/Enum.hpp"
#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <functional>
#include <limits>

// Follows a target, late in every frame. Each axis of position and rotation has its own settings.
class TargetFollower : public engine::Behaviour {
public:
  static constexpr float defaultSmoothening = 20;

  ENUM_IN_CLASS(UpdateStyle, std::uint8_t, Off, Instant, Smooth, InSeconds)
  // When an axis takes over a new target value: in every frame, when it is triggered, or never automatically.
  ENUM_IN_CLASS(UpdateInterval, std::uint8_t, Automatic, Triggered, Manual)
  // Automatic keeps the initial distance. Centered moves the axis by `OffsetValue` to the side on which the target is.
  ENUM_IN_CLASS(OffsetType, std::uint8_t, NoOffset, Automatic, Fixed, Centered)

  struct Axis {
    UpdateStyle AxisStyle{};
    UpdateInterval AxisInterval{};
    OffsetType Offset{};
    float maxValue = std::numeric_limits<float>::max();  // upper limit for target values
    engine::Curve progressCurve;  // for InSeconds: progress over time, both from 0 to 1; linear if it has no keys
    float OffsetValue = 0, CenterOffsetValue = 0;
    float Smoothening = 0;  // Smooth: units per second; InSeconds: seconds
    FIELDS(AxisStyle, AxisInterval, Offset, maxValue, progressCurve, OffsetValue, CenterOffsetValue, Smoothening)

    float CurrentValue = 0, targetValue = 0, startValue = 0, InitOffsetValue = 0;
    float elapsed = 0, LastUpdateTime = 0;
    std::function<void()> targetReached;  // called once, at the end of an InSeconds move

    // The target value, including the offset.
    float TargetValue() const;
    void SetTargetValue(float value);
    // How far the direction of view turns along this axis.
    float CenterValue() const;
    float CenterPortion() const;

    void begin(float current, float target);
    void advance(float target);
    void trigger(float value, bool immediate);
    void jumpTo(float value);
    void moveInSeconds(float value, float seconds);
    void follow(float offset);
    // Stops following: the axis becomes Smooth, and waits for a trigger.
    void rest();
  };
  struct CameraSettings {
    Axis X, Y, Z;
    FIELDS(X, Y, Z)
  };

  engine::Ref<engine::Transform> Target;
  CameraSettings Settings;
  bool UpdateRotation = false;      // if false, the object looks along z, turned by the axes' `CenterValue`
  CameraSettings RotationSettings;  // Euler degrees
  FIELDS(Target, Settings, UpdateRotation, RotationSettings)

  void SetTarget(engine::Ref<engine::Transform> target);
  void WarpToTarget();

  // These functions change only axes with the interval Triggered.
  void TriggerAll(bool immediate);
  void TriggerX(float value, bool immediate) { Settings.X.trigger(value, immediate); }
  void TriggerY(float value, bool immediate) { Settings.Y.trigger(value, immediate); }
  void TriggerZ(float value, bool immediate) { Settings.Z.trigger(value, immediate); }
  void TriggerRotationX(float value, bool immediate) { RotationSettings.X.trigger(value, immediate); }
  void TriggerRotationY(float value, bool immediate) { RotationSettings.Y.trigger(value, immediate); }
  void TriggerRotationZ(float value, bool immediate) { RotationSettings.Z.trigger(value, immediate); }
  void Estimate(const engine::Vector3& position);

  void MoveToTargetInstantX(float value) { moveInstantly(Settings.X, &engine::Vector3::x, value); }
  void MoveToTargetInstantY(float value) { moveInstantly(Settings.Y, &engine::Vector3::y, value); }
  void MoveToTargetInstantZ(float value) { moveInstantly(Settings.Z, &engine::Vector3::z, value); }
  void MoveToTargetInstant(const engine::Vector3& position);
  void RotateToTargetInstantX(float value) { rotateInstantly(RotationSettings.X, &engine::Vector3::x, value); }
  void RotateToTargetInstantY(float value) { rotateInstantly(RotationSettings.Y, &engine::Vector3::y, value); }
  void RotateToTargetInstantZ(float value) { rotateInstantly(RotationSettings.Z, &engine::Vector3::z, value); }
  void Reset();

  void MoveToTargetInSecondsY(float value, float seconds) { Settings.Y.moveInSeconds(value, seconds); }
  void RotateToTargetInSecondsX(float value, float seconds, std::function<void()> callback);

  // Follows the target along x, shifted by the position of the active virtual camera.
  void FollowX();
  void UnfollowX();
  void FollowY(float offset) { Settings.Y.follow(offset); }
  void UnfollowY() { Settings.Y.rest(); }

  // Moves from 12 m above the target down to it within four seconds. The view is first tilted down a little.
  void SetupStartupSettings();
  void SetRotationUpdateEnabled(bool enabled) { UpdateRotation = enabled; }
  void RotationXReached() { endRotation(RotationSettings.X); }
  void RotationYReached() { endRotation(RotationSettings.Y); }
  void RotationZReached() { endRotation(RotationSettings.Z); }
  void ClearRotations();

  void onLateFrame() override;

private:
  void moveInstantly(Axis& axis, float engine::Vector3::*coordinate, float value);
  void rotateInstantly(Axis& axis, float engine::Vector3::*coordinate, float value);
  void endRotation(Axis& axis);

  engine::Vector3 tempRotation;
};
