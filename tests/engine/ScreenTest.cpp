/*
 * Checks where rectangles lie, which graphics a point hits, how layouts place their children and
 * what goes into the draw list. A TestScreen brings a canvas, at first 540 by 960, and add() puts
 * an object on it or below a given parent, by its lower left corner, width and height. Hits are
 * gathered across canvases and named from front to back. Most changes have to show in the very
 * next question, without a frame in between.
 */
#include "engine/graphics/Camera.hpp"
#include "engine/scene/ObjectMaker.hpp"
#include "engine/ui/CanvasContents.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Layout.hpp"
#include "engine/ui/Screen.hpp"
#include "tests/support/TestScreen.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

#include <functional>

using namespace engine;

namespace {

void expectNear(Vector3 expected, Vector3 actual) {
  EXPECT_NEAR(expected.x, actual.x, 0.01f);
  EXPECT_NEAR(expected.y, actual.y, 0.01f);
  EXPECT_NEAR(expected.z, actual.z, 0.01f);
}

}  // namespace

TEST(RectTransform, FollowsItsParentsInTheSameCall) {
  TestWorld world;
  TestScreen screen;
  RectTransform& panel = screen.add("Panel", {100, 200, 300, 400});
  RectTransform& child = screen.add("Child", {}, panel.object());
  child.setAnchorMin({0.5f, 0});
  child.setAnchorMax({1, 1});
  child.setOffsetMin({10, 20});
  child.setOffsetMax({-30, -40});
  // Half to all of the panel's width is 150 to 300; the offsets 10 and -30 make that 160 to 270,
  // so 110. In height 0 to 400 becomes 20 to 360, so 340.
  EXPECT_EQ(child.size(), Vector2(110, 340));
  expectNear({260, 220, 0}, child.worldCorners()[0]);
  expectNear({370, 560, 0}, child.worldCorners()[2]);

  panel.setSizeDelta({500, 400});
  EXPECT_EQ(child.size(), Vector2(210, 340));
  expectNear({360, 220, 0}, child.worldCorners()[0]);
  panel.setLocalScale({2, 2, 1});
  // The panel's corner stays at 100, 200, and the child's place in it, 260 and 20, is doubled: 100
  // + 520 and 200 + 40.
  expectNear({620, 240, 0}, child.worldCorners()[0]);
  panel.setPivot({1, 0});  // the same anchored position is now the lower right corner's
  expectNear({100, 200, 0}, panel.worldCorners()[3]);

  Transform& plain = child;
  plain.setPosition({0, 0, 5});
  expectNear({0, 0, 5}, child.position());
  const Vector2 anchored = child.anchoredPosition();
  // false keeps the local values instead of the place in the world. Against the canvas the width
  // is then 270 - 40 = 230 and the height 960 - 60 = 900.
  child.setParent(screen.canvas->transform(), false);
  EXPECT_EQ(child.anchoredPosition(), anchored);
  EXPECT_EQ(child.size(), Vector2(230, 900));
}

TEST(Canvas, FillsTheScreenInUnitsOfItsReferenceResolution) {
  TestWorld world;
  TestScreen screen;
  const auto canvas = screen.canvas->getComponent<Canvas>();
  EXPECT_EQ(canvas->rectTransform()->size(), Vector2(540, 960));
  canvas->setReferenceResolution({1080, 1080});
  // The width decides at first: 1080 units on 540 pixels make a scale of 0.5, so 960 pixels are
  // 1920 units high. World positions stay in pixels, hence 540, 960 for a corner at 1080, 1920.
  EXPECT_EQ(canvas->rectTransform()->size(), Vector2(1080, 1920));
  RectTransform& corner = screen.add("Corner", {1000, 1900, 80, 20});
  expectNear({540, 960, 0}, corner.worldCorners()[2]);

  // With 1 the height decides, with 0 the width.
  canvas->setMatch(1);
  EXPECT_NEAR(canvas->rectTransform()->height(), 1080, 0.01f);
  canvas->setMatch(0);
  Screen::setResolution(1080, 960, false);
  world.frames();
  EXPECT_EQ(screen.hitsAt(500, 500), "");
  EXPECT_EQ(canvas->rectTransform()->size(), Vector2(1080, 960));
}

