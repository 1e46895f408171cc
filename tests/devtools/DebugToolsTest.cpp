/*
 * Drives the developer tools through the controls a person would use and checks what changes in
 * the game. The first two tests take the command console and the slider handler by themselves; the
 * others start a whole game, and those built on Developer reach the debug panel through the
 * settings screen. There a test types, presses and chooses by control name, lets frames pass, then
 * reads labels, modules or the camera. The waits matter, since some screens and models arrive
 * later than the press that asks for them. Errors pile up during a test, so one that provokes an
 * error on purpose forgets it before going on.
 */
#include "engine/base/Registration.hpp"
#include "engine/graphics/Camera.hpp"
#include "engine/graphics/Graphics.hpp"
#include "engine/graphics/MeshRenderer.hpp"
#include "engine/ui/Controls.hpp"
#include "game/devtools/debug/CommandConsole.hpp"
#include "game/devtools/debug/DebugComponents.hpp"
#include "game/devtools/preview/ModelPreviewSceneController.hpp"
#include "game/devtools/preview/PerformanceTests.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/meta/progress/GadgetProgressModule.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/runner/skills/PlayerSkills.hpp"
#include "tests/support/PlayedGame.hpp"
#include "tests/support/TestWorld.hpp"

#include <gmock/gmock.h>

namespace {

using engine::Scenes;
using engine::TouchPhase;
using engine::Vector2;
using engine::Vector3;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// --- the console and the slider by themselves

struct Workshop final : CommandTarget {
  int calls = 0;
  // Count stands here twice, with and without a parameter, to show how the console treats
  // overloads. Refuse returns a text instead of counting, which is how a command turns a request
  // down after it was found and parsed.
  std::vector<Command> commands() override {
    return {{"Count", {"n"}, [this](std::int32_t) { ++calls; }},
        {"Count", {}, [this] { ++calls; }},
        {"Mix",
            {"f", "d", "on", "state", "text"},
            [this](float, double, bool, GAMESTATE, const std::string&) { ++calls; }},
        {"Refuse", {}, []() -> Command::Refusal { return "Not today"; }}};
  }
};

TEST(CommandConsole, RunsOnlyWhatItUnderstands) {
  Workshop first, second;
  const CommandConsole console({&first, &second});
  // Names, bools and enum values match in any letter case, and the answer repeats the parsed
  // values: -2e3 comes back as -2000. Spaces count: a doubled one spoils the number of arguments,
  // and a leading one keeps the name from being found. A bare Count is measured against the first
  // overload, the one with n. Enum values go by name, so 4 is turned down.
  const std::pair<std::string, std::string> cases[] = {
      {"count 5", "Method invoked: Count(5)"},
      {"MIX 1.5 -2e3 True mainmenu <b>", "Method invoked: Mix(1.5, -2000, true, MainMenu, <b>)"},
      {"Count  5", "Argument count is invalid for: Count(n : int)"},
      {"Count ", "Argument count is invalid for: Count(n : int)"},
      {"Count", "Argument count is invalid for: Count(n : int)"},
      {" Count 5", "No method found with given name:  Count 5"},
      {"quit now", "No method found with given name: quit"},
      {"", "No method found with given name: "},
      {"Count 99999999999", "Could not parse argument 99999999999 to int. Not a whole"},
      {"Mix nan 1 true Game x", "Could not parse argument nan to float"},
      {"Mix 1 1 yes Game x", "Could not parse argument yes to bool"},
      {"Mix 1 1 true 4 x", "Could not parse argument 4 to GAMESTATE. One of: DatabaseLoad, Init"},
      {"Refuse", "Not today"},
  };
  for (const auto& [line, answer] : cases) {
    std::string message;
    // Success is expected just where the answer reports an invocation, so a refusal by the command
    // itself also gives false. The prefix match leaves the tail of long answers open, such as the
    // list of game states.
    EXPECT_EQ(console.Invoke(line, message), answer.starts_with("Method invoked")) << line;
    EXPECT_THAT(message, testing::StartsWith(answer));
  }
  // Two lines get through, "count 5" and the first Mix, and both land on the first target: of two
  // targets with the same command, the one listed first runs it. The name list below shows the
  // shared commands once, too.
  EXPECT_EQ(first.calls, 2);
  EXPECT_EQ(second.calls, 0);
  EXPECT_THAT(console.GetMethodNamesAndParams("cO"), ElementsAre("Count <n : int>", "Count"));
}

struct Dial : engine::Behaviour {
  std::vector<float> values;
  void turn(float value) { values.push_back(value); }
};
COMPONENT(Dial, engine::Behaviour);
// The handler knows this method just by the string "turn", so it has to be registered under its
// name.
OPERATION(Dial, turn);

TEST(SliderValueHandler, PassesTheValueBeforeTheChange) {
  TestWorld world;
  const auto dial = engine::SceneObject::create("Dial")->addComponent<Dial>();
  const auto control = engine::SceneObject::create("Slider");
  // Kept inactive while the handler gets its slider, target and method, so that it wakes with all
  // of them set.
  control->setActive(false);
  SliderValueHandler& handler = *control->addComponent<SliderValueHandler>();
  handler.slider = control->addComponent<engine::Slider>();
  handler.target = handler.componentName = "Dial", handler.methodName = "turn", handler.arg = "7";
  control->setActive(true);
  for (const float value : {0.25f, 0.5f}) handler.slider->setValue(value);
  // The handler runs one value behind: the change to 0.25 sends the starting arg, 7, and the
  // change to 0.5 sends 0.25.
  EXPECT_THAT(dial->values, ElementsAre(7, 0.25f));
}

// --- in the game

class Developer : public PlayedGame {
public:
  // switchedOn() is evaluated as an argument of the base constructor, so the setting is in place
  // before the game starts. The home screen has to be up before openPanel() can press its way on
  // from there.
  explicit Developer(const std::filesystem::path& data = {}) : PlayedGame(switchedOn(), data) {
    EXPECT_TRUE(director.goHome());
    openPanel();
  }

