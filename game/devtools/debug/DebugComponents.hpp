#pragma once

#include "engine/scene/Behaviour.hpp"

#include <string>

namespace engine {
class Label;
class Slider;
}  // namespace engine

// Its object is there only with the feature switch `debug_window`.
class DebugOnly : public engine::Behaviour {
public:
  void onCreate() override;
};

// Its object is never there.
class CheatController : public engine::Behaviour {
public:
  void onCreate() override;
};

class DebugWindow : public engine::Behaviour {};

// The frame rate, smoothed.
class FPSDisplay : public engine::Behaviour {
public:
  void onFrame() override;

  FIELDS(fpsText)

private:
  engine::Ref<engine::Label> fpsText;
  float deltaTime = 0;
};

// Calls an OPERATION of a component in the scene whenever its slider changes: with the value before that change.
class SliderValueHandler : public engine::Behaviour {
public:
  std::string target;  // the name of an object
  std::string componentName;
  std::string methodName;
  engine::Ref<engine::Slider> slider;
  engine::Ref<engine::Label> sliderText;
  std::string arg;  // for the next call
  FIELDS(target, componentName, methodName, slider, sliderText, arg)

  void onCreate() override;

private:
  void valueChanged(float value);

  engine::Ref<engine::SceneObject> targetSceneObject;
};
