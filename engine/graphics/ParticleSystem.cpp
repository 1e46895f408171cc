/*
 * Simulates particles and draws them as quads that face the viewer. Each step in `tick` moves and
 * ages the living particles, removes expired ones, and then lets bursts and the steady rate call
 * `emit`. Positions and velocities are kept in world or local space depending on `worldSpace`, and
 * the bounds and `draw` must follow the same choice. A particle in the list has a positive
 * lifetime and an age below it, which the divisions by lifetime rely on.
 */
#include "engine/graphics/ParticleSystem.hpp"

#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/graphics/DrawQueue.hpp"
#include "engine/time/Time.hpp"

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT(ParticleSystem, Renderer);

namespace {

constexpr float largestStep = 0.05f;

struct Start {
  Vector3 position;
  Vector3 direction;
};

Vector3 onSphere() {
  const Vector3 v = Random::insideUnitSphere().normalized();
  // A zero vector has no direction, so up takes its place and the result keeps unit length.
  return v == Vector3() ? Vector3::up : v;
}

Vector2 insideCircle() {
  // The square root spreads points evenly over the area: 0.25 gives radius 0.5, and that inner
  // disc holds a quarter of the circle.
  const float angle = Random::range(0.0f, 2 * pi), radius = std::sqrt(Random::value());
  return {std::cos(angle) * radius, std::sin(angle) * radius};
}

}  // namespace

template <class Action> void ParticleSystem::forAll(bool withChildren, Action action) {
  action(*this);
  if (!withChildren) return;
  // The search may return this system too, which must not be acted on twice.
  for (const Ref<ParticleSystem>& system : object().getComponentsInChildren<ParticleSystem>(true))
    if (system.get() != this) action(*system);
}

void ParticleSystem::play(bool withChildren) {
  forAll(withChildren, [](ParticleSystem& system) {
    // A paused system still counts as playing, so it continues where it was instead of starting
    // over.
    if (!system.playing_) {
      system.time_ = 0;
      system.owed_ = 0;
      system.delay_ = system.startDelay;
    }
    system.playing_ = true;
    system.paused_ = false;
  });
}

void ParticleSystem::stop(bool withChildren) {
  forAll(withChildren, [](ParticleSystem& system) { system.playing_ = system.paused_ = false; });
}
void ParticleSystem::pause(bool withChildren) {
  // A stopped system is not paused, so its remaining particles keep moving.
  forAll(withChildren, [](ParticleSystem& system) { system.paused_ = system.playing_; });
}
void ParticleSystem::clear(bool withChildren) {
  forAll(withChildren, [](ParticleSystem& system) { system.particles_.clear(); });
}

void ParticleSystem::advance(float seconds, bool withChildren) {
  forAll(withChildren, [seconds](ParticleSystem& system) {
    if (!system.playing_) system.play(false);
    // Long times are split to keep the motion accurate: 0.12 seconds become steps of 0.05, 0.05
    // and about 0.02.
    for (float left = seconds; left > 0; left -= largestStep) system.tick(std::min(left, largestStep));
  });
}

void ParticleSystem::onEnable() {
  Renderer::onEnable();
  if (playOnAwake) play(false);
}

void ParticleSystem::onDisable() {
  Renderer::onDisable();
  playing_ = paused_ = false;
  particles_.clear();
}

void ParticleSystem::advanceFrame() {
  if (!paused_) tick(useUnscaledTime ? Time::unscaledFrameTime() : Time::frameTime());
  shapeChanged();
}

void ParticleSystem::tick(float seconds) {
  if (seconds <= 0) return;
  // Without the lower limit, strong drag would reverse the flight: 30 over 0.05 seconds gives
  // -0.5, which becomes 0.
  const float fall = 9.81f * gravity * seconds, keep = std::max(0.0f, 1 - drag * seconds);
  for (Particle& particle : particles_) {
    particle.age += seconds;
    particle.velocity.y -= fall;
    particle.velocity *= keep;
    particle.position += particle.velocity * seconds;
    particle.rotation += particle.turn * seconds;
  }
  // Happens before new particles are emitted, so those begin at age 0 and first move in the next
  // step.
  std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.lifetime; });
  if (!playing_) return;

  if (delay_ > 0) {
    delay_ -= seconds;
    return;
  }
  const float before = time_, length = std::max(duration, 0.001f);
  time_ += seconds;
  for (const ParticleBurst& burst : bursts) {
    // Once in each loop, also in the one that begins within this step.
    const bool due = burst.time >= before && burst.time < time_;
    const bool dueAgain = looping && time_ >= length && burst.time < time_ - length;
    if (due && burst.time < length) emit(burst.count);
    if (dueAgain) emit(burst.count);
  }
  // At 10 a second and steps of 0.016, each step adds 0.16. The seventh reaches 1.12, emits one
  // particle and carries 0.12 over.
  owed_ += rate.evaluate(before / length, Random::value()) * seconds;
  const int whole = static_cast<int>(owed_);
  owed_ -= static_cast<float>(whole);
  emit(whole);
  if (time_ < length) return;
  if (looping)
    time_ = std::fmod(time_, length);
  else
    playing_ = false;
}

