#pragma once

#include "engine/graphics/VirtualCamera.hpp"
#include "game/presentation/cameras/FollowerSetting.hpp"

#include <array>
#include <vector>

// The camera of a race: it follows the player by the present preset and keeps clear of obstacles. The static operations
// do nothing without one, and nothing for a runner that is not the player.
class SmartFollower : public engine::Behaviour {
public:
  using SignalType = FollowerSignal::SignalType;
  // Path: it stays in its lane and looks after the runner, until the new lane is free behind that.
  ENUM_IN_CLASS(FollowerState, std::int32_t, Follow, Path)

  static inline engine::Ref<SmartFollower> instance;

  engine::Vector3 deadZone;           // y: how far a jump goes before the camera rises
  float cameraClipReactTime = 0.01f;  // seconds for which the runner may be hidden before the camera comes near
  std::vector<FollowerSetting> settings;
  std::vector<FollowerSignal> signals;
  engine::Ref<engine::Transform> targetTransform;
  engine::Ref<engine::VirtualCamera> myCamera;

  // Unless it is forced it waits for the present preset's exitTime.
  static void SetSetting(FollowerSettingType type, bool isPlayer, bool force = false);
  static void SetSetting(FollowerSetting* setting, bool force = false);
  // Jumps to the Default preset.
  static void ResetDefault();
  // -1 is left.
  static void LaneSwap(std::int32_t direction, bool isPlayer = true);
  // None ends the one that runs.
  static void SetSignal(SignalType type, bool isPlayer);
  // It runs back to its start.
  static void ResetSignal();
  static void SetTarget(engine::Ref<engine::Transform> target);
  static void SetCamera(engine::Ref<engine::VirtualCamera> camera);
  static void SetState(FollowerState state);

  FollowerSettingType CurrentSettingType() const {
    return currentSetting ? currentSetting->type : FollowerSettingType{};
  }
  FollowerState State() const { return state; }
  // The followed point: a metre above the target's smoothed height.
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
    float reverse = 1;  // -1: backwards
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

  std::array<FollowerSetting*, static_cast<std::size_t>(FollowerSettingType::COUNT)> presets{};  // into `settings`
  std::array<FollowerSignal, static_cast<std::size_t>(SignalType::COUNT)> signalTable;
  FollowerSetting* currentSetting = nullptr;
  FollowerSetting* queuedSetting = nullptr;
  FollowerSetting* previousSetting = nullptr;
  float cameraClipTimer = 0, currentExitTime = 0;
  engine::Vector3 currentOffset;
  float prevY = 0;                       // the target's smoothed height
  float targetZ = 0, fixedDuration = 0;  // of the Path state
  FollowerState state{};
  SignalInfo currentSignal;
  engine::CameraState currentFollower;  // without the signal
  std::int32_t loadEvent = -1, roundStartEvent = -1;
};
