#pragma once

#include "engine/base/Curve.hpp"
#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"

namespace engine {
class ImpulseSignal;
}

// A preset of the race camera. A blend value is the part of the remaining way that the camera covers per second.
struct FollowerSetting {
  // clang-format off
  ENUM_IN_CLASS(FollowerSettingType, std::int32_t,
       None, Default, Interior, WallClimb, Stunt1, Slide, Stumble, WallRunLeft, WallRunRight, Zipline, SwapLane, Roto,
       RotoLifted, LockToPlayer, StartOverView, EnvOverView_1, EndOverView_2, COUNT)
  // clang-format on

  FollowerSettingType type{};
  engine::Vector3 offset;  // offset from the followed point, in metres
  engine::Vector3 angle;
  bool looksAtTarget = false;  // turns to the runner instead of using `angle`; for a camera that circles him
  float blendValue = 0;
  engine::Vector3 positionBlend3D;  // if it is zero, `blendValue` applies to all axes
  float cameraFOV = 0;              // 0: the value of the Default preset
  bool ignoreCollision = false;
  float exitTime = 0;  // seconds before another preset may replace this one without force
  // Used while the camera moves on to the next preset. `transitionRotationBlend` is per frame, not per second.
  engine::Vector3 transitionPositionBlend, transitionRotationBlend;
  FollowerSettingType transitionTo{};  // the preset that follows automatically
  FIELDS(type,
      offset,
      angle,
      looksAtTarget,
      blendValue,
      positionBlend3D,
      cameraFOV,
      ignoreCollision,
      exitTime,
      transitionPositionBlend,
      transitionRotationBlend,
      transitionTo)

  float distance() const { return offset.length(); }
};

struct FollowerSignalData {
  float time = 0;        // seconds
  bool persist = false;  // keeps its last value until it is reset
  // The strength from the start of the signal (0) to its end (1): metres and degrees in random directions, and degrees
  // of field of view.
  engine::Curve positionCurve, rotationCurve, fovCurve;
  FIELDS(time, persist, positionCurve, rotationCurve, fovCurve)
};

// A shake or a push that is added to the preset.
struct FollowerSignal {
  ENUM_IN_CLASS(SignalType, std::int32_t, None, Shake, Boost, ShakeMinor, TestWithK, ShakeStrong, COUNT)

  SignalType type{};
  bool useImpulse = false;  // fires `signalAsset` instead of using the curves
  engine::Asset<engine::ImpulseSignal> signalAsset;
  FollowerSignalData signalData;
  FIELDS(type, useImpulse, signalAsset, signalData)
};

using FollowerSettingType = FollowerSetting::FollowerSettingType;
