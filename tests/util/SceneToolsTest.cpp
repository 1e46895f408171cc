/*
 * Runs the scene and interface helpers on small hierarchies built inside a test world. Destruction
 * has two stages that the tests tell apart: children leave their parent at once, but handles to
 * them turn empty only after the next frame. Layout and raycast tests place elements at known
 * positions on a test screen, and camera tests convert points between the scene and a canvas.
 */
#include "game/util/scene/SceneTools.hpp"
#include "tests/support/ProgramFolder.hpp"

#include "engine/graphics/Camera.hpp"
#include "engine/graphics/LineRenderer.hpp"
#include "engine/graphics/Sprite.hpp"
#include "engine/scene/Scenes.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/DeviceInput.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Layout.hpp"
#include "engine/ui/RectTransform.hpp"
#include "tests/support/TestScreen.hpp"
#include "tests/support/TestWorld.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::Ref;
using engine::SceneObject;
using engine::Transform;

namespace {

// Makes one child for each character and names it after that character. The one-character view
// points into the text itself, which is why name has to be a reference.
Ref<Transform> parentOf(std::string_view children) {
  const auto parent = SceneObject::create("Parent");
  for (const char& name : children) SceneObject::create({&name, 1}, parent->transform());
  return parent->transform();
}

}  // namespace

TEST(SceneTools, DestroyingATransformTakesItsObject) {
  TestWorld world;
  const auto panel = SceneObject::create("Panel", SceneObject::create("Canvas")->transform());
  EXPECT_EQ(Tools::getFullPath(panel), "/Canvas/Panel");
  EXPECT_EQ(Tools::getFullPath(Ref<Transform>()), "null");

  testing::internal::CaptureStderr();
  // The path is reported on stderr during this call, so the capture has to start before it.
  Tools::Destroy(panel->transform());
  EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("Trying to destroy transform /Canvas/Panel"));
  EXPECT_TRUE(panel);
  world.frames();
  EXPECT_FALSE(panel);
}

TEST(SceneTools, ChildrenLeaveTheirParentAtOnce) {
  TestWorld world;
  const Ref<Transform> parent = parentOf("abc");
  const Ref<SceneObject> child = parent->child(0)->object();
  Tools::DestroyChildren(parent);
  EXPECT_EQ(parent->childCount(), 0);
  EXPECT_TRUE(child);
  world.frames();
  EXPECT_FALSE(child);
}

TEST(SceneTools, ChildrenOfAHiddenParentDoNotWakeUpToDie) {
  const TestWorld world;
  const Ref<Transform> parent = parentOf("a");
  const Ref<SceneObject> child = parent->child(0)->object();
  // Once detached, a child is no longer hidden by its parent. It has to be made inactive itself,
  // or it would become active until it is destroyed.
  parent->object().setActive(false);
  Tools::DestroyChildren(parent);
  EXPECT_FALSE(child->activeInHierarchy());
}

TEST(SceneTools, SomeChildrenMayStay) {
  const TestWorld world;
  const auto names = [](const Ref<Transform>& parent) {
    std::string names;
    for (const Transform* child : parent->children()) names += child->name();
    return names;
  };
  // No frame has to run before the names are read, because removed children leave their parent
  // within the call.
  const Ref<Transform> first = parentOf("abcde"), last = parentOf("abcde");
  Tools::DestroyChildrenExceptAmountFromStart(first, 2);
  Tools::destroyChildrenExceptAmountFromEnd(last, 2);
  EXPECT_EQ(names(first), "ab");
  EXPECT_EQ(names(last), "de");
}

TEST(SceneTools, ParentSearchStopsAtItsDepth) {
  const TestWorld world;
  const auto grandparent = SceneObject::create("grandparent");
  const auto found = grandparent->addComponent<engine::EventSystem>();
  const auto parent = SceneObject::create("parent", grandparent->transform());
  const auto child = SceneObject::create("child", parent->transform());
  const auto search = [&](int depth) {
    return Tools::FindComponentInParentHierarchy<engine::EventSystem>(child->transform(), depth);
  };
  // Depth 1 reaches the parent and 2 the grandparent.
  EXPECT_FALSE(search(1));
  EXPECT_EQ(search(2), found);
  EXPECT_EQ(search(INT32_MAX), found);
}

