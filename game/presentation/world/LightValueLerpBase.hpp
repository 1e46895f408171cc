#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

namespace engine {
class Light;
}

// The light of a scene: its sun, and the AmbientLight on this object. The first one lives for the whole run of the
// application; each later one hands its values to that one, which blends over to them, and goes out.
class LightValueLerpBase : public engine::Behaviour {
public:
  static inline engine::Ref<LightValueLerpBase> instance;

  struct Values {
    engine::Color color;
    float intensity = 1;
    engine::Quaternion rotation;
    engine::Color ambientColor;
    float ambientIntensity = 1;
  };

  engine::Ref<engine::Light> mainLight;
  bool noLightChanges = false;      // the scene keeps the light of the one before
  float transitionDuration = 0.5f;  // seconds

  const Values& target() const { return target_; }
  // Begins a whole blend from what is on the screen.
  void setTarget(const Values& values);
  // For whoever disables it and leads the blend in its place.
  void SetValuesLerpProgress(float normalized);
  void SetLerpDone();

  void onCreate() override;
  void onLateFrame() override;

  FIELDS(mainLight, noLightChanges, transitionDuration)

private:
  Values takeFromScene(Values values);
  void handOver(LightValueLerpBase& lasting);
  void show(const Values& values);

  Values from_, shown_, target_;
  float elapsed = 0;
};
