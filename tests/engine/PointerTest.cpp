/*
 * Exercises input from both ends: pointer callbacks that EventSystem sends to scene objects, and
 * touches, keys and text that are planted and become visible with the next frame. A test builds a
 * TestWorld, adds a TestScreen where it needs rectangles, and then either calls EventSystem itself
 * or lets frames pass. The watchers append each callback to one shared string, so a test clears it
 * before the part that it checks. The controls are tested through the same callbacks that a finger
 * would cause.
 */
#include "engine/base/Registration.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/DeviceInput.hpp"
#include "engine/ui/Image.hpp"
#include "engine/ui/Label.hpp"
#include "tests/support/TestScreen.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace engine;

namespace {

std::string calls;

struct PressWatcher : Behaviour {
  void onPointerDown(PointerEvent&) override { calls += "down:" + name() + " "; }
  void onPointerEnter(PointerEvent&) override { calls += "enter:" + name() + " "; }
  void onPointerExit(PointerEvent&) override { calls += "exit:" + name() + " "; }
};
// Shares an object with working handlers, to show that an exception in one handler neither
// silences the others nor makes the object count as one without a handler.
struct BadWatcher : Behaviour {
  void onPointerDown(PointerEvent&) override { throw std::runtime_error("on purpose"); }
};
COMPONENT(PressWatcher, Behaviour);
COMPONENT(BadWatcher, Behaviour);

// Joins the touches of the current frame in the order of touches(). Finger 0 that began and finger
// 1 that rests give "0Began 1Stationary ".
std::string phases() {
  std::string text;
  for (const TouchEvent& touch : touches()) text += std::to_string(touch.finger) + nameOf(touch.phase) + " ";
  return text;
}

}  // namespace

TEST(EventSystem, CallsAllEnabledHandlersOfTheNearestObject) {
  TestWorld world;
  TestScreen screen;
  RectTransform& outer = screen.add<BadWatcher, PressWatcher, PressWatcher>("Outer", {});
  RectTransform& inner = screen.add<Image>("Inner", {}, outer.object());
  PointerEvent event;
  calls.clear();
  // Inner has only an Image, and execute asks no parent, so it returns false. handlerOf and
  // executeUp climb to Outer, where both PressWatchers are called although BadWatcher throws.
  EXPECT_FALSE(EventSystem::execute(inner.object(), event, Callback::onPointerDown));
  EXPECT_TRUE(EventSystem::handlerOf(inner.object(), Callback::onPointerDown) == &outer.object());
  EXPECT_TRUE(EventSystem::executeUp(inner.object(), event, Callback::onPointerDown) == &outer.object());
  EXPECT_EQ(calls, "down:Outer down:Outer ");

  calls.clear();
  // With both watchers off nothing enabled handles onPointerEnter. BadWatcher still takes
  // onPointerDown, so execute returns true while nothing is written.
  for (const auto& watcher : outer.object().getComponents<PressWatcher>()) watcher->setEnabled(false);
  EXPECT_FALSE(EventSystem::handlerOf(inner.object(), Callback::onPointerEnter));
  EXPECT_TRUE(EventSystem::execute(outer.object(), event, Callback::onPointerDown));
  EXPECT_EQ(calls, "");
  // Inner is a child of Outer and becomes inactive with it, so the climb finds no handler at all.
  outer.object().setActive(false);
  EXPECT_FALSE(EventSystem::executeUp(inner.object(), event, Callback::onPointerDown));
}

