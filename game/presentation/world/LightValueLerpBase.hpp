#pragma once

#include "engine/scene/Behaviour.hpp"

namespace engine {
class Light;
}

// The light of a scene. The first one lives for the whole run of the application.
class LightValueLerpBase : public engine::Behaviour {
public:
  static inline engine::Ref<LightValueLerpBase> instance;

  engine::Ref<engine::Light> mainLight;
  bool noLightChanges = false;      // the scene keeps the light of the one before
  float transitionDuration = 0.5f;  // seconds

  void onCreate() override;

  FIELDS(mainLight, noLightChanges, transitionDuration)
};
