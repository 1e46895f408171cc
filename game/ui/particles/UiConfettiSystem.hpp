#pragma once

#include "engine/graphics/Gradient.hpp"
#include "engine/scene/Behaviour.hpp"

#include <vector>

namespace engine {
class RectTransform;
}

// Shoots its children out in one burst. They move until `Stop` is called.
class UiConfettiSystem : public engine::Behaviour {
public:
  engine::MinMaxCurve force;  // units per second
  float angle = 90;           // degrees, counterclockwise from the right
  float spread = 90;
  float gravity = 0.89f;
  float drag = 0.9f;
  engine::MinMaxCurve spin{720, 1440};  // degrees per second
  FIELDS(force, angle, spread, gravity, drag, spin)

  void Play();
  // The children stay where they are.
  void Stop() { state = State::Stop; }
  bool IsPlaying() const { return state != State::Stop; }

  void onCreate() override;
  void onFrame() override;

private:
  enum class State : std::uint8_t { Stop, Play, Playing };
  struct ConfettiPaper {
    engine::Ref<engine::RectTransform> rectT;
    engine::Vector2 velocity;
  };

  State state = State::Stop;
  std::vector<ConfettiPaper> papers;
};