TEST(EventSystem, LeavesAndEntersOnlyWhatIsNotShared) {
  TestWorld world;
  TestScreen screen;
  RectTransform& shared = screen.add<PressWatcher>("Shared", {});
  RectTransform& a = screen.add<PressWatcher>("A", {}, shared.object());
  RectTransform& deepA = screen.add<PressWatcher>("DeepA", {}, a.object());
  RectTransform& b = screen.add<PressWatcher>("B", {}, shared.object());
  PointerEvent event;
  // The cases are steps of one journey: the event keeps in `entered` where the last one ended, so
  // their order matters. From DeepA to B, DeepA and A are left, innermost first, and B is entered,
  // while Shared holds both and hears nothing. The empty target at the end leaves A and Shared.
  const struct {
    Ref<SceneObject> target;
    std::string calls;
  } cases[] = {{deepA.object(), "enter:DeepA enter:A enter:Shared "},
      {b.object(), "exit:DeepA exit:A enter:B "},
      {shared.object(), "exit:B "},
      {a.object(), "enter:A "},
      {{}, "exit:A exit:Shared "}};
  for (const auto& test : cases) {
    calls.clear();
    EventSystem::exitAndEnter(event, test.target);
    EXPECT_EQ(calls, test.calls);
    EXPECT_TRUE(event.entered == test.target);
  }
}

TEST(Touches, GiveOneEventAFingerAndFrame) {
  TestWorld world;
  const auto plant = [&](TouchPhase phase, float x, int finger = 0) {
    world.application.plantTouch({phase, {x, 0}, finger});
  };
  // Planted touches show up only after a frame, so each call advances one frame before it reads
  // them.
  const auto next = [&] {
    world.frames();
    return phases();
  };
  plant(TouchPhase::Began, 1);
  plant(TouchPhase::Moved, 2);
  plant(TouchPhase::Moved, 3);
  plant(TouchPhase::Began, 9, 1);
  plant(TouchPhase::Moved, 9, 7);  // never came down
  // Finger 0 shows its Began at 1 although it has already moved on. Both moves wait for the next
  // frame, which merges them into one Moved at the latest position, 3.
  EXPECT_EQ(next(), "0Began 1Began ");
  EXPECT_EQ(touches()[0].position.x, 1);
  EXPECT_EQ(next(), "0Moved 1Stationary ");
  EXPECT_EQ(touches()[0].position.x, 3);
  plant(TouchPhase::Moved, 4);
  plant(TouchPhase::Ended, 5);
  plant(TouchPhase::Began, 6);
  plant(TouchPhase::Ended, 7);
  // The move to 4 is absorbed by the Ended at 5, but the second touch of finger 0 has to wait for
  // a frame of its own. It is then listed behind finger 1, which has been down longer.
  EXPECT_EQ(next(), "0Ended 1Stationary ");
  EXPECT_EQ(touches()[0].position.x, 5);
  EXPECT_EQ(next(), "1Stationary 0Began ");
  // Finger 1 is canceled, but the Ended of finger 0 was already waiting and is still delivered as
  // an end.
  device::cancelTouches();
  EXPECT_EQ(next(), "1Canceled 0Ended ");
  EXPECT_EQ(next(), "");
  device::addTouch({TouchPhase::Began, {}, 2});
  device::cancelTouches();  // before its first frame
  // A touch that is canceled before any frame saw it still gives its Began first, so that no
  // Canceled comes without a beginning.
  EXPECT_EQ(next(), "2Began ");
  EXPECT_EQ(next(), "2Canceled ");
  EXPECT_EQ(next(), "");

  world.application.plantBackKey();
  world.frames();
  EXPECT_TRUE(backKeyWentDown());
  world.frames();
  EXPECT_FALSE(backKeyWentDown());
}

