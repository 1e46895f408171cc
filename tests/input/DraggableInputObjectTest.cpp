/*
 * Checks a draggable piece from press to drop through the messages it sends. The piece calls
 * Board::hear by component and method name, and Board writes down the id, argument and sender. Two
 * listeners serve as drop targets, and the finger helpers of TestFingers play clicks, drags and
 * losses of touch. Tests empty the record with takeHeard, so each expectation covers only what
 * came since.
 */
#include "game/framework/input/DraggableInputObject.hpp"

#include "TestFingers.hpp"
#include "engine/base/Registration.hpp"
#include "engine/ui/Image.hpp"

using namespace engine;
using Quennet::Input::ID;

namespace {

struct Board : Behaviour {
  std::string heard;
  void hear(ID id, std::string argument, Ref<SceneObject> sender) {
    heard += nameOf(id) + ":" + argument + ":" + sender->name() + " ";
  }
};
COMPONENT(Board, Behaviour);
OPERATION(Board, hear);

class DraggableTest : public TestFingers {
protected:
  DraggableTest() {
    board = SceneObject::create("Board")->addComponent<Board>();
    // Left spans x from 200 to 300 and Right from 250 to 350, so a drop at 275 hits both.
    addTarget("Left", 200, "left");
    addTarget("Right", 250, "right");
    piece = screen.add<Image, DraggableInputObject>("Piece", {0, 0, 100, 100}).getComponent<DraggableInputObject>();
    piece->target = board->object();
    piece->componentName = "Board";
    piece->methodName = "hear";
    piece->SetArgs("", ID::Button_Menu);
    piece->SetDragStartedArgs("go", ID::Event_OpenPanel);
    piece->SetListenerNotFoundArgs("lost", ID::Event_ClosePanel);
    // Matches the id that addTarget gives its listeners, which makes them targets for this piece.
    piece->listenerTargetEvent = ID::Button_SelectSkin;
  }
  void addTarget(std::string_view name, float x, const char* argument) {
    const auto listener = screen.add<Image, InputListener>(name, {x, 0, 100, 100}).getComponent<InputListener>();
    listener->SetArgs(argument, ID::Button_SelectSkin);
  }
  std::string takeHeard() { return std::exchange(board->heard, {}); }
  // Empty while none is shown.
  Ref<RectTransform> copy() const {
    const Ref<Transform> found = screen.canvas->transform().find("Piece copy");
    return found->object().activeSelf() ? found->getComponent<RectTransform>() : nullptr;
  }

  Ref<Board> board;
  Ref<DraggableInputObject> piece;
};

}  // namespace

TEST_F(DraggableTest, SendsWhatItIsDroppedOn) {
  press({50, 50});
  lift({50, 50});
  EXPECT_EQ(takeHeard(), "Button_Menu::Piece ") << "a click";
  world.frames();

  press({50, 50});
  // A press alone starts no drag; it takes a move to show the copy.
  EXPECT_FALSE(copy());
  move({120, 50});
  EXPECT_EQ(takeHeard(), "Event_OpenPanel:go:Piece ");
  move({275, 60});
  EXPECT_EQ(copy()->position(), Vector3(275, 60, 0));
  lift({275, 60});
  // Both targets under the finger answer, the one added later first. The id and argument are
  // theirs, but the sender is still the piece.
  EXPECT_EQ(takeHeard(), "Button_SelectSkin:right:Piece Button_SelectSkin:left:Piece ");
  EXPECT_FALSE(copy());

  press({50, 50});
  move({120, 50});
  // No target reaches up to y = 500, so the drop sends the arguments for a listener that was not
  // found.
  move({120, 500});
  takeHeard();
  lift({120, 500});
  EXPECT_EQ(takeHeard(), "Event_ClosePanel:lost:Piece ");
}

TEST_F(DraggableTest, FollowsTheFingerThatPressedIt) {
  press({400, 700});
  press({50, 50}, 1);
  lift({400, 700});  // leaves a free place before the other finger's
  move({120, 50}, 1);
  move({220, 60}, 1);
  ASSERT_TRUE(copy());
  EXPECT_EQ(copy()->position(), Vector3(220, 60, 0));
  // A new finger takes the free place. The piece must go on following finger 1, whatever place
  // that has among the touches.
  press({400, 700});
  move({230, 60}, 1);
  EXPECT_EQ(copy()->position(), Vector3(230, 60, 0));
}

TEST_F(DraggableTest, GoesBackWhenTheFocusOrTheFingerIsLost) {
  // Without a copy the piece itself is moved, so its own position shows whether it goes back.
  piece->useCenteredCopy = false;
  const Vector3 place = piece->transform().position();
  // A canceled touch and a lost focus must end alike: the piece returns to its place and sends
  // nothing, although it was over both targets.
  for (const bool loseFinger : {true, false}) {
    press({50, 50});
    move({120, 50});
    move({275, 60});
    EXPECT_NE(piece->transform().position(), place);
    takeHeard();
    if (loseFinger)
      finger(TouchPhase::Canceled, {275, 60});
    else
      world.application.focus(false);
    world.frames();
    EXPECT_EQ(piece->transform().position(), place);
    EXPECT_EQ(takeHeard(), "");
  }
}