  void openPanel() {
    press("Gear");
    seconds(0.5f);
    picture("debug-door");
    press("Debug");
    EXPECT_TRUE(sees(GUIPANEL::UICanvas_Debug));
  }
  void key(engine::Key which) {
    engine::device::addKey(which, true);
    engine::device::addKey(which, false);
    frames();
  }
  // In place of what stands there.
  void type(std::string_view field, std::string_view words) {
    // The press gives the field the focus that the Backspace keys and the text need. The loop ends
    // only at an empty text, so use this on fields that can be emptied. Enter hands the words
    // over.
    press(field);
    while (!control<engine::InputField>(field)->text().empty()) key(engine::Key::Backspace);
    engine::device::addText(words);
    key(engine::Key::Enter);
  }
  void choose(std::string_view dropdown, int option) {
    press(dropdown);
    const engine::Transform& list = Scenes::findByName(dropdown)->transform();
    // The open list hangs its rows behind the dropdown's other children, so they are counted from
    // the end. With 5 children and 3 options the first row is child 2, and option 1 is child 3.
    const int first = list.childCount() - static_cast<int>(control<engine::Dropdown>(dropdown)->options().size());
    tap(list.child(first + option)->position().xy());
  }
  std::string command(std::string_view line) {
    type("Command", line);
    return control<engine::Label>("Answer")->text();
  }
  void drag(Vector2 from, Vector2 to) {
    application.plantTouch({TouchPhase::Began, from});
    for (int i = 1; i <= 10; ++i) {
      // A frame runs before each new touch, so the finger is seen to travel in ten steps instead
      // of jumping to the end.
      frames();
      application.plantTouch({TouchPhase::Moved, engine::lerp(from, to, static_cast<float>(i) / 10)});
    }
    frames();
    application.plantTouch({TouchPhase::Ended, to});
    frames(2);
  }
  void enterPreview() {
    press("Model preview");
    // A failed ASSERT leaves just this helper; the calling test carries on.
    ASSERT_TRUE(until([] { return isState(GAMESTATE::ModelPreview); }, 10));
    seconds(1.2f);
  }
  // Looks the object up anew at each call. The name must exist in the scene, as the result is used
  // unchecked.
  template <class T> static engine::Ref<T> control(std::string_view name) {
    return Scenes::findByName(name)->getComponent<T>();
  }

private:
  static Tutorial switchedOn() {
    // Has to happen before the game is built, which is why it hides in the function that supplies
    // the tutorial argument.
    SettingsFile::take(R"({"features": {"debug_window": true}})");
    return PastTutorial;
  }
};

TEST(DebugPanel, HasNoDoorInTheShippedGame) {
  PlayedGame game;
  ASSERT_TRUE(game.director.goHome());
  game.press("Gear");
  ASSERT_TRUE(game.sees(GUIPANEL::UiCanvas_Settings));
  EXPECT_FALSE(Scenes::findByName("Debug"));
}

TEST(DebugPanel, StartsAnyRaceAfreshWithItsTuning) {
  Developer game;
  RaceModule& race = *RaceModule::Instance();
  // Leftovers of a race under way, which the start from the panel has to clear.
  race.roundsPassed = 2, race.likesCurrent = 77;
  game.type("Max stamina", "400");
  game.type("Start stamina", "300");
  // Not a number, so the 300 typed before must stay; the stamina check at the end relies on it.
  game.type("Start stamina", "plenty");
  game.type("Drain a second", "20");
  game.press("Use these");
  // One past the last race: the press must leave the player in the menu, without logging an error.
  game.type("Race number", std::to_string(race.RacesCount() + 1));
  game.press("Start race");
  EXPECT_TRUE(game.inMenu());
  game.type("Race number", "7");
  game.picture("debug-panel");
  game.press("Start race");
  ASSERT_TRUE(game.seesGo());
  EXPECT_EQ(race.RaceID(), "race_7");
  EXPECT_EQ(race.roundsPassed, 0);
  EXPECT_EQ(race.likesCurrent, 0);
  game.seconds(1);
  // 300 at the start less 20 a second for one second makes 280; the margin of 6 allows for the
  // frames around it.
  EXPECT_NEAR(game.level().playerSkills->PlayerStamina(), 280, 6);
  EXPECT_THAT(game.errors(), IsEmpty());
}

TEST(DebugPanel, GivesByButtonAndByCommand) {
  Developer game;
  const auto& owned = PlayerProgressModule::instance()->resources->value;
  const GadgetProgressModule& gadgets = *GadgetProgressModule::instance();
  game.type("Set gold", "1234");
  EXPECT_EQ(owned.coins(), 1234);
  game.press("Best gadgets");
  EXPECT_EQ(gadgets.EquippedGadgetLevel(), 13);
  // The argument is matched to the enum in any case and echoed in its registered spelling.
  // Afterwards no gadget is owned, so the fallback to the first own one finds nothing either.
  EXPECT_EQ(game.command("gadgets lock_all"), "Method invoked: Gadgets(LOCK_ALL)");
  EXPECT_EQ(gadgets.EquippedOrFirstOwn(), "");
  EXPECT_EQ(game.command("race 12"), "There is no race 12");
  EXPECT_THAT(game.command("TestAdvertisement"), HasSubstr("No method found"));
  // Checked here because a refusal and an unknown command log nothing, while the errors after the
  // unreadable bag kind below are dropped.
  EXPECT_THAT(game.errors(), IsEmpty());
  EXPECT_THAT(game.command("bag golden"), HasSubstr("One of: COMMON, RARE"));
  game.picture("debug-console");
  game.forgetErrors();

  game.press("Epic bag");
  EXPECT_TRUE(game.sees(GUIPANEL::UiCanvas_GetChest));
  // The gold still stood at the 1234 typed above, so whatever is more came out of the bag.
  EXPECT_GT(owned.coins(), 1234);
  EXPECT_THAT(game.errors(), IsEmpty());
}

TEST(DebugPanel, LeadsToTheScreensWithoutARoadAndBack) {
  Developer game;
  game.press("Lobby screen");
  ASSERT_TRUE(game.sees(GUIPANEL::UiCanvas_MultiplayerLobby));
  // Back retraces the way in, one screen at a time, and ends on the settings, where the Debug
  // button is pressed again.
  for (const GUIPANEL before : {GUIPANEL::UICanvas_Debug, GUIPANEL::UiCanvas_Settings}) {
    game.pressBack();
    ASSERT_TRUE(game.sees(before));
  }
  game.press("Debug");
  game.press("Next screen");
  EXPECT_TRUE(game.sees(GUIPANEL::UiCanvas_RaceNextScreen));
  EXPECT_TRUE(game.seesGo()) << "it goes on into a round by itself";
  EXPECT_THAT(game.errors(), IsEmpty());
}

TEST(DebugPanel, AForcedGroupHoldsAfterARestart) {
  const TestFolder data;
  const auto speed = [] { return ResLoad::instance->GeneralConfigs->BasicRunnerSettings.MovementSpeed; };
  // The first session gets a process of its own, so none of its globals survive into the second.
  // What carries the choice over is the data folder both share.
  GameWorld::inAnotherProcess([&] {
    Developer game(data.path);
    game.choose("Test group", 0);
    game.application.quit();
    game.frames();
  });
  Developer game(data.path);
  EXPECT_EQ(game.control<engine::Dropdown>("Test group")->value(), 0);
  // Read before the choice below changes the configuration, since speed() looks at the current one
  // at each call.
  const float forced = speed();
  game.choose("Test group", 1);
  // Option 1 lifts the force, which shows as index -1. Group 0 runs 15 percent faster than the
  // speed that then applies.
  EXPECT_EQ(ResLoad::instance->AbTestGroupIndex, -1);
  EXPECT_FLOAT_EQ(forced, speed() * 1.15f);
}

TEST(ModelPreview, ShowsCharactersAndBlocksToFingersAndWheel) {
  Developer game;
  game.enterPreview();
  game.picture("preview-character");
  const engine::Transform& camera = ModelPreviewSceneController::Instance->transform();
  const auto details = [] { return Developer::control<engine::Label>("Details")->text(); };
  EXPECT_THAT(details(), testing::ContainsRegex("Tris: [1-9][0-9]{2}"));

  engine::device::addWheel({-2, {270, 480}});
  game.frames();
  // Two notches bring the camera 3.75 forward along its own view direction from z = -10.
  EXPECT_NEAR(camera.position().z, -10 + 3.75f * camera.forward().z, 0.01f);
  // A turn of -50 is dropped whole rather than carried out in part, and so is one with the pointer
  // at x = -5, off the screen.
  for (const engine::WheelEvent ignored : {engine::WheelEvent{-50, {270, 480}}, {1, {-5, 480}}}) {
    const Vector3 before = camera.position();
    engine::device::addWheel(ignored);
    game.frames();
    EXPECT_EQ(camera.position(), before);
  }
  game.press("Reset");
  // Finger 1 rests at x = 200 while finger 0 goes from 300 to 340, so the gap grows from 100 to
  // 140 and the camera comes nearer. Finger 1 must be lifted afterwards, or the next drag would be
  // a pinch as well.
  game.application.plantTouch({TouchPhase::Began, {200, 500}, 1});
  game.drag({300, 500}, {340, 500});
  game.application.plantTouch({TouchPhase::Ended, {200, 500}, 1});
  game.frames();
  EXPECT_GT(camera.position().z, -9) << "pinched";
  game.press("Reset");
  // Three long drags ask for more than the row is wide, so the camera has to stop at its end.
  for (int i = 0; i < 3; ++i) game.drag({50, 450}, {500, 450});
  EXPECT_FLOAT_EQ(camera.position().x, -5.5f) << "the end of the row";

  game.choose("List", 2);
  game.seconds(1);
  game.press("Next");
  // The pattern needs at least four digits, so it waits until the details tell of a model with
  // 1000 triangles or more.
  ASSERT_TRUE(game.until([&] { return testing::Value(details(), testing::ContainsRegex("Tris: [1-9][0-9]{3}")); }, 20));
  EXPECT_EQ(camera.position().x, 14);
  game.picture("preview-block");
  game.press("Options");
  game.control<engine::Slider>("Vertical curvature")->setValue(0.005f);
  game.frames();
  // The shader gets the slider's value with its sign turned.
  EXPECT_EQ(engine::Graphics::globalFloat(engine::Graphics::propertyId("_ConstantVCurveStrength")), -0.005f);
  game.picture("preview-options");
  game.choose("List", 3);
  game.seconds(0.5f);
  game.picture("preview-obstacle");

  game.press("Close");
  ASSERT_TRUE(game.sees(GUIPANEL::UiCanvas_Home));
  game.seconds(1);
  game.picture("preview-left");
  // A race must still start after the preview has changed camera and curvature.
  EXPECT_TRUE(game.startRace());
  EXPECT_THAT(game.errors(), IsEmpty());
}

TEST(ModelPreview, RunsItsPerformanceTests) {
  Developer game;
  game.enterPreview();
  game.press("Performance");
  game.type("Columns", "101");
  game.choose("Test", 2);
  // 101 columns are refused before anything is built, with a single error to show for it.
  EXPECT_FALSE(Scenes::findByName("perf test"));
  EXPECT_THAT(game.errors(), ElementsAre(HasSubstr("bad perfTestCountColumns value 101")));
  game.forgetErrors();

  game.type("Columns", "5");
  game.type("Extra vertices", "30001");
  game.choose("Test", 1);
  const auto copies = Scenes::findByName("perf test");
  // 200 copies in 5 columns make 40 rows, so child 199 is the last of the last row and child 5,
  // checked below, the first of the second.
  ASSERT_EQ(copies->transform().childCount(), 200);
  EXPECT_LT(engine::distance(copies->transform().child(199)->localPosition(), {5, 0, 140}), 0.01f);
  game.picture("preview-tests");
  game.press("Group rows");
  // Grouping pulls the rows together until they are 0.01 apart.
  EXPECT_NEAR(copies->transform().child(5)->localPosition().z, 0.01f, 1e-4f);
  game.press("Merge meshes");
  // Merging may take some frames; it is done when the single copies no longer draw themselves.
  EXPECT_TRUE(
      game.until([&] { return !copies->transform().child(0)->getComponent<engine::MeshRenderer>()->enabled(); }));

  game.press("Time textures");
  // During the timing the main camera draws no layer at all; -1, all bits set, brings every layer
  // back.
  EXPECT_EQ(MainBase::ActiveCamera->cullingMask, 0);
  game.seconds(1.2f);
  EXPECT_EQ(MainBase::ActiveCamera->cullingMask, -1);
  EXPECT_THAT(Scenes::findByName("Info")->getComponentInChildren<engine::Label>()->text(), HasSubstr("4 textures"));
  game.picture("preview-timed");
  EXPECT_THAT(game.errors(), IsEmpty());
}

}  // namespace
