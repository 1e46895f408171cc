#pragma once

#include "engine/scene/Behaviour.hpp"

#include <string>

namespace engine {
class Label;
class Slider;
}  // namespace engine

// Deactivates its object unless the feature switch `debug_window` is on.
class DebugOnly : public engine::Behaviour {
public:
  void onCreate() override;
};

// Destroys its object as soon as it is created.
class CheatController : public engine::Behaviour {
public:
  void onCreate() override;
};

class DebugWindow : public engine::Behaviour {};

// Shows the smoothed frame rate.
class FPSDisplay : public engine::Behaviour {
public:
  void onFrame() override;

  FIELDS(fpsText)

private:
  engine::Ref<engine::Label> fpsText;
  float deltaTime = 0;
};

// Calls an OPERATION of a component in the scene whenever its slider changes. Passes the value from before that change.
class SliderValueHandler : public engine::Behaviour {
public:
  std::string target;  // the name of an object
  std::string componentName;
  std::string methodName;
  engine::Ref<engine::Slider> slider;
  engine::Ref<engine::Label> sliderText;
  std::string arg;  // the value for the next call
  FIELDS(target, componentName, methodName, slider, sliderText, arg)

  void onCreate() override;

private:
  void valueChanged(float value);

  engine::Ref<engine::SceneObject> targetSceneObject;
};
