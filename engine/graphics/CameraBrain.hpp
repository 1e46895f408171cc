#pragma once

#include "engine/content/Asset.hpp"
#include "engine/graphics/VirtualCamera.hpp"
#include "engine/time/Tween.hpp"

#include <string>
#include <vector>

namespace engine {

class Camera;

struct CameraBlend {
  // Names of virtual cameras; an empty name stands for any.
  std::string from, to;
  float seconds = 0;  // 0: a cut
  Ease ease = Ease::InOutSine;

  FIELDS(from, to, seconds, ease)
};

// How the view changes from one virtual camera to another. The first entry that fits is used. With a single entry of 0
// seconds from any to any, every change is a cut.
class CameraBlends : public ConfigAsset {
public:
  std::vector<CameraBlend> blends;

  FIELDS(blends)
};

// Belongs on the object of a real camera. In `onLateFrame` it places that camera at the live virtual camera, and blends
// when another one becomes live. The first one is shown without a blend.
class CameraBrain : public Behaviour {
public:
  // The camera of its object.
  Ref<Camera> outputCamera() const;
  Ref<VirtualCamera> liveCamera() const { return live_; }

  // The seconds of a blend for which `customBlends` has no entry.
  float defaultBlendTime() const { return defaultBlendTime_; }
  void setDefaultBlendTime(float seconds) { defaultBlendTime_ = seconds; }
  const Asset<CameraBlends>& customBlends() const { return customBlends_; }
  void setCustomBlends(Asset<CameraBlends> blends) { customBlends_ = blends; }

  // Whether a blend has begun and is not complete.
  bool isBlending() const { return blendElapsed_ < blendSeconds_; }

  bool ignoresTimeScale() const { return ignoreTimeScale_; }
  void setIgnoreTimeScale(bool ignore) { ignoreTimeScale_ = ignore; }

  // Shows `camera`, whatever the priorities say, until this is called with null.
  void setOverride(Ref<VirtualCamera> camera) { override_ = camera; }
  Ref<VirtualCamera> overridingCamera() const { return override_; }

  // Places the camera now. `onLateFrame` does it in every frame.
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
  CameraState blendFrom_;  // the view when another camera became live
  Ref<VirtualCamera> blendSource_;
  Ease blendEase_ = Ease::InOutSine;
  float blendElapsed_ = 0;
  float blendSeconds_ = 0;
};

}  // namespace engine
