/*
 * Checks which interface elements hear of a touch, and in which order. Listeners append their name
 * and the event to one shared string, and a test plants touches and compares the whole string, so
 * a missing, extra or misplaced event shows up. The fixture lays out a draggable list with an item
 * inside it and a box beside it. Other tests watch the input lock, which is counted down frame by
 * frame, and the click that is made without a finger.
 */
#include "TestFingers.hpp"
#include "engine/base/Registration.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/Image.hpp"
#include "game/ui/events/InputListener.hpp"
#include "game/ui/screens/GUIPanelsBase.hpp"

#include <gmock/gmock.h>

COMPONENT(TestData, DataHandlerBase);

using namespace engine;

namespace {

// Outlives a single test, so the fixture empties it first.
std::string heard;

struct Listener : Behaviour {
  void onPointerDown(PointerEvent&) override { tell("down"); }
  void onPointerUp(PointerEvent&) override { tell("up"); }
  void onPointerClick(PointerEvent& event) override { tell("click" + std::to_string(event.clickCount)); }
  void onPointerEnter(PointerEvent&) override { tell("enter"); }
  void onPointerExit(PointerEvent&) override { tell("exit"); }
  void onDrop(PointerEvent&) override { tell("drop"); }
  // The blank at the end keeps the entries apart, and expected strings have to end with it, too.
  void tell(const std::string& what) { heard += name() + "." + what + " "; }
};
// Kept apart from Listener so that an element without drag handlers can be pressed and the drag
// goes to its parent.
struct DragListener : Listener {
  void onBeginDrag(PointerEvent&) override { tell("begin"); }
  // The cast drops the fraction, so a move from 50 to 150 reads drag100.
  void onDrag(PointerEvent& event) override { tell("drag" + std::to_string(static_cast<int>(event.delta.x))); }
  void onEndDrag(PointerEvent&) override { tell("end"); }
};
COMPONENT(Listener, Behaviour);
COMPONENT(DragListener, Listener);

}  // namespace

class InputHandlerTest : public TestFingers {
protected:
  // List covers x 0 to 300 with Item as its child on the first 100, and Box stands alone from 400
  // to 500.
  InputHandlerTest() {
    heard.clear();
    RectTransform& list = screen.add<Image, DragListener>("List", {0, 0, 300, 100});
    screen.add<Image, Listener>("Item", {0, 0, 100, 100}, list.object());
    screen.add<Image, Listener>("Box", {400, 0, 100, 100});
  }
  std::string takeHeard() { return std::exchange(heard, {}); }
};

TEST_F(InputHandlerTest, PlaysClickDragAndDrop) {
  press({50, 50});
  // Both elements are entered, the inner one first, but the press itself goes to Item alone.
  EXPECT_EQ(takeHeard(), "Item.enter List.enter Item.down ");
  move({55, 50});  // less than the threshold
  EXPECT_EQ(takeHeard(), "");
  lift({55, 50});
  EXPECT_EQ(takeHeard(), "Item.up Item.click1 Item.exit List.exit ");

  press({50, 50});
  takeHeard();
  // The lift is at 350, outside List as well, so Item gets its up without a click. No drag has
  // begun, since no move came before.
  lift({350, 50});
  EXPECT_EQ(takeHeard(), "Item.up Item.exit List.exit ") << "lifted beside it";

  press({50, 50});
  takeHeard();
  move({150, 50});
  // At 150 the finger has left Item but is still on List. Item cannot be dragged, so List takes
  // the drag, and Item gets an up without a click.
  EXPECT_EQ(takeHeard(), "Item.exit List.begin Item.up List.drag100 ");
  lift({450, 50});
  EXPECT_EQ(takeHeard(), "Box.drop List.end List.exit ");
}

TEST_F(InputHandlerTest, ACancelledTouchNeitherClicksNorDrops) {
  press({50, 50});
  takeHeard();
  finger(TouchPhase::Canceled, {50, 50});
  EXPECT_EQ(takeHeard(), "Item.up Item.exit List.exit ");

  press({50, 50});
  // Now the drag ends over Box, which has been entered by then. The cancel ends the drag and
  // leaves Box without a drop.
  move({450, 50});
  takeHeard();
  finger(TouchPhase::Canceled, {450, 50});
  EXPECT_EQ(takeHeard(), "List.end Box.exit ");
}

TEST_F(InputHandlerTest, CountsQuickClicks) {
  const auto click = [&] {
    press({450, 50});
    lift({450, 50});
  };
  click();
  click();
  click();
  // From here on press and lift take 0.3 seconds each instead of a sixtieth, so this click is no
  // longer a quick one.
  world.application.setFixedFrameTime(0.3f);
  click();
  std::string clicks;
  // Adding 5 steps over the word click to the single digit after it, and the next search goes on
  // from there. The string then holds the counts in the order they were heard.
  for (std::size_t at = 0; (at = heard.find("click", at)) != std::string::npos;) clicks += heard[at += 5];
  EXPECT_EQ(clicks, "1120");
}

