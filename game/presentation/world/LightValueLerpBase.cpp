/*
 * Blends the sun and the ambient light from the values shown now to target values. The first
 * instance does this in every late frame until the transition time is over. Later instances only
 * collect the values of their scene, pass them on as a new target and disable themselves.
 */
#include "game/presentation/world/LightValueLerpBase.hpp"

#include "engine/base/Registration.hpp"
#include "engine/graphics/Graphics.hpp"
#include "engine/graphics/Light.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Time.hpp"

COMPONENT(LightValueLerpBase, engine::Behaviour);

void LightValueLerpBase::onCreate() {
  if (instance) return handOver(*instance);
  instance = this;
  engine::keepAcrossScenes(&object());
  target_ = takeFromScene(
      {.ambientColor = engine::Graphics::ambientColor(), .ambientIntensity = engine::Graphics::ambientIntensity()});
  // Shows the first scene's values at once and marks the blend as finished, so `onLateFrame` has
  // nothing to do.
  SetLerpDone();
}

// Replaces the values for which this scene has a light.
LightValueLerpBase::Values LightValueLerpBase::takeFromScene(Values values) {
  if (mainLight) {
    values.color = mainLight->color;
    values.intensity = mainLight->intensity;
    values.rotation = mainLight->transform().rotation();
  }
  if (const auto ambient = getComponent<engine::AmbientLight>()) {
    values.ambientColor = ambient->color;
    values.ambientIntensity = ambient->intensity;
    // The component only supplies values; from here on `show` sets the ambient light.
    ambient->setEnabled(false);
  }
  return values;
}

void LightValueLerpBase::handOver(LightValueLerpBase& lasting) {
  // Values for which the new scene has no light keep the present target. This also runs with
  // `noLightChanges`, so the scene's AmbientLight is switched off in that case too.
  const Values values = takeFromScene(lasting.target_);
  lasting.show(lasting.shown_);  // the new scene may have changed the ambient light already
  setEnabled(false);
  if (noLightChanges) return;

  // The lasting light takes over the settings that aren't blended, and the scene's own light goes
  // off so that only one sun shines.
  if (mainLight && lasting.mainLight) {
    lasting.mainLight->cullingMask = mainLight->cullingMask;
    lasting.mainLight->shadowStrength = mainLight->shadowStrength;
    lasting.mainLight->shadowDistance = mainLight->shadowDistance;
    mainLight->setEnabled(false);
  }
  lasting.transitionDuration = transitionDuration;
  lasting.change(lasting.target_, values);
  // With a duration of 0, `onLateFrame` would return at once and the new target would never be
  // shown.
  if (transitionDuration <= 0.001f) lasting.SetLerpDone();
}

void LightValueLerpBase::Changed() {
  // Starting from `shown_` avoids a jump if a blend is interrupted halfway.
  from_ = shown_;
  elapsed = 0;
}

void LightValueLerpBase::onLateFrame() {
  if (elapsed >= transitionDuration) return;
  elapsed += engine::Time::frameTime();
  // With a duration of 0.5 s and frames of 0.2 s, the progress is 0.4, then 0.8, and the third
  // frame ends exactly on the target.
  if (elapsed >= transitionDuration)
    SetLerpDone();
  else
    SetValuesLerpProgress(elapsed / transitionDuration);
}

void LightValueLerpBase::SetValuesLerpProgress(float normalized) {
  using engine::lerp;
  show({lerp(from_.color, target_.color, normalized),
      lerp(from_.intensity, target_.intensity, normalized),
      lerp(from_.rotation, target_.rotation, normalized),
      lerp(from_.ambientColor, target_.ambientColor, normalized),
      lerp(from_.ambientIntensity, target_.ambientIntensity, normalized)});
}

void LightValueLerpBase::SetLerpDone() {
  // With both ends equal, later progress values change nothing until a new target is set.
  from_ = target_;
  show(target_);
  elapsed = transitionDuration;
}

void LightValueLerpBase::show(const Values& values) {
  shown_ = values;
  if (mainLight) {
    mainLight->color = values.color;
    mainLight->intensity = values.intensity;
    mainLight->transform().setRotation(values.rotation);
  }
  engine::Graphics::setAmbientColor(values.ambientColor);
  engine::Graphics::setAmbientIntensity(values.ambientIntensity);
}
