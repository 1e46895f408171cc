#include "TestFingers.hpp"
#include "engine/base/Registration.hpp"
#include "engine/ui/Controls.hpp"
#include "engine/ui/Image.hpp"

COMPONENT(TestMain, MainBase);
COMPONENT(TestData, DataHandlerBase);

using namespace engine;

namespace {

std::string heard;

struct Listener : Behaviour {
  void onPointerDown(PointerEvent&) override { tell("down"); }
  void onPointerUp(PointerEvent&) override { tell("up"); }
  void onPointerClick(PointerEvent& event) override { tell("click" + std::to_string(event.clickCount)); }
  void onPointerEnter(PointerEvent&) override { tell("enter"); }
  void onPointerExit(PointerEvent&) override { tell("exit"); }
  void onDrop(PointerEvent&) override { tell("drop"); }
  void tell(const std::string& what) { heard += name() + "." + what + " "; }
};
struct DragListener : Listener {
  void onBeginDrag(PointerEvent&) override { tell("begin"); }
  void onDrag(PointerEvent& event) override { tell("drag" + std::to_string(static_cast<int>(event.delta.x))); }
  void onEndDrag(PointerEvent&) override { tell("end"); }
};
COMPONENT(Listener, Behaviour);
COMPONENT(DragListener, Listener);

}  // namespace

class InputHandlerTest : public TestFingers {
protected:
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
  EXPECT_EQ(takeHeard(), "Item.enter List.enter Item.down ");
  move({55, 50});  // less than the threshold
  EXPECT_EQ(takeHeard(), "");
  lift({55, 50});
  EXPECT_EQ(takeHeard(), "Item.up Item.click1 Item.exit List.exit ");

  press({50, 50});
  takeHeard();
  lift({350, 50});
  EXPECT_EQ(takeHeard(), "Item.up Item.exit List.exit ") << "lifted beside it";

  press({50, 50});
  takeHeard();
  move({150, 50});
  EXPECT_EQ(takeHeard(), "Item.exit List.begin Item.up List.drag100 ");
  lift({450, 50});
  EXPECT_EQ(takeHeard(), "Box.drop List.end List.exit ");
}

TEST_F(InputHandlerTest, CountsQuickClicks) {
  const auto click = [&] {
    press({450, 50});
    lift({450, 50});
  };
  click();
  click();
  click();
  world.application.setFixedFrameTime(0.3f);
  click();
  std::string clicks;
  for (std::size_t at = 0; (at = heard.find("click", at)) != std::string::npos;) clicks += heard[at += 5];
  EXPECT_EQ(clicks, "1120");
}

TEST_F(InputHandlerTest, TracksNoTouchThatBeganUnderTheLock) {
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