TEST(Hits, ComeFromFrontToBack) {
  TestWorld world;
  TestScreen screen;
  RectTransform& back = screen.add<Image>("Back", {0, 0, 200, 200});
  RectTransform& front = screen.add<Image>("Front", {100, 0, 200, 200});
  screen.add<Image>("Child", {0, 0, 50, 50}, back.object());
  screen.add<HitArea>("Area", {0, 100, 200, 50});
  // Later siblings lie in front of earlier ones, and children in front of their parents.
  EXPECT_EQ(screen.hitsAt(20, 20), "Child Back");
  EXPECT_EQ(screen.hitsAt(150, 120), "Area Front Back");
  EXPECT_EQ(screen.hitsAt(199.5f, 20), "Front Back");
  EXPECT_EQ(screen.hitsAt(400, 400), "");

  back.setAsLastSibling();
  EXPECT_EQ(screen.hitsAt(150, 20), "Back Front");
  front.getComponent<Image>()->setAlpha(0);  // what can't be seen is still hit
  front.setAnchoredPosition({150, 0});
  EXPECT_EQ(screen.hitsAt(140, 20), "Back");
  EXPECT_EQ(screen.hitsAt(320, 20), "Front");
  // Turns around the lower left pivot, which swings the rectangle to x from -200 to 0, off the
  // screen.
  back.setLocalEulerAngles({0, 0, 90});
  EXPECT_EQ(screen.hitsAt(140, 20), "");
  front.getComponent<Image>()->setRaycastTarget(false);
  EXPECT_EQ(screen.hitsAt(320, 20), "");
}

TEST(Hits, StopAtWhatIsSwitchedOff) {
  TestWorld world;
  TestScreen screen;
  RectTransform& panel = screen.add<Image, CanvasGroup, GraphicRaycaster>("Panel", {0, 0, 200, 200});
  RectTransform& button = screen.add<Image>("Button", {0, 0, 50, 50}, panel.object());
  screen.add<Image>("Other", {0, 0, 50, 50});
  ASSERT_EQ(screen.hitsAt(10, 10), "Other Button Panel");

  const auto group = panel.getComponent<CanvasGroup>();
  // Takes out the whole branch, panel and button. Switching off the panel's raycaster further down
  // does the same, while Other, outside of the branch, stays.
  group->setBlocksHits(false);
  EXPECT_EQ(screen.hitsAt(10, 10), "Other");
  group->setBlocksHits(true);
  panel.getComponent<GraphicRaycaster>()->setEnabled(false);
  EXPECT_EQ(screen.hitsAt(10, 10), "Other");
  panel.getComponent<GraphicRaycaster>()->setEnabled(true);
  button.object().setActive(false);
  EXPECT_EQ(screen.hitsAt(10, 10), "Other Panel");
  button.object().setActive(true);
  button.getComponent<Image>()->setEnabled(false);
  EXPECT_EQ(screen.hitsAt(10, 10), "Other Panel");
  destroyNow(panel.object());
  EXPECT_EQ(screen.hitsAt(10, 10), "Other");
  screen.canvas->getComponent<Canvas>()->setEnabled(false);
  EXPECT_EQ(screen.hitsAt(10, 10), "");
}

TEST(Hits, KnowWhatLeavesAnObjectWithoutARectangle) {
  TestWorld world;
  TestScreen screen;
  // A plain object stands between canvas and button. When the button leaves it, the canvas has to
  // lose the button although no rectangle links the two.
  SceneObject& group = ObjectMaker::make("Group", &screen.canvas->transform());
  ObjectMaker::activate(group);
  RectTransform& button = screen.add<Image>("Button", {0, 0, 50, 50});
  button.setParent(group.transform());
  ASSERT_EQ(screen.hitsAt(10, 10), "Button");
  button.setParent({});
  EXPECT_EQ(screen.hitsAt(10, 10), "");
}

TEST(Hits, AreCutByMasks) {
  TestWorld world;
  TestScreen screen;
  RectTransform& window = screen.add<Image, Mask>("Window", {100, 100, 100, 100});
  RectTransform& content = screen.add<Image>("Content", {-50, -50, 300, 300}, window.object());
  EXPECT_EQ(screen.hitsAt(150, 150), "Content Window");
  // Content reaches from 50 to 350 on the screen, so 80, 80 lies on it but outside of the window,
  // which covers 100 to 200.
  EXPECT_EQ(screen.hitsAt(80, 80), "");
  // Turns the cut around: content now counts only where the window is not.
  content.object().addComponent<OutsideMask>();
  EXPECT_EQ(screen.hitsAt(150, 150), "Window");
  EXPECT_EQ(screen.hitsAt(80, 80), "Content");
}

