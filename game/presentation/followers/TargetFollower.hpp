#pragma once

#include "engine/base/Curve.hpp"
#include "engine/base/Enum.hpp"
#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

#include <functional>
#include <limits>

// Follows a target late in every frame, each axis of position and rotation in a way of its own.
class TargetFollower : public engine::Behaviour {
public:
  static constexpr float defaultSmoothening = 20;

  ENUM_IN_CLASS(UpdateStyle, std::uint8_t, Off, Instant, Smooth, InSeconds)
  // When an axis takes a new target: in every frame, when it is triggered, or never by itself.
  ENUM_IN_CLASS(UpdateInterval, std::uint8_t, Automatic, Triggered, Manual)
  // Automatic keeps the distance it began with; Centered goes OffsetValue to the side that the target is on.
  ENUM_IN_CLASS(OffsetType, std::uint8_t, NoOffset, Automatic, Fixed, Centered)

  struct Axis {
    UpdateStyle AxisStyle{};
    UpdateInterval AxisInterval{};
    OffsetType Offset{};
    float maxValue = std::numeric_limits<float>::max();  // of targets
    engine::Curve progressCurve;                         // InSeconds, over 0 to 1; without keys it is a straight line
    float OffsetValue = 0, CenterOffsetValue = 0;
    float Smoothening = 0;  // Smooth: units a second; InSeconds: seconds
    FIELDS(AxisStyle, AxisInterval, Offset, maxValue, progressCurve, OffsetValue, CenterOffsetValue, Smoothening)

    float CurrentValue = 0, targetValue = 0, startValue = 0, InitOffsetValue = 0;
    float elapsed = 0, LastUpdateTime = 0;
    std::function<void()> targetReached;  // InSeconds, once

    // With the offset.
    float TargetValue() const;
    void SetTargetValue(float value);
    // How far the view is turned along this axis.
    float CenterValue() const;
    float CenterPortion() const;

    void begin(float current, float target);
    void advance(float target);
    void trigger(float value, bool immediate);
    void jumpTo(float value);
    void moveInSeconds(float value, float seconds);
    void follow(float offset);
    // Smooth, and waiting for a trigger.
    void rest();
  };
  struct CameraSettings {
    Axis X, Y, Z;
    FIELDS(X, Y, Z)
  };

  engine::Ref<engine::Transform> Target;
  CameraSettings Settings;
  bool UpdateRotation = false;      // otherwise it looks along z, turned by the centre values
  CameraSettings RotationSettings;  // Euler degrees
  FIELDS(Target, Settings, UpdateRotation, RotationSettings)

  void SetTarget(engine::Ref<engine::Transform> target);
  void WarpToTarget();

  // These act on triggered axes only.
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

  // Along x it makes up for the place of the active virtual camera.
  void FollowX();
  void UnfollowX();
  void FollowY(float offset) { Settings.Y.follow(offset); }
  void UnfollowY() { Settings.Y.rest(); }

  // Sinks from 12 m, looking down a little, to the ground within four seconds.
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
