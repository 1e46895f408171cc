#pragma once

#include "engine/base/Curve.hpp"
#include "engine/base/Math.hpp"
#include "engine/content/Asset.hpp"

namespace engine {
class ImpulseSignal;
}

// One way to look at the runner. Blends are shares a second.
struct FollowerSetting {
  // clang-format off
  ENUM_IN_CLASS(FollowerSettingType, std::int32_t,
       None, Default, Interior, WallClimb, Stunt1, Slide, Stumble, WallRunLeft, WallRunRight, Zipline, SwapLane, Roto,
       RotoLifted, LockToPlayer, StartOverView, EnvOverView_1, EndOverView_2, COUNT)
  // clang-format on

  FollowerSettingType type{};
  engine::Vector3 offset;  // from the followed point
  engine::Vector3 angle;
  bool looksAtTarget = false;  // in place of the angle: for a camera that goes round the runner
  float blendValue = 0;
  engine::Vector3 positionBlend3D;  // zero: blendValue on all axes
  float cameraFOV = 0;              // 0: that of Default
  bool ignoreCollision = false;
  float exitTime = 0;  // seconds before an unforced preset may follow
  // While the camera moves on to the next preset; the second is a share a frame.
  engine::Vector3 transitionPositionBlend, transitionRotationBlend;
  FollowerSettingType transitionTo{};  // follows by itself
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
  bool persist = false;  // holds its end until it is reset
  // From 0 to 1: metres and degrees in random directions, degrees of view.
  engine::Curve positionCurve, rotationCurve, fovCurve;
  FIELDS(time, persist, positionCurve, rotationCurve, fovCurve)
};

// A shake or a push on top of the preset.
struct FollowerSignal {
  ENUM_IN_CLASS(SignalType, std::int32_t, None, Shake, Boost, ShakeMinor, TestWithK, ShakeStrong, COUNT)

  SignalType type{};
  bool useImpulse = false;  // fires the asset in place of the curves
  engine::Asset<engine::ImpulseSignal> signalAsset;
  FollowerSignalData signalData;
  FIELDS(type, useImpulse, signalAsset, signalData)
};

using FollowerSettingType = FollowerSetting::FollowerSettingType;