TEST(SceneTools, PanelsKeepToTheSafeArea) {
  const TestWorld world;
  engine::device::setScreen(1080, 2400, 400);
  engine::device::setSafeArea(engine::Rect(0, 0, 1080, 2300));
  const TestScreen screen;
  const auto panel = SceneObject::create("Panel", screen.canvas->transform())->getComponent<engine::RectTransform>();

  panel->setAnchorMin({0, 0.8f});
  panel->setAnchorMax({0.9f, 1});
  // With true the panel keeps its own anchors and is only cut back to the safe area: the top goes
  // from 1 to 2300 / 2400, while 0.8 and 0.9 stay. Without it the panel is spread over the whole
  // safe area.
  Tools::HandleSafeAreaForPanel(panel, true);
  EXPECT_EQ(panel->anchorMin(), engine::Vector2(0, 0.8f));
  EXPECT_EQ(panel->anchorMax(), engine::Vector2(0.9f, 2300.0f / 2400));
  Tools::HandleSafeAreaForPanel(panel);
  EXPECT_EQ(panel->anchorMin(), engine::Vector2(0, 0));
  EXPECT_EQ(panel->anchorMax(), engine::Vector2(1, 2300.0f / 2400));
}

TEST(SceneTools, BadgesSitAtTheChosenCorner) {
  engine::ApplicationSettings settings;
  settings.contentFolder = contentFolder();
  const TestWorld world(settings);
  TestScreen screen;
  engine::RectTransform& button = screen.add("Button", {100, 100, 200, 80});

  // Positions count from the middle of the 200 by 80 button, and half of the 10 passed below keeps
  // the badge inside the edge: 100 - 5 = 95 and 40 - 5 = 35.
  const struct {
    engine::Alignment anchor;
    engine::Vector2 position;
  } cases[] = {{engine::Alignment::BottomRight, {95, -35}},
      {engine::Alignment::TopRight, {95, 35}},
      {engine::Alignment::Left, {-95, 0}},
      {engine::Alignment::Center, {0, 0}}};
  const auto sprite = engine::createAsset<engine::Sprite>();
  for (const auto& c : cases) {
    const auto badge = Tools::addNotificationObject("GUI/NotificationObject", button, c.anchor, sprite, {10, 10, 1});
    ASSERT_TRUE(badge);
    EXPECT_EQ(badge->transform().parent(), &button);
    EXPECT_EQ(badge->getComponent<engine::RectTransform>()->anchoredPosition(), c.position);
    EXPECT_EQ(badge->getComponent<engine::Image>()->sprite(), sprite);
  }
  // A missing prefab gives an empty result.
  EXPECT_FALSE(Tools::addNotificationObject("GUI/Missing", button));
}

TEST(SceneTools, RowsGrowWithTheirItems) {
  const TestWorld world;
  TestScreen screen;
  engine::RectTransform& window = screen.add<engine::ScrollView>("Window", {0, 0, 200, 100});
  engine::RectTransform& row = screen.add<engine::GridLayout>("Row", {50, 0, 10, 100}, window.object());
  const auto grid = row.getComponent<engine::GridLayout>();
  grid->setCellSize({90, 90});
  grid->setSpacing({10, 0});
  grid->setPadding({.left = 5, .right = 5});
  const auto view = window.getComponent<engine::ScrollView>();
  view->setContent(row);

  Tools::SetScrollRectSizeHorizontal(grid, view, 4);
  // Four cells of 90, three gaps of 10 and a padding of 5 on either side: 360 + 30 + 10 = 400. The
  // window is 200 wide, so a shift of -200 brings the right end of such a row into view.
  EXPECT_EQ(row.width(), 400);
  EXPECT_EQ(row.anchoredPosition().x, 0);
  Tools::SetScrollRectPositionAndSize(grid, view, 3, 3);
  EXPECT_EQ(row.anchoredPosition().x, -200) << "the last item is shown";
}