TEST(Slider, ClampsItsValueAndHidesTheEmptyFill) {
  TestWorld world;
  TestScreen screen;
  RectTransform& rect = screen.add<Image>("Slider", {100, 0, 200, 20});
  RectTransform& fill = screen.add<Image>("Fill", {0, 0, 0, 0}, rect.object());
  const auto slider = rect.object().addComponent<Slider>();
  slider->setFill(fill);
  std::vector<float> heard;
  slider->changed.listen(&rect, [&](float value) { heard.push_back(value); });

  // The maximum is still 1 here, so 5 is cut to 1, and that is the first value heard. Raising the
  // maximum to 10 changes no value and is not reported; the second 5 then fits and fills half of
  // the 200 units.
  slider->setValue(5);
  slider->setMax(10);
  slider->setValue(5);
  EXPECT_EQ(heard, std::vector<float>({1, 5}));
  EXPECT_EQ(fill.width(), 100);
  PointerEvent event;
  // The slider starts at x 100 and is 200 wide: (150 - 100) / 200 is a quarter, and a quarter of
  // 10 is 2.5. Later x 50 lies left of it and gives 0, and the height of the pointer does not
  // matter.
  event.position = {150, 10};
  EventSystem::execute(rect.object(), event, Callback::onPointerDown);
  EXPECT_EQ(slider->value(), 2.5f);
  event.position = {50, 500};
  EventSystem::execute(rect.object(), event, Callback::onDrag);
  EXPECT_EQ(slider->value(), 0);
  EXPECT_FALSE(fill.object().activeSelf());
}

TEST(ScrollView, MovesItsContentNoFurtherThanItsEnds) {
  TestWorld world;
  TestScreen screen;
  RectTransform& view = screen.add<Image, Mask, ScrollView>("View", {0, 0, 200, 300});
  // A content of 1000 in a view of 300 can travel 700 units, here from y -700 to 0. The drag from
  // 10 to 110 moves it by 100 to -600, and the one over 5000 units stops at 0.
  RectTransform& content = screen.add<Image>("Content", {0, -700, 200, 1000}, view.object());
  view.getComponent<ScrollView>()->setContent(content);
  PointerEvent event;
  // A frame follows each event, so the check after onEndDrag already sees one frame of gliding.
  const auto drag = [&](Callback kind, float y) {
    event.position = {100, y};
    EventSystem::execute(view.object(), event, kind);
    world.frames();
  };
  drag(Callback::onBeginDrag, 10);
  drag(Callback::onDrag, 110);
  EXPECT_EQ(content.anchoredPosition(), Vector2(0, -600));
  drag(Callback::onEndDrag, 110);
  EXPECT_GT(content.anchoredPosition().y, -600);  // it glides on
  drag(Callback::onBeginDrag, 0);
  drag(Callback::onDrag, 5000);
  EXPECT_EQ(content.anchoredPosition(), Vector2(0, 0));
}

TEST(InputField, TakesWhatIsTypedWhileItIsSelected) {
  TestWorld world;
  const auto system = SceneObject::create("Events")->addComponent<EventSystem>();
  system->object().addComponent<InputModule>();
  TestScreen screen;
  RectTransform& rect = screen.add<Image, InputField>("Name", {0, 0, 200, 40});
  const auto field = rect.getComponent<InputField>();
  field->setMaxLength(4);
  std::string ended;
  field->endEdit.listen(&rect, [&](std::string_view text) { ended += std::string(text) + ";"; });
  const auto type = [&](std::string_view text) {
    device::addText(text);
    world.frames();
  };
  // Nothing is selected yet, so this text is dropped and does not turn up after the click either.
  type("lost");
  EXPECT_EQ(field->text(), "");
  PointerEvent event;
  EventSystem::execute(rect.object(), event, Callback::onPointerClick);
  type("<b>é and more");
  // The limit of 4 counts characters, not bytes: é takes two bytes in UTF-8 but one place.
  // Backspace below removes it whole. The tag is kept as plain text.
  EXPECT_EQ(field->text(), "<b>é");
  device::addKey(Key::Backspace, true);
  type("");
  EXPECT_EQ(field->text(), "<b>");
  // Enter reports the text once through endEdit and clears the selection, so the "x" after it
  // reaches no field.
  device::addKey(Key::Enter, true);
  type("");
  type("x");
  EXPECT_EQ(ended, "<b>;");
  EXPECT_EQ(field->text(), "<b>");
  EXPECT_FALSE(system->selected());
}