TEST(Hits, FollowTheOrderOfCanvases) {
  TestWorld world;
  TestScreen low, high;
  low.add<Image>("Low", {0, 0, 100, 100});
  high.add<Image>("High", {0, 0, 100, 100});
  EXPECT_EQ(low.hitsAt(10, 10), "High Low");
  low.canvas->getComponent<Canvas>()->setSortingOrder(1);
  EXPECT_EQ(low.hitsAt(10, 10), "Low High");

  // Below another canvas one only groups, unless it has an order of its own.
  RectTransform& inner = high.add<Canvas, Image>("Inner", {0, 0, 100, 100});
  high.add<Image>("Last", {0, 0, 100, 100});
  EXPECT_EQ(low.hitsAt(10, 10), "Low Last Inner High");
  inner.getComponent<Canvas>()->setSortingOrder(2);
  // With an order of its own, 2, inner leaves its place among the children of high and passes low,
  // which has 1.
  inner.getComponent<Canvas>()->setOverrideOrder(true);
  EXPECT_EQ(low.hitsAt(10, 10), "Inner Low Last High");
  inner.getComponent<Canvas>()->setEnabled(false);
  EXPECT_EQ(low.hitsAt(10, 10), "Low Last High");
}

TEST(Hits, ReachCanvasesInTheWorld) {
  TestWorld world;
  TestScreen fixed, placed, overlay;
  const auto camera = SceneObject::create("Camera")->addComponent<Camera>();
  camera->transform().setPosition({0, 0, -10});
  fixed.canvas->getComponent<Canvas>()->setMode(Canvas::Mode::Camera);
  fixed.add<Image>("Fixed", {0, 0, 270, 960});
  placed.canvas->getComponent<Canvas>()->setMode(Canvas::Mode::World);
  RectTransform& sign = placed.add<Image>("Sign", {0, 0, 2, 2});
  sign.setPivot({0.5f, 0.5f});
  sign.setPosition({2, 0, 0});
  EXPECT_EQ(fixed.hitsAt(100, 900), "Fixed");
  // At ten metres one metre is about 83 pixels here, so the middle of the sign is at 270 + 2 * 83
  // = 436.
  EXPECT_EQ(fixed.hitsAt(436, 480), "Sign");  // two metres to the right at ten metres
  // The sign is now in the middle of the view, while Fixed goes along with the camera and still
  // ends at 270. So 269 meets both and 271 the sign alone.
  camera->transform().setPosition({2, 0, -10});
  EXPECT_EQ(fixed.hitsAt(269, 480), "Fixed Sign");
  EXPECT_EQ(fixed.hitsAt(271, 480), "Sign");
  overlay.add<Image>("Overlay", {0, 0, 540, 960});
  EXPECT_EQ(fixed.hitsAt(269, 480), "Overlay Fixed Sign");
}

