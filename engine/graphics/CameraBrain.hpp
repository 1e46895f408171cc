#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/VirtualCamera.hpp"
#include "engine/time/Tween.hpp"

#include <string>
#include <vector>

namespace engine {

class Camera;

struct CameraBlend {
  // Names of virtual cameras; empty: any.
  std::string from, to;
  float seconds = 0;  // 0 cuts
  Ease ease = Ease::InOutSine;

  FIELDS(from, to, seconds, ease)
};

// How the view passes between pairs of virtual cameras; the first that fits holds. One blend of 0 s from any to any
// cuts everything.
class CameraBlends : public ConfigAsset {
public:
  std::vector<CameraBlend> blends;

  FIELDS(blends)
};

// On the object of a real camera: places it at the live virtual camera, late in the frame, and blends when another one
// goes live. The first one is cut to.
class CameraBrain : public Behaviour {
public:
  // The camera of its object.
  Ref<Camera> outputCamera() const;
  Ref<VirtualCamera> liveCamera() const { return live_; }

  // For pairs that the custom blends don't name.
  float defaultBlendTime() const { return defaultBlendTime_; }
  void setDefaultBlendTime(float seconds) { defaultBlendTime_ = seconds; }
  const Asset<CameraBlends>& customBlends() const { return customBlends_; }
  void setCustomBlends(Asset<CameraBlends> blends) { customBlends_ = blends; }

  // A blend is under way and not complete.
  bool isBlending() const { return blendElapsed_ < blendSeconds_; }

  bool ignoresTimeScale() const { return ignoreTimeScale_; }
  void setIgnoreTimeScale(bool ignore) { ignoreTimeScale_ = ignore; }

  // Shows this one whatever the priorities say, until none is given.
  void setOverride(Ref<VirtualCamera> camera) { override_ = camera; }

  // Places the camera now; the late step does it every frame.
  void step(float seconds);
  void onLateFrame() override;

  FIELDS(defaultBlendTime_, customBlends_, ignoreTimeScale_)

private:
  void goLive(Ref<VirtualCamera> next);

  float defaultBlendTime_ = 2;
  Asset<CameraBlends> customBlends_;
  bool ignoreTimeScale_ = false;

  Ref<VirtualCamera> live_, override_;
  bool hasShown_ = false;
  CameraState shown_;      // without shaking
  CameraState blendFrom_;  // where the view was when the live one changed
  Ref<VirtualCamera> blendSource_;
  Ease blendEase_ = Ease::InOutSine;
  float blendElapsed_ = 0;
  float blendSeconds_ = 0;
};

}  // namespace engine
