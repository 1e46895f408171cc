#pragma once

#include "engine/graphics/Gradient.hpp"
#include "engine/graphics/Renderer.hpp"

#include <cstdint>
#include <vector>

namespace engine {

struct ParticleBurst {
  float time = 0;
  std::int32_t count = 10;
  FIELDS(time, count)
};

// Small pictures that appear, fly and fade. They are simulated even where nothing is drawn.
class ParticleSystem : public Renderer {
public:
  ENUM_IN_CLASS(Shape, std::uint8_t, Point, Sphere, Hemisphere, Cone, Box, Circle)

  ParticleSystem() { restless_ = true; }

  float duration = 5;
  bool looping = true;
  bool playOnAwake = true;
  bool useUnscaledTime = false;
  bool worldSpace = false;  // particles stay behind when the object moves
  float startDelay = 0;
  std::int32_t maxParticles = 1000;
  MinMaxCurve startLifetime = 5;
  MinMaxCurve startSpeed = 5;
  MinMaxCurve startSize = 1;
  MinMaxCurve startRotation = 0;  // degrees
  MinMaxCurve rotationSpeed = 0;  // degrees a second
  Gradient startColor;            // each particle begins with a random colour of it
  MinMaxCurve rate = 10;          // particles a second
  std::vector<ParticleBurst> bursts;
  MinMaxCurve sizeOverLifetime = 1;
  Gradient colorOverLifetime;
  float gravity = 0;  // factor of 9.81 m/s²
  float drag = 0;     // share of the speed that is lost in a second
  Shape shape = Shape::Cone;
  float shapeRadius = 1;
  float shapeAngle = 25;  // Cone: degrees from the axis, +z
  Vector3 shapeSize = Vector3::one;
  float stretch = 0;  // a particle is drawn longer by the distance that it flies in this many seconds
  Asset<Texture> texture;

  // These act on this system, and with `withChildren` also on all below it.
  void play(bool withChildren = true);
  // No new particles appear. Existing ones live on.
  void stop(bool withChildren = true);
  void pause(bool withChildren = true);
  void clear(bool withChildren = true);
  // Simulates this time at once, and then continues to play.
  void advance(float seconds, bool withChildren = true);
  void emit(int count);

  bool isPlaying() const { return playing_ && !paused_; }
  // Whether the system is playing or has particles left.
  bool isAlive() const { return playing_ || !particles_.empty(); }
  int particleCount() const { return static_cast<int>(particles_.size()); }
  // Seconds since `play`, or since the present loop began.
  float time() const { return time_; }

  void onEnable() override;
  void onDisable() override;

  FIELDS(duration,
      looping,
      playOnAwake,
      useUnscaledTime,
      worldSpace,
      startDelay,
      maxParticles,
      startLifetime,
      startSpeed,
      startSize,
      startRotation,
      rotationSpeed,
      startColor,
      rate,
      bursts,
      sizeOverLifetime,
      colorOverLifetime,
      gravity,
      drag,
      shape,
      shapeRadius,
      shapeAngle,
      shapeSize,
      stretch,
      texture)

protected:
  Bounds shapeBounds() const override;
  void draw(DrawQueue& queue) override;
  void advanceFrame() override;
  Bounds worldBounds() const override;

private:
  struct Particle {
    Vector3 position, velocity;
    float age, lifetime, size, rotation, turn, random;
    Color color;
  };
  void tick(float seconds);
  template <class Action> void forAll(bool withChildren, Action action);

  std::vector<Particle> particles_;
  float time_ = 0;
  float delay_ = 0;
  float owed_ = 0;  // fraction of a particle that is still to come
  bool playing_ = false;
  bool paused_ = false;
};

}  // namespace engine