void ParticleSystem::emit(int count) {
  // With 990 of 1000 particles alive, a request for 30 yields 10. A negative result makes the loop
  // below do nothing.
  count = std::min(count, maxParticles - particleCount());
  const Matrix4* placement = worldSpace ? &transform().localToWorld() : nullptr;
  const float t = time_ / std::max(duration, 0.001f);
  for (int i = 0; i < count; ++i) {
    Start start;
    switch (shape) {
      case Shape::Point: start = {{}, onSphere()}; break;
      case Shape::Sphere:
      case Shape::Hemisphere: {
        start.direction = onSphere();
        if (shape == Shape::Hemisphere) start.direction.z = std::abs(start.direction.z);
        // The cube root fills the volume evenly: 0.125 gives half the radius, which encloses an
        // eighth of the sphere.
        start.position = start.direction * (shapeRadius * std::cbrt(Random::value()));
        break;
      }
      case Shape::Cone: {
        const Vector2 p = insideCircle();
        const float spread = std::tan(shapeAngle * degreesToRadians);
        // The lean grows from none at the centre to `shapeAngle` at the rim. It uses the unscaled
        // point, so a radius of 0 still spreads.
        start = {{p * shapeRadius}, Vector3(p.x * spread, p.y * spread, 1).normalized()};
        break;
      }
      case Shape::Box:
        start = {
            Vector3(Random::range(-0.5f, 0.5f), Random::range(-0.5f, 0.5f), Random::range(-0.5f, 0.5f)) * shapeSize,
            Vector3::forward};
        break;
      case Shape::Circle: {
        const Vector2 p = insideCircle();
        start = {{p * shapeRadius}, Vector3(p).normalized()};
        break;
      }
    }
    Particle particle{};
    particle.lifetime = startLifetime.evaluate(t, Random::value());
    particle.size = startSize.evaluate(t, Random::value());
    particle.rotation = startRotation.evaluate(t, Random::value());
    particle.turn = rotationSpeed.evaluate(t, Random::value());
    particle.random = Random::value();
    particle.color = startColor.evaluate(Random::value());
    particle.position = placement ? placement->point(start.position) : start.position;
    // The direction is rotated but not scaled, so the object's scale leaves the speed in world
    // space alone.
    particle.velocity = (placement ? transform().rotation() * start.direction : start.direction) *
                        startSpeed.evaluate(t, Random::value());
    if (particle.lifetime > 0) particles_.push_back(particle);
  }
}

Bounds ParticleSystem::shapeBounds() const {
  if (particles_.empty()) return {};
  Bounds box(particles_.front().position, particles_.front().position);
  float largest = 0;
  for (const Particle& particle : particles_) {
    box.include(particle.position);
    largest =
        std::max(largest, particle.size * sizeOverLifetime.evaluate(particle.age / particle.lifetime, particle.random));
  }
  // A corner of an unstretched quad lies about 0.71 sizes from its centre at any rotation, so a
  // margin of one full size covers it.
  return {box.min - Vector3(largest, largest, largest), box.max + Vector3(largest, largest, largest)};
}

Bounds ParticleSystem::worldBounds() const { return worldSpace ? shapeBounds() : Renderer::worldBounds(); }

void ParticleSystem::draw(DrawQueue& queue) {
  if (particles_.empty()) return;
  const Matrix4 placement = worldSpace ? Matrix4() : transform().localToWorld();
  const Vector3 scale = transform().worldScale();
  // The quads face the viewer and not the object's axes, so a single factor, the largest scale,
  // applies to both sides.
  const float larger = worldSpace ? 1 : std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
  const auto corners =
      queue.addQuads(particleCount(), materialFor(0, "Particles"), texture.get(), bounds().center(), sortingOrder);
  std::size_t corner = 0;
  for (const Particle& particle : particles_) {
    const float t = particle.age / particle.lifetime;
    const float half = particle.size * sizeOverLifetime.evaluate(t, particle.random) * larger * 0.5f;
    const Color32 color = particle.color * colorOverLifetime.evaluate(t);
    const Vector3 center = placement.point(particle.position);
    Vector3 right, up;
    if (stretch > 0) {
      const Vector3 velocity = placement.direction(particle.velocity);
      // Size 0.2, speed 10 and stretch 0.05 give 0.1 + 0.25, so the quad is 0.7 long: its size
      // plus the distance flown.
      up = velocity.normalized() * (half + velocity.length() * stretch * 0.5f);
      right = up.cross(queue.eye - center).normalized() * half;
    } else {
      const float angle = particle.rotation * degreesToRadians;
      const float s = std::sin(angle) * half, c = std::cos(angle) * half;
      // At 90 degrees up becomes the viewer's right, so positive angles turn clockwise.
      right = queue.right * c - queue.up * s;
      up = queue.right * s + queue.up * c;
    }
    corners[corner++] = {center - right - up, {0, 0}, color};
    corners[corner++] = {center - right + up, {0, 1}, color};
    corners[corner++] = {center + right + up, {1, 1}, color};
    corners[corner++] = {center + right - up, {1, 0}, color};
  }
}

}  // namespace engine
