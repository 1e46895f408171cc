#pragma once

#include "engine/graphics/Gradient.hpp"
#include "engine/scene/Behaviour.hpp"

#include <vector>

namespace engine {
class RectTransform;
}

// Shoots its children out in one burst, which never ends by itself.
class UiConfettiSystem : public engine::Behaviour {
public:
  engine::MinMaxCurve force;  // units a second
  float angle = 90;           // degrees from the right, against the clock
  float spread = 90;
  float gravity = 0.89f;
  float drag = 0.9f;
  engine::MinMaxCurve spin{720, 1440};  // degrees a second
  FIELDS(force, angle, spread, gravity, drag, spin)

  void Play();
  // They freeze where they are.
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
