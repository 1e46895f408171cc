/*
 * Measures how steady the camera is during whole runs and whether it keeps out of obstacles and
 * sees the hero. Each seed plays one run, in which watch checks every frame: touching a wall or a
 * big jerk stops the test at once, while smaller faults are counted. TearDown judges the counts
 * over all the runs of a test.
 */
#include "engine/physics/Physics.hpp"
#include "game/presentation/cameras/SmartFollower.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "tests/support/RunWorld.hpp"

#include <cmath>
#include <set>

using engine::Vector3;

namespace {

// Watches the camera while the autopilot, or somebody who swipes at random, plays on the real track. CAMERA_SEEDS in
// the environment makes it a long sweep.
class RaceCamera : public testing::Test {
protected:
  static std::uint32_t seeds() { return std::getenv("CAMERA_SEEDS") ? std::stoi(std::getenv("CAMERA_SEEDS")) : 2; }

  void watch(std::uint32_t seed, float seconds) {
    // Even seeds swipe at random and odd ones use the autopilot, so the usual two seeds cover
    // both.
    const bool atRandom = seed % 2 == 0;
    if (!atRandom) RaceDirector::startAutopilot();
    const engine::Transform& camera = SmartFollower::instance->transform();
    const float mostJerk = 0.075f * RunWorld::runner().BaseMovementSpeed();  // metres from frame to frame
    Vector3 lastPlace = camera.position(), lastStep;
    for (int frame = 0; frame < seconds * 60 && !world.level().RunGoalReached; ++frame) {
      // About twice a second at 60 frames.
      if (atRandom && engine::Random::range(0, 30) == 0) {
        const Vector3 way = engine::Random::insideUnitSphere();
        world.hero().HandleSwipeInput(way.x, way.y);
      }
      world.frames();
      const Vector3 step = camera.position() - std::exchange(lastPlace, camera.position());
      // The change between two steps, not the step itself: a camera at constant speed has a jerk
      // of 0. In the first frame there is no earlier step to compare with, so the strict limit
      // skips it.
      const float jerk = (step - std::exchange(lastStep, step)).length();
      std::array<engine::Ref<engine::Collider>, 1> wall;
      ASSERT_EQ(engine::Physics::overlapSphere(lastPlace, 0.2f, Gval::LayerMask_Obstacle, wall), 0) << where(seed);
      ASSERT_LT(frame > 0 ? jerk : 0, mostJerk) << where(seed);
      ++frames;
      rough += jerk > 0.35f;
      // A hero more than a metre below the ground is not expected to be in view.
      blind += world.position().y > -1 && !seesHero(camera);
      takePictureOfNewState();
    }
  }
  static bool seesHero(const engine::Transform& camera) {
    const Vector3 chest = RunWorld::position() + Vector3::up * 1.2f;
    const Vector3 seen = camera.inverseTransformPoint(chest);
    // The limits grow with the distance: 10 metres away the chest may be 3.9 to the side and 7 up
    // or down. Behind the camera z is negative and no value passes. Last, no obstacle may stand
    // between.
    return std::abs(seen.x) < 0.39f * seen.z && std::abs(seen.y) < 0.7f * seen.z &&
           !engine::Physics::lineCast(camera.position(), chest, Gval::LayerMask_Obstacle);
  }
  std::string where(std::uint32_t seed) const {
    return "seed " + std::to_string(seed) + ", z " + std::to_string(world.position().z) + ", " +
           engine::nameOf(world.runner().MovementState());
  }
  void takePictureOfNewState() {
    const MOVEMENTSTATE state = world.runner().MovementState();
    framesInState = state == std::exchange(lastState, state) ? framesInState + 1 : 0;
    // Waits until a state has lasted 16 further frames, so the picture shows it settled, and takes
    // one picture for each state.
    if (framesInState == 16 && pictured.insert(state).second) world.picture("camera-" + engine::nameOf(state));
  }
  void TearDown() override {
    std::printf("%d frames, %d rough, %d without the hero\n", frames, rough, blind);
    // Two runs of full length make 7200 frames, of which fewer than 36 may be rough and fewer than
    // 288 without the hero.
    EXPECT_LT(rough, frames / 200);
    EXPECT_LT(blind, frames / 25);
  }

  RunWorld world;
  int frames = 0, rough = 0, blind = 0, framesInState = 0;
  MOVEMENTSTATE lastState{};
  std::set<MOVEMENTSTATE> pictured;
};

}  // namespace

TEST_F(RaceCamera, FollowsARaceSmoothlyAndOutsideOfWalls) {
  for (std::uint32_t seed = 1; seed <= seeds(); ++seed) {
    // Seeds 2 and 3 share a race, as do 4 and 5, so a random player and the autopilot run the same
    // one.
    ASSERT_TRUE(world.startRace({.race = 1 + static_cast<int>(seed / 2 % 3), .round = 3, .seed = seed}));
    watch(seed, 60);
  }
}

TEST_F(RaceCamera, FollowsAFreeRunSmoothlyAndOutsideOfWalls) {
  for (std::uint32_t seed = 1; seed <= seeds(); ++seed) {
    ASSERT_TRUE(world.startFreeRun(seed));
    watch(seed, 60);
  }
}
