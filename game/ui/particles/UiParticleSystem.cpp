/*
 * Uses the child graphics as a fixed pool, in which a disabled graphic is a free slot. Play fills
 * the pool and resets the clock t; onFrame advances t, lets spawn start at most one child, and
 * calls show for the enabled ones. show computes the pose from the age of the particle, so nothing
 * accumulates between frames.
 */
#include "game/ui/particles/UiParticleSystem.hpp"

#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Graphic.hpp"
#include "engine/ui/RectTransform.hpp"

#include <algorithm>

COMPONENT(UiParticleSystem, engine::Behaviour);

void UiParticleSystem::Play() {
  t = nextSpawnTime = 0;
  IsPlaying = true;
  particles.clear();
  for (const engine::Transform* const child : transform().children()) {
    const auto graphic = child->getComponent<engine::Graphic>();
    if (!graphic) continue;
    graphic->setEnabled(false);
    particles.push_back({graphic});
  }
}

void UiParticleSystem::onFrame() {
  if (!IsPlaying) return;
  t += engine::Time::frameTime();
  if (nextSpawnTime < t) spawn();
  for (const UiParticle& particle : particles)
    if (particle.g && particle.g->enabled()) show(particle);
}

void UiParticleSystem::spawn() {
  const auto free =
      std::ranges::find_if(particles, [](const UiParticle& particle) { return particle.g && !particle.g->enabled(); });
  // With no free child nextSpawnTime stays in the past, so the next frame tries again.
  if (free == particles.end()) return;
  const auto draw = [this](const engine::MinMaxCurve& curve) { return curve.evaluate(t, engine::Random::value()); };
  engine::RectTransform& rect = *free->g->rectTransform();
  // Subtracting the pivot makes the place relative to it: with a pivot of 0.5 and a width of 200,
  // a draw of 0.25 gives x = -50.
  const engine::Vector2 anywhere{engine::Random::value(), engine::Random::value()};
  *free = {.g = free->g,
      .speed = {0, draw(speed)},
      .startPos = (anywhere - rect.pivot()) * getComponent<engine::RectTransform>()->size(),
      .spawnTime = t,
      .startRotation = draw(startRotation),
      .spin = draw(spin),
      .lifeTime = draw(lifeTime)};
  free->g->setEnabled(true);
  rect.setLocalScale(engine::Vector3::one * draw(startSize));
  // Counts from now, not from the time that was due, so missed spawns are not made up for. A rate
  // of 4 means a wait of 0.25 s.
  nextSpawnTime = t + 1 / draw(rateOverTime);
}

void UiParticleSystem::show(const UiParticle& particle) const {
  const float age = t - particle.spawnTime;
  engine::RectTransform& rect = *particle.g->rectTransform();
  rect.setAnchoredPosition(particle.startPos + particle.speed * age);
  rect.setLocalEulerAngles({0, 0, particle.startRotation + particle.spin * age});
  particle.g->setColor(colorOverLifeTime.evaluate(particle.lifeTime == 0 ? 0 : age / particle.lifeTime));
  // Disabling the graphic also returns it to the pool for spawn.
  if (age > particle.lifeTime) particle.g->setEnabled(false);
}
