/*
 * Gives tests a full game world in which the hero meets nothing by chance. Each test begins on the
 * home screen and calls start to get running, then moves time on with run or runUntil. Both clear
 * the road before every frame, so frames stepped through world directly leave the track as it is.
 * Obstacles made with put are spared.
 */
#pragma once

#include "engine/physics/Physics.hpp"
#include "engine/ui/DeviceInput.hpp"
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/runner/movement/BasicRunnerController.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "tests/support/RunWorld.hpp"

#include <gmock/gmock.h>

// The real game on a track from which everything is taken before the hero gets there, but for what a test puts on it.
class OpenRoad : public testing::Test, protected GameState {
protected:
  void SetUp() override { ASSERT_TRUE(world.director.goHome()); }
  // A logged error fails the test, so one that provokes errors has to forget them before it ends.
  void TearDown() override { EXPECT_THAT(world.errors(), testing::IsEmpty()); }

  // Until the hero runs.
  void start(PLAYMODE mode) {
    ASSERT_TRUE(mode == PLAYMODE::multiplayer ? world.startRace() : world.startFreeRun());
    run(1);
  }
  // Returns the metres that the hero has made.
  float run(float seconds) {
    const float from = runner().Position().z;
    // Adding a half rounds to the nearest frame, so that a division ending just below a whole
    // number loses none.
    for (int frame = 0; frame < static_cast<int>(seconds / GameWorld::frameTime + 0.5f); ++frame) {
      clearAhead();
      world.frames();
    }
    return runner().Position().z - from;
  }
  template <class Condition> bool runUntil(Condition condition, float mostSeconds = 10) {
    // The comma clears the road first and then gives the answer of the condition.
    return world.until([&] { return clearAhead(), condition(); }, mostSeconds);
  }
  void key(engine::Key key, bool down = true) { engine::device::addKey(key, down); }
  void finger(engine::TouchPhase phase) { world.application.plantTouch({phase, {270, 400}}); }

  static MainCharacterController& hero() { return *Gval::playerTransform->getComponent<MainCharacterController>(); }
  static BasicRunnerController& runner() { return *hero().BasicRunner; }

  // A box on the ground that stays.
  static engine::Ref<engine::SceneObject> put(
      std::int32_t layer, const engine::Vector3& front, const engine::Vector3& size) {
    // The name is the mark by which clearAhead spares the box.
    const auto object = engine::SceneObject::create("Put");
    object->setLayer(layer);
    object->transform().setPosition(front);
    const auto box = object->addComponent<engine::BoxCollider>();
    box->setSize(size);
    // The shift makes the given point the middle of the lower front edge: the box reaches from
    // front.z to front.z + size.z.
    box->setCenter({0, size.y / 2, size.z / 2});
    return object;
  }
  static void clearAhead() {
    // On the home screen there is no level and nothing to clear.
    if (!LevelController::instance) return;
    std::array<engine::Ref<engine::Collider>, 256> found;
    const std::int32_t layers =
        Gval::LayerMask_Ground | Gval::LayerMask_AllObstacles | Gval::LayerMask_Trigger | Gval::LayerMask_Collectable;
    const int count = engine::Physics::overlapBox(runner().Position(), {30, 30, 300}, layers, found);
    for (int i = 0; i < count; ++i)
      if (found[i]->name() != "Put") found[i]->setEnabled(false);
  }

  RunWorld world;
};
