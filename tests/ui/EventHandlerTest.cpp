/*
 * Checks how button events pass from a press, or from an InputListener, through EventHandlerBase
 * to the handlers. A test switchboard notes what ran in a string, which the tests empty after each
 * step. Presses made through `eventReceivedTarget` wait for the next frame, whereas
 * DefaultBehaviour runs a handler at once, and the tests rely on that difference.
 */
#include "game/ui/events/EventHandlerBase.hpp"

#include "engine/base/Registration.hpp"
#include "engine/ui/EventSystem.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/input/InputHandlerBase.hpp"
#include "game/ui/events/InputListener.hpp"
#include "tests/support/TestWorld.hpp"

#include "tests/support/TestErrors.hpp"

#include <gtest/gtest.h>

using Quennet::Input::ID;

namespace {

// Notes every event that runs; Button_Menu raises another at once.
class TestSwitchboard : public EventHandlerBase {
public:
  std::string ran;

  // Empties the note, so each expectation covers only what ran since the last call.
  std::string take() { return std::exchange(ran, {}); }

  void onStart() override {
    const auto note = [this](ID id, const std::string& arg, engine::Ref<engine::SceneObject>) {
      ran += engine::nameOf(id) + "(" + arg + ") ";
      // Comes after the note, so a nested event appears behind the one that raised it.
      if (id == ID::Button_Menu) DefaultBehaviour(ID::Button_StartGame, "3");
      return true;
    };
    // Button_Pause is left out on purpose of the tests below, which expect it to have no handler.
    for (const ID id : {ID::Button_Menu, ID::Button_StartGame, ID::Button_Settings, ID::Button_Tos})
      handlers[static_cast<std::size_t>(id)] = note;
    SetHandlersBase();
  }
};
COMPONENT(TestSwitchboard, EventHandlerBase);

struct EventHandlerTest : testing::Test {
  // Declared first, so the world exists before the objects below and outlives them.
  TestWorld world;
  TestErrors errors;
  engine::Ref<MainBase> main = engine::SceneObject::create("Main")->addComponent<MainBase>();
  engine::Ref<TestSwitchboard> events = main->object().addComponent<TestSwitchboard>();

  void SetUp() override {
    world.frames(9);  // the delay after the start
    ASSERT_FALSE(events->IsInputBlocked());
  }
  void press(ID id) { events->eventReceivedTarget(id, "", {}); }
  std::string afterFrame() {
    world.frames();
    return events->take();
  }
};

}  // namespace

TEST_F(EventHandlerTest, OnePressRunsInAFrame) {
  press(ID::Button_Settings);
  press(ID::Button_Tos);
  // Nothing has run yet. The frame then runs the first press only, and the second is dropped
  // rather than put off to the next frame.
  EXPECT_EQ(events->take(), "");
  EXPECT_EQ(afterFrame(), "Button_Settings() ");
  EXPECT_EQ(afterFrame(), "");

  press(ID::Button_Menu);
  EXPECT_EQ(afterFrame(), "Button_Menu() Button_StartGame(3) ");

  // After game code has raised one itself, or the screens have changed, presses of this frame are lost.
  press(ID::Button_Settings);
  events->DefaultBehaviour(ID::Button_Tos, "now");
  EXPECT_EQ(events->take(), "Button_Tos(now) ");
  EXPECT_EQ(afterFrame(), "");
  press(ID::Button_Settings);
  events->BlockFrameEvents();
  // Both results must be empty, so the order in which the two calls are evaluated does not matter.
  EXPECT_EQ(afterFrame() + afterFrame(), "");
}

