#pragma once

#include "engine/graphics/VirtualCamera.hpp"
#include "game/presentation/cameras/FollowerSetting.hpp"

#include <array>
#include <vector>

// The camera of a race. It follows the player according to the active preset, and avoids obstacles. The static
// functions do nothing if there is no instance, or if `isPlayer` is false.
class SmartFollower : public engine::Behaviour {
public:
  using SignalType = FollowerSignal::SignalType;
  // Path: after a lane change with an obstacle close behind the runner, the camera first stays in the old lane and
  // turns towards him, until it has passed the obstacle.
  ENUM_IN_CLASS(FollowerState, std::int32_t, Follow, Path)

  static inline engine::Ref<SmartFollower> instance;

  engine::Vector3 deadZone;  // y: metres by which a jump can rise before the camera follows
  // Seconds for which an obstacle may hide the runner before the camera moves closer.
  float cameraClipReactTime = 0.01f;
  std::vector<FollowerSetting> settings;
  std::vector<FollowerSignal> signals;
  engine::Ref<engine::Transform> targetTransform;
  engine::Ref<engine::VirtualCamera> myCamera;

  // Without `force`, the new preset waits for the `exitTime` of the present one.
  static void SetSetting(FollowerSettingType type, bool isPlayer, bool force = false);
  static void SetSetting(FollowerSetting* setting, bool force = false);
  // Switches to the Default preset without a blend.
  static void ResetDefault();
  // `direction` is -1 for left and 1 for right.
  static void LaneSwap(std::int32_t direction, bool isPlayer = true);
  // `None` ends the present signal.
  static void SetSignal(SignalType type, bool isPlayer);
  // Plays the present signal backwards to its start.
  static void ResetSignal();
  static void SetTarget(engine::Ref<engine::Transform> target);
  static void SetCamera(engine::Ref<engine::VirtualCamera> camera);
  static void SetState(FollowerState state);

  FollowerSettingType CurrentSettingType() const {
    return currentSetting ? currentSetting->type : FollowerSettingType{};
  }
  FollowerState State() const { return state; }
  // The point that the camera follows: a metre above the target's smoothed height.
  engine::Vector3 targetPosition() const;

  void onCreate() override;
  void onFrame() override;
  void onDestroy() override;

  FIELDS(deadZone, cameraClipReactTime, settings, signals, targetTransform, myCamera)

private:
  struct SignalInfo {
    SignalType type{};
    float timeElapsed = 0;  // 0 to 1
    engine::Vector3 positionDirection, rotationDirection;
    float reverse = 1;  // -1: the signal plays backwards
  };

  FollowerSetting*& preset(FollowerSettingType type) { return presets.at(static_cast<std::size_t>(type)); }
  FollowerSignal& signal(SignalType type) { return signalTable.at(static_cast<std::size_t>(type)); }
  void buildTables();
  void switchTo(FollowerSetting* setting, bool force);
  void stepExitTimer();
  void stepOffset();
  void stepHeight();
  engine::Quaternion blendedRotation() const;
  void stepPath(engine::Vector3& desired);
  float passableHeight(const engine::Vector3& desired) const;
  bool keepClear(engine::Vector3& desired);
  void addSignal(engine::CameraState& pose);
  void show(const engine::CameraState& pose);

  // Pointers into `settings`.
  std::array<FollowerSetting*, static_cast<std::size_t>(FollowerSettingType::COUNT)> presets{};
  std::array<FollowerSignal, static_cast<std::size_t>(SignalType::COUNT)> signalTable;
  FollowerSetting* currentSetting = nullptr;
  FollowerSetting* queuedSetting = nullptr;
  FollowerSetting* previousSetting = nullptr;
  float cameraClipTimer = 0, currentExitTime = 0;
  engine::Vector3 currentOffset;
  float prevY = 0;                       // the target's smoothed height
  float targetZ = 0, fixedDuration = 0;  // used in the Path state
  FollowerState state{};
  SignalInfo currentSignal;
  engine::CameraState currentFollower;  // the camera's state without the signal
  std::int32_t loadEvent = -1, roundStartEvent = -1;
};
