/*
 * Counts the particles of a system stepped frame by frame without drawing: bursts, lifetimes, the
 * upper limit, and scaled against unscaled time.
 */
#include "engine/graphics/ParticleSystem.hpp"
#include "engine/time/Time.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

using namespace engine;

TEST(Particles, AreBornFlyAndDieWithoutADisplay) {
  TestWorld world;
  const auto system = SceneObject::create("particles")->addComponent<ParticleSystem>();
  system->clear();
  system->duration = 1;
  system->looping = false;
  system->rate = 0;
  // Five frames end before 0.55 s, seven after it, and nine after the first burst's 0.75 s are
  // over.
  system->bursts = {{0, 5}, {0.55f, 3}};
  system->startLifetime = 0.75f;
  system->play();
  world.frames(5);
  EXPECT_EQ(system->particleCount(), 5);
  world.frames(2);
  EXPECT_EQ(system->particleCount(), 8);
  world.frames(2);
  EXPECT_EQ(system->particleCount(), 3);  // the first five are over
  system->emit(2000);
  EXPECT_EQ(system->particleCount(), system->maxParticles);
  world.frames(10);
  EXPECT_FALSE(system->isPlaying());
  EXPECT_FALSE(system->isAlive());

  system->advance(0.5f);
  EXPECT_EQ(system->particleCount(), 5);
  Time::setTimeScale(0);
  // A time scale of 0 stops ageing until unscaled time is chosen.
  world.frames(10);
  EXPECT_EQ(system->particleCount(), 5);
  system->useUnscaledTime = true;
  world.frames(10);
  EXPECT_EQ(system->particleCount(), 0);
}