TEST_F(EventHandlerTest, PressesAreKeptBack) {
  events->inputPressDelay = 0.15f;
  EXPECT_EQ(events->CheckForBlockInput(), "inputPressDelay > 0");
  press(ID::Button_Settings);
  // A press during the delay is lost, not saved up: only the later one runs below.
  EXPECT_EQ(afterFrame(), "");
  world.frames();
  press(ID::Button_Settings);
  EXPECT_EQ(afterFrame(), "Button_Settings() ");

  const auto curtain = engine::SceneObject::create("Curtain");
  events->BlockInput(curtain);
  events->BlockInput(7);
  EXPECT_EQ(events->CheckForBlockInput(), "inputBlockers (Curtain, 7)");
  events->UnblockInput(7);
  // Destroying a blocking object lifts its block, without a call of UnblockInput.
  engine::destroyNow(curtain);
  EXPECT_EQ(events->CheckForBlockInput(), "");

  events->SetOnlyAllowInputId(ID::Button_Tos);
  // The filter also holds for events that code raises directly, and those it rejects leave no
  // error.
  for (const ID id : {ID::Button_Settings, ID::Button_Tos}) events->DefaultBehaviour(id);
  EXPECT_EQ(events->take(), "Button_Tos() ");
  // Shuts out Button_Tos as well. Clearing the filter afterwards does not bring the rejected event
  // back.
  events->SetOnlyAllowInputId(ID::LAST);
  events->DefaultBehaviour(ID::Button_Tos);
  events->ClearOnlyAllowInputId();
  EXPECT_EQ(afterFrame(), "");
  EXPECT_EQ(errors.take(), "");
}

// Ids outside the range, an id without a handler and ID::None each give a report of their own and
// run nothing. For None it names the argument and the path of the sender.
TEST_F(EventHandlerTest, UnknownEventsAreReported) {
  events->DefaultBehaviour(static_cast<ID>(200));
  events->DefaultBehaviour(static_cast<ID>(-1));
  events->DefaultBehaviour(ID::Button_Pause);
  events->DefaultBehaviour(ID::None, "x", &main->object());
  EXPECT_EQ(errors.take(),
      "Quennet.Input.ID oob 200\nQuennet.Input.ID oob -1\nhandler is null Button_Pause\n"
      "Input.ID.None. arg 'x' instance /Main\n");
}

TEST_F(EventHandlerTest, ListenersCallOperationsByName) {
  const auto button = engine::SceneObject::create("Button");
  const auto listener = button->addComponent<InputListener>();
  listener->componentName = "TestSwitchboard";
  listener->SetArgs("3", ID::Button_Settings);
  world.frames();
  engine::PointerEvent event;
  // Returns what ran after press and release, a bar, and what ran after the click, so the side of
  // the bar shows which of them raised the event.
  const auto touch = [&] {
    engine::EventSystem::execute(button, event, engine::Callback::onPointerDown);
    engine::EventSystem::execute(button, event, engine::Callback::onPointerUp);
    const std::string atPress = afterFrame();
    engine::EventSystem::execute(button, event, engine::Callback::onPointerClick);
    return atPress + "|" + afterFrame();
  };

  EXPECT_EQ(touch(), "|Button_Settings(3) ");
  EXPECT_TRUE(event.used);
  listener->inputFlags = InputFlags::OnPointerDownCallEvent;
  EXPECT_EQ(touch(), "Button_Settings(3) |");
  // The value 3 makes the listener raise its event both at the press and at the click.
  listener->inputFlags = static_cast<InputFlags>(3);
  EXPECT_EQ(touch(), "Button_Settings(3) |Button_Settings(3) ");

  EXPECT_EQ(errors.take(), "");
  listener->inputFlags = {};
  listener->methodName = "sing";
  // One touch sends three callbacks but leads to a single report, here for the method and below
  // for the component.
  EXPECT_EQ(touch(), "|");
  listener->componentName = "Singer";
  EXPECT_EQ(touch(), "|");
  EXPECT_EQ(errors.take(), "method is null. sing path /Button\ncomponent Singer not found\n");

  // A press that was used for something else is not theirs.
  engine::SceneObject::create("Input")->addComponent<InputHandlerBase>()->inputUsedForFrame = 1;
  // The component's name is still wrong, so a click that got through would report an error again.
  engine::EventSystem::execute(button, event, engine::Callback::onPointerClick);
  EXPECT_EQ(errors.take(), "");
}