TEST(SceneTools, CanvasPositionsFollowTheCamera) {
  const TestWorld world;
  const TestScreen screen;
  const auto canvas = screen.canvas->getComponent<engine::RectTransform>();
  const auto camera = SceneObject::create("Camera")->addComponent<engine::Camera>();
  camera->orthographic = true;
  // The point lies on the upper edge of the view, and anchored positions count from the middle of
  // the canvas, so it comes out at half the height. CanvasObjectToCamera below makes the way back,
  // to a depth of 10.
  const engine::Vector2 corner = Tools::WorldPosToCanvasAnchoredPos(canvas, camera, {0, 5, 10});
  EXPECT_NEAR(corner.x, 0, 0.01f);
  EXPECT_NEAR(corner.y, canvas->height() / 2, 0.01f);

  const auto badge = SceneObject::create("Badge", canvas)->getComponent<engine::RectTransform>();
  badge->setAnchoredPosition(corner);
  const engine::Vector3 behind = Tools::CanvasObjectToCamera(badge, canvas, camera, 10);
  EXPECT_NEAR(behind.y, 5, 0.01f);
  EXPECT_NEAR(behind.z, 10, 0.01f);
}

TEST(SceneTools, RaycastsListWhatLiesUnderAPoint) {
  const TestWorld world;
  TestScreen screen;
  screen.add<engine::Image>("Below", {0, 0, 100, 100});
  screen.add<engine::Image>("Above", {50, 50, 100, 100});

  Tools::GraphicsRaycast({}, {60, 60});
  EXPECT_TRUE(Tools::GraphicsRaycast_list.empty()) << "there is no event system";
  SceneObject::create("Events")->addComponent<engine::EventSystem>();
  // Results arrive in a shared list, so they have to be read before the next raycast. The point
  // lies in both images, and the one added later is on top and comes first.
  Tools::GraphicsRaycast({}, {60, 60});
  ASSERT_EQ(Tools::GraphicsRaycast_list.size(), 2u);
  EXPECT_EQ(Tools::GraphicsRaycast_list[0].object->name(), "Above");
}

TEST(SceneTools, FindsAPointOfTheSceneOnACanvas) {
  const TestWorld world;
  const auto camera = SceneObject::create("Camera")->addComponent<engine::Camera>();
  const auto canvas = SceneObject::create("Canvas")->addComponent<engine::Canvas>();
  EXPECT_LT((Tools::WorldToCanvasPosition(canvas, camera, {0, 0, 20}) - engine::Vector2(270, 480)).length(), 0.01f);
  // A canvas in the scene answers in its own units. It stands at half the distance to the point,
  // so 2, 4 at depth 20 is seen through it at 1, 2.
  canvas->setMode(engine::Canvas::Mode::World);
  canvas->transform().setPosition({0, 0, 10});
  EXPECT_LT((Tools::WorldToCanvasPosition(canvas, camera, {2, 4, 20}) - engine::Vector2(1, 2)).length(), 0.01f);
}

TEST(SceneTools, ADebugCircleGoesAfterItsTime) {
  TestWorld world;
  Tools::DebugDrawCircle({1, 2, 3}, 5, 0.5f);
  const auto line = engine::Scenes::findAll<engine::LineRenderer>().at(0);
  ASSERT_EQ(line->points().size(), 8u);
  // Point 4 of 8 is half a turn from the start, so its x is 1 - 5 = -4.
  EXPECT_LT(engine::distance(line->points()[4], engine::Vector3(-4, 2, 3)), 0.001f);
  world.frames(7);
  EXPECT_FALSE(line);
}
