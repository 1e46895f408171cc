#include "game/util/SceneTools.hpp"

#include "engine/graphics/Sprite.hpp"
#include "engine/scene/Scenes.hpp"
#include "engine/ui/DeviceInput.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/RectTransform.hpp"
#include "tests/engine/TestScreen.hpp"
#include "tests/engine/TestWorld.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

using engine::Ref;
using engine::SceneObject;
using engine::Transform;

namespace {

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

  Tools::DestroyChildrenImmediate(parent);
  Tools::DestroyChildren({});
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
  Tools::HandleSafeAreaForPanel(panel, true);
  EXPECT_EQ(panel->anchorMin(), engine::Vector2(0, 0.8f));
  EXPECT_EQ(panel->anchorMax(), engine::Vector2(0.9f, 2300.0f / 2400));
  Tools::HandleSafeAreaForPanel(panel);
  EXPECT_EQ(panel->anchorMin(), engine::Vector2(0, 0));
  EXPECT_EQ(panel->anchorMax(), engine::Vector2(1, 2300.0f / 2400));
}

TEST(SceneTools, BadgesSitAtTheChosenCorner) {
  engine::ApplicationSettings settings;
  settings.contentFolder = std::getenv("CONTENT_DIR");
  const TestWorld world(settings);
  TestScreen screen;
  engine::RectTransform& button = screen.add("Button", {100, 100, 200, 80});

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
  EXPECT_FALSE(Tools::addNotificationObject("GUI/Missing", button));
}

TEST(SceneTools, RaycastsListWhatLiesUnderAPoint) {
  const TestWorld world;
  TestScreen screen;
  screen.add<engine::Image>("Below", {0, 0, 100, 100});
  screen.add<engine::Image>("Above", {50, 50, 100, 100});

  Tools::GraphicsRaycast({}, {60, 60});
  EXPECT_TRUE(Tools::GraphicsRaycast_list.empty()) << "there is no event system";
  SceneObject::create("Events")->addComponent<engine::EventSystem>();
  Tools::GraphicsRaycast({}, {60, 60});
  ASSERT_EQ(Tools::GraphicsRaycast_list.size(), 2u);
  EXPECT_EQ(Tools::GraphicsRaycast_list[0].object->name(), "Above");
}
