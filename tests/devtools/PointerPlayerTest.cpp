/*
 * Plants touches on a button inside a scroll view and checks that a tap clicks it, while letting
 * go elsewhere or dragging does not.
 */
#include "game/devtools/demo/PointerPlayer.hpp"

#include "engine/ui/Controls.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Touches.hpp"
#include "tests/engine/TestScreen.hpp"
#include "tests/engine/TestWorld.hpp"

#include <gtest/gtest.h>

using namespace engine;

TEST(PointerPlayer, ClicksAndDragsWithPlantedTouches) {
  TestWorld world;
  SceneObject::create("Input")->addComponent<devtools::PointerPlayer>();
  TestScreen screen;
  RectTransform& view = screen.add<Image, ScrollView>("View", {0, 0, 200, 300});
  // The content starts 700 below the view, which puts the button at 50 to 150 on the screen, under
  // the touches at (100, 100).
  RectTransform& content = screen.add<Image>("Content", {0, -700, 200, 1000}, view.object());
  RectTransform& button = screen.add<Image, Button>("Button", {50, 750, 100, 100}, content.object());
  view.getComponent<ScrollView>()->setContent(content);
  int clicks = 0;
  button.getComponent<Button>()->clicked.listen(&view, [&] { ++clicks; });

  const auto finger = [&](TouchPhase phase, Vector2 position) {
    world.application.plantTouch({phase, position, 0});
    world.frames();
  };
  finger(TouchPhase::Began, {100, 100});
  EXPECT_EQ(clicks, 0);
  // One unit of wobble still makes a click, which comes with the release.
  finger(TouchPhase::Ended, {101, 101});
  EXPECT_EQ(clicks, 1);
  finger(TouchPhase::Began, {100, 100});
  finger(TouchPhase::Ended, {300, 500});  // let go beside it
  EXPECT_EQ(clicks, 1);
  finger(TouchPhase::Began, {100, 100});
  finger(TouchPhase::Moved, {100, 120});  // far enough to be a drag, which starts here
  finger(TouchPhase::Moved, {100, 150});
  // Scrolling counts from 120, where the drag began: 150 - 120 = 30, and -700 + 30 = -670.
  EXPECT_EQ(content.anchoredPosition().y, -670);
  finger(TouchPhase::Ended, {100, 150});
  // The button has moved along and is still under the finger, yet the drag has used up the click.
  EXPECT_EQ(clicks, 1);
}