TEST_F(InputHandlerTest, TracksNoTouchThatBeganUnderTheLock) {
  // The lock falls by one each frame and stops at zero: the press leaves 1, and two more frames
  // leave 0. The finger is still down then, but its move and lift stay unheard because its press
  // was not taken.
  input->inputUsedForFrame = 2;
  press({50, 50});
  EXPECT_EQ(input->inputUsedForFrame, 1);
  world.frames(2);
  EXPECT_EQ(input->inputUsedForFrame, 0);
  move({60, 50});
  lift({50, 50});
  EXPECT_EQ(heard, "");
  press({50, 50});
  EXPECT_NE(heard, "");
}

TEST_F(InputHandlerTest, KeepsTheLockUpWhileSomethingLoads) {
  SceneObject::create("Screens")->addComponent<GUIPanelsBase>();
  main->menuIsLoading = true;
  input->inputUsedForFrame = 1;
  world.application.setFixedFrameTime(0.5f);
  // Nine frames of half a second make 4.5 seconds, too short for a report. Twenty more bring it to
  // 14.5 seconds, and by then there is exactly one.
  world.frames(9);
  EXPECT_EQ(input->inputUsedForFrame, 1);
  EXPECT_TRUE(main->reports.empty());
  world.frames(20);
  ASSERT_EQ(main->reports.size(), 1);
  EXPECT_THAT(main->reports[0].message,
      testing::HasSubstr("inputUsedForFrame stuck. loadingPanelsCount 0  menuIsLoading True gameState Init"));
  // menuIsLoading is still true, yet an open error dialog lets the lock run down.
  main->errorMessageActive = true;
  world.frames();
  EXPECT_EQ(input->inputUsedForFrame, 0) << "the dialog needs its button";
}

// By the flags of the element that is pressed, the gestures hear of the touch, too, and elements below it.
TEST_F(InputHandlerTest, FlagsLetPressesThrough) {
  RectTransform& cover = screen.add<Image, Listener, InputFlagsUiElement>("Cover", {0, 0, 500, 100});
  const auto flags = cover.getComponent<InputFlagsUiElement>();
  const auto pressItem = [&] {
    takeHeard();
    press({50, 50});
    // Has to be read while the finger is down. The lift that follows is beside the cover, so no
    // click is heard.
    const bool gesture = input->dragList.dragList[0].clickHandlerDel != nullptr;
    lift({300, 300});
    return takeHeard() + (gesture ? "gesture" : "");
  };
  main->SetGameState(GAMESTATE::MainMenu);
  EXPECT_EQ(pressItem(), "Cover.enter Cover.down Cover.up Cover.exit ");
  flags->inputFlags = InputFlags::AllowClickThroughGraphics;
  EXPECT_EQ(pressItem(), "Cover.enter Cover.down Cover.up Cover.exit gesture");
  // This replaces the flag before it, so elements below hear of the press, but the gestures do
  // not.
  flags->inputFlags = InputFlags::AllowMultipleGraphicsClicks;
  EXPECT_EQ(pressItem(),
      "Cover.enter Cover.down Item.enter List.enter Item.down Cover.up Cover.exit Item.up Item.exit List.exit ");
}

TEST_F(InputHandlerTest, ClicksListenersWithoutAFinger) {
  using Result = InputHandler::ClickResult;
  screen.add<Image>("Plain", {0, 200, 100, 100});
  const auto listener = screen.add<Image, InputListener>("Button", {0, 300, 100, 100}).getComponent<InputListener>();
  // A click has to match both the argument and the id; if one of them differs, the result is
  // OtherListener. Plain has no listener at all and gives NotTaken.
  listener->SetArgs("1", Quennet::Input::ID::Button_Menu);
  const struct {
    Vector2 position;
    Quennet::Input::ID id;
    const char* argument;
    Result result;
  } cases[] = {{{50, 350}, Quennet::Input::ID::Button_Menu, "1", Result::Clicked},
      {{50, 350}, Quennet::Input::ID::Button_Menu, "2", Result::OtherListener},
      {{50, 350}, Quennet::Input::ID::Button_Pause, "1", Result::OtherListener},
      {{50, 50}, Quennet::Input::ID::Button_Menu, "1", Result::OtherListener},
      {{50, 250}, Quennet::Input::ID::Button_Menu, "1", Result::NotTaken},
      {{50, 550}, Quennet::Input::ID::Button_Menu, "1", Result::NothingPressed}};
  for (const auto& test : cases)
    EXPECT_EQ(input->TryClickInputListener(test.position, test.id, test.argument), test.result);

  // The lock is cleared first so that the two fingers are tracked. They then take up the slots,
  // and even a position on the button gives NoFreeSlot.
  input->inputUsedForFrame = 0;
  press({300, 500});
  press({300, 600}, 1);
  EXPECT_EQ(input->TryClickInputListener({50, 350}, {}, ""), Result::NoFreeSlot);
}