TEST(Layout, PlacesChildrenInLinesAndGrids) {
  TestWorld world;
  TestScreen screen;
  RectTransform& column = screen.add<VerticalLayout>("Column", {0, 0, 200, 500});
  const auto layout = column.getComponent<VerticalLayout>();
  layout->setPadding({10, 0, 20, 0});
  layout->setSpacing(5);
  RectTransform& first = screen.add<Image>("First", {0, 0, 50, 100}, column.object());
  RectTransform& hidden = screen.add<Image>("Hidden", {0, 0, 50, 100}, column.object());
  RectTransform& last = screen.add<Image>("Last", {0, 0, 60, 40}, column.object());
  hidden.object().setActive(false);
  EXPECT_EQ(screen.hitsAt(20, 470), "First");  // asking for hits arranges first
  // The column's top at 500 less 20 of padding puts first at 480 to 380. After a spacing of 5,
  // last lies at 375 to 335: the hidden child takes neither room nor spacing.
  expectNear({10, 380, 0}, first.worldCorners()[0]);
  expectNear({10, 335, 0}, last.worldCorners()[0]);
  EXPECT_EQ(layout->preferredSize(), Vector2(70, 165));
  hidden.object().setActive(true);
  // The answer is of no interest; asking arranges the column with hidden in it, so last sinks by
  // 100 + 5.
  screen.hitsAt(0, 0);
  expectNear({10, 230, 0}, last.worldCorners()[0]);

  RectTransform& grid = screen.add<GridLayout>("Grid", {200, 0, 230, 300});
  const auto cells = grid.getComponent<GridLayout>();
  cells->setCellSize({100, 50});
  cells->setSpacing({10, 10});
  for (int i = 0; i < 5; ++i) screen.add<Image>("Cell", {}, grid.object());
  // Cells step by 110 across and 60 down. Flexible fits two columns into 230 and ignores the count
  // of 9, so the fifth cell opens the third row, at 200 and 300 - 120 - 50 = 130. Three columns
  // put it second in the second row, at 310, 190. One row puts it last, at 200 + 4 * 110 = 640,
  // beyond the rectangle.
  const struct {
    GridLayout::Constraint constraint;
    int count;
    Vector3 fifth;
    Vector2 size;
  } cases[] = {{GridLayout::Constraint::Flexible, 9, {200, 130, 0}, {210, 170}},
      {GridLayout::Constraint::Columns, 3, {310, 190, 0}, {320, 110}},
      {GridLayout::Constraint::Rows, 1, {640, 250, 0}, {540, 50}}};
  for (const auto& test : cases) {
    cells->setConstraint(test.constraint);
    cells->setConstraintCount(test.count);
    cells->arrange();
    expectNear(test.fifth, grid.child(4)->position());
    EXPECT_EQ(cells->preferredSize(), test.size);
  }
}

TEST(Layout, KeepsProportionsWhenTheRectangleChanges) {
  TestWorld world;
  TestScreen screen;
  RectTransform& rect = screen.add<AspectRatioFitter>("Content", {0, 0, 300, 100});
  const auto fitter = rect.getComponent<AspectRatioFitter>();
  fitter->setAspectRatio(0.5f);
  fitter->setMode(AspectRatioFitter::Mode::WidthControlsHeight);
  // The ratio is width by height, so 300 / 0.5 = 600. A later setWidth takes the height along
  // without another call.
  EXPECT_EQ(rect.height(), 600);
  rect.setWidth(200);
  EXPECT_EQ(rect.height(), 400);
  fitter->setMode(AspectRatioFitter::Mode::FitInParent);
  // In a parent of 540 by 960 the full height gives a width of 960 * 0.5 = 480, which fits. To
  // cover the parent instead, the full width gives a height of 540 / 0.5 = 1080.
  EXPECT_NEAR(rect.width(), 480, 0.01f);
  EXPECT_NEAR(rect.height(), 960, 0.01f);
  fitter->setMode(AspectRatioFitter::Mode::EnvelopeParent);
  EXPECT_NEAR(rect.width(), 540, 0.01f);
  EXPECT_NEAR(rect.height(), 1080, 0.01f);
}

