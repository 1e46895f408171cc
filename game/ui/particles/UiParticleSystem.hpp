#pragma once

#include "engine/graphics/Gradient.hpp"
#include "engine/scene/Behaviour.hpp"

#include <vector>

namespace engine {
class Graphic;
}

// Lets its children, which are graphics, appear at random places in its rectangle and rise. It starts when it is
// created.
class UiParticleSystem : public engine::Behaviour {
public:
  engine::MinMaxCurve rateOverTime = 1;  // per second
  engine::MinMaxCurve startRotation;     // degrees
  engine::MinMaxCurve startSize = 1;
  engine::MinMaxCurve lifeTime = 1;  // seconds
  engine::MinMaxCurve speed;
  engine::MinMaxCurve spin;  // degrees per second
  engine::Gradient colorOverLifeTime;
  FIELDS(rateOverTime, startRotation, startSize, lifeTime, speed, spin, colorOverLifeTime)

  bool IsPlaying = false;
  // Starts from the beginning.
  void Play();
  // The children stay where they are.
  void Stop() { IsPlaying = false; }

  void onCreate() override { Play(); }
  void onFrame() override;

private:
  struct UiParticle {
    engine::Ref<engine::Graphic> g;  // enabled while the particle is visible
    engine::Vector2 speed, startPos;
    float spawnTime = 0, startRotation = 0, spin = 0, lifeTime = 0;
  };

  void spawn();
  void show(const UiParticle& particle) const;

  float t = 0;
  float nextSpawnTime = 0;
  std::vector<UiParticle> particles;
};
