/*
 * Sets up the input components with a test world and a screen, and turns a planted touch into one
 * frame of the game. A derived fixture adds its own objects, and its tests then call press, move
 * and lift, each of which has been processed when it returns.
 */
#pragma once

#include "game/framework/input/DummyEventSystemBase.hpp"
#include "game/framework/input/InputActions.hpp"
#include "game/framework/input/InputHandler.hpp"
#include "tests/support/TestMain.hpp"
#include "tests/support/TestScreen.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

// The game's own input, an empty canvas, and fingers that are planted.
class TestFingers : public testing::Test {
protected:
  static constexpr float frameTime = 1.0f / 60;

  TestFingers() {
    main = TestMain::create();
    DummyEventSystemBase::create();
    input = engine::SceneObject::create("Input")->addComponent<InputHandler>();
    actions = input->object().addComponent<InputActions>();
    world.application.setFixedFrameTime(frameTime);
    // One frame passes with the new components before a derived fixture or a test goes on.
    world.frames();
  }

  // One frame in which the finger does this.
  void finger(engine::TouchPhase phase, engine::Vector2 position, int id = 0) {
    world.application.plantTouch({phase, position, id});
    world.frames();
  }
  void press(engine::Vector2 position, int id = 0) { finger(engine::TouchPhase::Began, position, id); }
  void move(engine::Vector2 position, int id = 0) { finger(engine::TouchPhase::Moved, position, id); }
  void lift(engine::Vector2 position, int id = 0) { finger(engine::TouchPhase::Ended, position, id); }

  // Declared first, so it exists before the other members and is destroyed after them.
  TestWorld world;
  engine::Ref<TestMain> main;
  engine::Ref<InputHandler> input;
  engine::Ref<InputActions> actions;
  TestScreen screen;
};