TEST(DrawList, ShowsWhatTheTreeSaysAndOnlyChangesWithIt) {
  TestWorld world;
  TestScreen screen;
  RectTransform& panel = screen.add<Image, CanvasGroup>("Panel", {100, 0, 100, 100});
  RectTransform& icon = screen.add<Image>("Icon", {10, 10, 10, 20}, panel.object());
  panel.getComponent<CanvasGroup>()->setAlpha(0.5f);
  icon.getComponent<Image>()->setColor({1, 0, 0, 0.5f});
  const auto list = [] {
    std::vector<UiLayer> layers;
    CanvasContents::collectLayers(layers);
    return layers.empty() ? UiDrawList() : *layers.front().list;
  };
  UiDrawList shown = list();
  // Four vertices for each image, in the order of drawing: 0 to 3 are the panel's, 4 to 7 the
  // icon's.
  ASSERT_EQ(shown.vertices.size(), 8u);
  EXPECT_EQ(shown.batches.size(), 1u);  // both are plain colour
  expectNear({110, 10, 0}, shown.vertices[4].position);
  expectNear({120, 30, 0}, shown.vertices[6].position);
  // The icon's own alpha of 0.5 is multiplied by the 0.5 of the group above it.
  EXPECT_EQ(shown.vertices[4].color, Color(1, 0, 0, 0.25f));

  // The changes build on each other, so their order matters. last is the lower right corner of
  // what is drawn last: for the moved icon 210 + 10 = 220, half filled 215, and 220 again once it
  // is 20 wide but still half filled. An image with alpha 0 adds no vertices, so the panel's
  // corner at 300 remains in the end.
  const struct {
    const char* what;
    std::function<void()> change;
    std::size_t vertices;
    Vector3 last;
  } changes[] = {
      {"parent moves",
          [&] {
            panel.setAnchoredPosition({200, 0});
          },
          8,
          {220, 10, 0}},
      {"filled half",
          [&] {
            icon.getComponent<Image>()->setMode(Image::Mode::Filled), icon.getComponent<Image>()->setFillAmount(0.5f);
          },
          8,
          {215, 10, 0}},
      {"resized", [&] { icon.setWidth(20); }, 8, {220, 10, 0}},
      {"behind",
          [&] {
            screen.add<Image>("Last", {0, 0, 10, 10});
          },
          12,
          {10, 0, 0}},
      {"hidden", [&] { panel.object().setActive(false); }, 4, {10, 0, 0}},
      {"back",
          [&] {
            panel.object().setActive(true);
            panel.setAsLastSibling();
          },
          12,
          {220, 10, 0}},
      {"faded", [&] { icon.getComponent<Image>()->setAlpha(0); }, 8, {300, 0, 0}},
  };
  for (const auto& test : changes) {
    test.change();
    shown = list();
    ASSERT_EQ(shown.vertices.size(), test.vertices) << test.what;
    expectNear(test.last, shown.vertices.back().position);
  }
}

TEST(DrawList, ShowsLabelsInTheWorldThroughTheCamera) {
  TestWorld world;
  const auto camera = SceneObject::create("Camera")->addComponent<Camera>();
  const auto tag = SceneObject::create("Tag");
  tag->addComponent<Label>()->setText("<u>x</u>");  // without a font only the line below shows
  tag->transform().setPosition({3, 0, 0});
  std::vector<UiLayer> layers;
  CanvasContents::collectLayers(layers);
  ASSERT_EQ(layers.size(), 1u);
  EXPECT_TRUE(layers[0].camera == camera);
  // The vertices come in world space: 3 is the tag's own x, and the line begins 9 to the left of
  // it.
  EXPECT_NEAR(layers[0].list->vertices.at(0).position.x, 3 - 9, 0.01f);
}

TEST(DrawList, OpensAndClosesMasks) {
  TestWorld world;
  TestScreen screen;
  RectTransform& window = screen.add<Image, Mask>("Window", {0, 0, 100, 100});
  RectTransform& inner = screen.add<Image, Mask>("Inner", {0, 0, 50, 50}, window.object());
  screen.add<Image>("Inside", {0, 0, 9, 9}, inner.object());
  screen.add<Image, OutsideMask>("Around", {0, 0, 9, 9}, window.object());
  screen.add<Image>("After", {0, 0, 9, 9});
  // inner stays in the list as a hidden batch, because its shape still has to cut what is below
  // it.
  inner.getComponent<Mask>()->setShowGraphic(false);
  std::vector<UiLayer> layers;
  CanvasContents::collectLayers(layers);
  ASSERT_EQ(layers.size(), 1u);
  std::string steps;
  // Each batch gives its mask depth, then + where a mask opens or - where it closes, h for hidden
  // and o for outside.
  for (const UiDrawList::Batch& batch : layers[0].list->batches)
    steps += std::to_string(batch.maskDepth) +
             (batch.mask > 0      ? "+"
                 : batch.mask < 0 ? "-"
                                  : "") +
             (batch.hidden ? "h" : "") + (batch.outside ? "o" : "") + " ";
  // Window opens at 0 and inner, unseen, at 1, so Inside is drawn at 2. Inner closes before
  // Around, which is drawn at 1, and window closes before After. Both closings are hidden, even
  // that of window, which was shown on opening.
  EXPECT_EQ(steps, "0+ 1+h 2 1-h 1o 0-h 0 ");
}
