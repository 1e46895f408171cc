#pragma once

#include "engine/base/Math.hpp"
#include "engine/scene/Behaviour.hpp"

namespace engine {
class Light;
}

// The light of a scene: its sun, and the AmbientLight on this object. The first instance lives until the program ends.
// Each later instance hands its values to the first one, which blends over to them, and switches itself off.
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
  bool noLightChanges = false;      // keep the light of the previous scene
  float transitionDuration = 0.5f;  // seconds

  // The values at the end of the blend. Setting one of them calls `Changed`.
  engine::Color color() const { return target_.color; }
  float intensity() const { return target_.intensity; }
  engine::Quaternion rotation() const { return target_.rotation; }
  engine::Color ambientColor() const { return target_.ambientColor; }
  float ambientIntensity() const { return target_.ambientIntensity; }
  void setColor(const engine::Color& value) { change(target_.color, value); }
  void setIntensity(float value) { change(target_.intensity, value); }
  void setRotation(const engine::Quaternion& value) { change(target_.rotation, value); }
  void setAmbientColor(const engine::Color& value) { change(target_.ambientColor, value); }
  void setAmbientIntensity(float value) { change(target_.ambientIntensity, value); }
  // Starts a new blend from the values that are shown now.
  void Changed();
  // For code that disables this component and controls the blend itself.
  void SetValuesLerpProgress(float normalized);
  void SetLerpDone();

  void onCreate() override;
  void onLateFrame() override;

  FIELDS(mainLight, noLightChanges, transitionDuration)

private:
  template <class T> void change(T& target, const T& value) {
    target = value;
    Changed();
  }
  Values takeFromScene(Values values);
  void handOver(LightValueLerpBase& lasting);
  void show(const Values& values);

  Values from_, shown_, target_;
  float elapsed = 0;
};
