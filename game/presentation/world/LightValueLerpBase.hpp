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

  // What it blends to. Setting one of them calls Changed.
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
  // Begins a whole blend from what is on the screen.
  void Changed();
  // For whoever disables it and leads the blend in its place.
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
