/*
 * Plays the whole game through GameWorld as a user would, with taps and the back key, and checks
 * which screen is on top, what is stored and what is reported as an error. Most steps tap
 * something and then call expectScreen, which waits for the screen and lets it settle before the
 * next tap. Tests about stored choices play an earlier run first and start a second world on the
 * same folder. For fades, a component placed in the scene compares the opacities of neighbouring
 * frames.
 */
#include "engine/base/Registration.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/services/consent/AgeGate.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/ui/race/UiCanvas_PauseMenu.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/screens/UIPanelAnimatorHelper.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "tests/support/GameWorld.hpp"

#include <cmath>
#include <map>

namespace {

// Starts at 1 for an active object and 0 for an inactive one, then multiplies in the alpha of each
// CanvasGroup from the object up to the root. A part at 0.5 under a parent at 0.5 gives 0.25, and
// one hidden ancestor gives 0.
float opacityOf(const engine::Transform& part) {
  float opacity = part.object().activeInHierarchy();
  for (const engine::Transform* at = &part; at; at = at->parent().get())
    if (const auto group = at->getComponent<engine::CanvasGroup>()) opacity *= group->alpha();
  return opacity;
}

// Looks at all screens, the counters and the tabs as each frame is about to be drawn, and notes what appears or
// vanishes all at once.
class FadeWatch : public engine::Behaviour {
public:
  std::vector<std::string> flashes;

  // Builds this frame's opacities by name and compares them with those of the frame before. A step
  // of more than 0.5 counts as a flash, so 0.2 to 0.8 is noted and 0.2 to 0.6 is not.
  void onLateFrame() override {
    std::map<std::string, float> now;
    now["coins"] = opacityOf(*UIController::instance->transform().find("Counters/Area/Coins"));
    now["tabs"] = opacityOf(NavigationBar::instance->transform());
    // Alphas under parents of the same name are added up. One that leaves at 0.4 while its
    // successor comes at 0.6 counts as 1, so the change between them is no jump.
    for (const auto& content : engine::Scenes::findAll<UIPanelAnimatorHelper>())
      now[content->transform().parent()->name()] += content->getComponent<engine::CanvasGroup>()->alpha();
    // A name that is new in this frame is read from the old map as 0, so a screen that starts at
    // more than half its opacity is noted.
    for (const auto& [screen, alpha] : now)
      if (std::abs(alpha - before[screen]) > 0.5f) flashes.push_back(screen);
    // Names missing from the new map are not met by the loop above. They count only if they were
    // more than half visible when last seen.
    for (const auto& [screen, alpha] : before)
      if (alpha > 0.5f && !now.contains(screen)) flashes.push_back(screen);
    before = std::move(now);
  }

private:
  // Empty until the first frame has been seen, so everything already visible is noted as a flash
  // then. Whoever adds the watch has to clear that first result.
  std::map<std::string, float> before;
};
COMPONENT(FadeWatch, engine::Behaviour);

// Being open is not enough, since a screen may lie below another. The latest panel is only looked
// at once the screen is known to be open.
bool isTop(GUIPANEL screen) {
  return GameWorld::isOpen(screen) && GUIPanels::instance->GetLatestPanel()->panelType == screen;
}

// Waits until it takes presses.
void expectScreen(GameWorld& world, GUIPANEL screen) {
  // The screen is captured by value. A timeout fails the test with the screen's name but does not
  // end it, so later steps still run.
  EXPECT_TRUE(world.until([=] { return isTop(screen); }, 5)) << engine::nameOf(screen);
  world.seconds(0.6f);
}

// The place is looked up once, before the first tap, so the second tap hits the same point even if
// the first has replaced what was there. The object must exist when this is called.
void tapTwice(GameWorld& world, std::string_view name) {
  const engine::Vector2 place = engine::Scenes::findByName(name)->transform().position().xy() + engine::Vector2(30, 0);
  for (int taps = 0; taps < 2; ++taps) world.tap(place);
}

}  // namespace

// The first run answers the question about age and the one about consent, the second starts on the
// same folder. It must reach the menu by itself and still hold both consents.
TEST(Menu, ComesWithoutAQuestionOnceTheAgeIsKnown) {
  const TestFolder folder;
  GameWorld::earlierRun(folder.path, [](GameWorld& world) {
    ASSERT_TRUE(world.until([] { return Main::instance && Main::instance->ageGate; }));
    world.seconds(1);
    world.tap("Slider");
    world.seconds(0.5f);
    tapTwice(world, "Play");
    // The gate must still be there after the double tap. Had the second tap reached the next
    // question, it would be gone before Accept is tapped.
    EXPECT_TRUE(Main::instance->ageGate) << "the second tap has answered the next question";
    world.seconds(0.5f);
    world.tap("Accept");
    EXPECT_TRUE(world.until(GameWorld::inMenu));
  });
  GameWorld world(folder.path);
  // Waits for either outcome, so a question that comes up again ends the wait at once, and the
  // next line then tells which of the two it was.
  EXPECT_TRUE(world.until([] { return GameWorld::inMenu() || (Main::instance && Main::instance->ageGate); }));
  EXPECT_TRUE(GameWorld::inMenu());
  EXPECT_TRUE(MainBase::UserDataInstance()->getIntFlag(IntValueFlag::ConsentGiven_PersonalizedAds));
  EXPECT_TRUE(MainBase::UserDataInstance()->getIntFlag(IntValueFlag::ConsentGiven_Analytics));
}

// Back on the home screen asks whether to quit, and back again withdraws that. On the popup it
// must uncover the settings below and not go straight home.
TEST(Menu, AnswersTheBackKeyOnEachScreen) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  expectScreen(world, GUIPANEL::UiCanvas_Home);
  world.pressBackKey();
  expectScreen(world, GUIPANEL::UiCanvas_QuitMenu);
  world.pressBackKey();
  expectScreen(world, GUIPANEL::UiCanvas_Home);

  world.tap("Gear");
  expectScreen(world, GUIPANEL::UiCanvas_Settings);
  world.tap("Language");
  expectScreen(world, GUIPANEL::UiCanvas_Popup);
  world.pressBackKey();
  expectScreen(world, GUIPANEL::UiCanvas_Settings);
  world.pressBackKey();
  expectScreen(world, GUIPANEL::UiCanvas_Home);
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

TEST(Menu, HomeReplacesEachScreenSoThatOneIsAlwaysOpen) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  // The second value is either the name of a button to tap or the marker "back key", which stands
  // for no object.
  for (const auto& [screen, way] : {std::pair{GUIPANEL::UiCanvas_Settings, "Close"},
           {GUIPANEL::UiCanvas_Settings, "back key"},
           {GUIPANEL::UiCanvas_Shop, "back key"}}) {
    GUIPanels::instance->ShowGUIPanel(screen);
    expectScreen(world, screen);
    // Only what is written while leaving the screen counts. GoogleTest allows one capture of
    // stderr at a time, so each round has to fetch its text before the next begins; expectScreen
    // never returns early from the test, which keeps the two calls paired.
    testing::internal::CaptureStderr();
    // Compared as a string_view, because == on two plain character pointers would compare
    // addresses.
    way == std::string_view("Close") ? world.tap(way) : world.pressBackKey();
    expectScreen(world, GUIPANEL::UiCanvas_Home);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "") << engine::nameOf(screen) << ", " << way;
  }
}

TEST(Menu, ScreensAppearAndVanishWithoutAFlash) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  expectScreen(world, GUIPANEL::UiCanvas_Home);
  const auto watch = engine::SceneObject::create("Watch")->addComponent<FadeWatch>();
  // Lets the watch take its first look, which fills its memory of the frame before. Only then can
  // its notes be cleared for good.
  world.frames();
  watch->flashes.clear();  // the home screen was there before it
  // At 30 frames each step of a fade is twice as large as at 60. A linear fade of 0.06 seconds
  // moves by about 0.28 a frame at 60, but by about 0.56 at 30, which would be noted.
  for (const float framesPerSecond : {60.0f, 30.0f}) {
    world.application.setFixedFrameTime(1 / framesPerSecond);
    for (const char* const control : {"Gear", "Language"}) {
      world.tap(control);
      world.seconds(0.8f);
    }
    // Leaves the two screens opened above in reverse order, first the popup and then the settings.
    for (const GUIPANEL screen : {GUIPANEL::UiCanvas_Settings, GUIPANEL::UiCanvas_Home}) {
      world.pressBackKey();
      expectScreen(world, screen);
    }
    for (const char* const tab : {"Shop", "Skins", "Home"}) {
      world.tap(tab);
      world.seconds(0.8f);
    }
    GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_Shop);
    // Two frames are too few for the shop to finish opening, so the return home has to take over a
    // fade that is half done.
    world.frames(2);
    GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_Home);  // while the shop still opens
    world.seconds(0.8f);
    // The quit question is opened and closed as well, which brings each round back to the home
    // screen where the next one starts.
    world.pressBackKey();
    expectScreen(world, GUIPANEL::UiCanvas_QuitMenu);
    world.pressBackKey();
    expectScreen(world, GUIPANEL::UiCanvas_Home);
  }
  EXPECT_EQ(watch->flashes, std::vector<std::string>());
}

TEST(Menu, TabsTakeNoTouchWhileTheyVanishButAllWhenTheyAreBack) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  expectScreen(world, GUIPANEL::UiCanvas_Home);
  // Remembered as a point, so that the later tap goes to that place whether or not the tab still
  // takes touches.
  const engine::Vector2 shop = engine::Scenes::findByName("Shop")->transform().position().xy();
  // The second round shows that the tabs can vanish again after they have come back.
  for (int time = 0; time < 2; ++time) {
    world.tap("Trophies");
    ASSERT_TRUE(world.until([] { return isTop(GUIPANEL::UiCanvas_VictoryRoad); }, 1));
    world.frames();
    // The bar must still be partly visible at the moment of the tap, or the check below would say
    // nothing about vanishing tabs.
    EXPECT_GT(opacityOf(NavigationBar::instance->transform()), 0);
    world.tap(shop);
    // Had the tap got through, the shop would be on top instead.
    expectScreen(world, GUIPANEL::UiCanvas_VictoryRoad);
    EXPECT_EQ(opacityOf(NavigationBar::instance->transform()), 0);

    world.tap("Go home");
    expectScreen(world, GUIPANEL::UiCanvas_Home);
    EXPECT_EQ(opacityOf(NavigationBar::instance->transform()), 1);
    for (const auto& [tab, screen] : {std::pair{"Shop", GUIPANEL::UiCanvas_Shop}, {"Home", GUIPANEL::UiCanvas_Home}}) {
      world.tap(tab);
      expectScreen(world, screen);
    }
  }
}

TEST(Menu, KeepsWhatIsSetInTheSettings) {
  const TestFolder folder;
  GameWorld::earlierRun(folder.path, [](GameWorld& world) {
    ASSERT_TRUE(world.reachMenu());
    expectScreen(world, GUIPANEL::UiCanvas_Home);
    EXPECT_EQ(GameWorld::text("Play"), "Play");
    world.tap("Gear");
    expectScreen(world, GUIPANEL::UiCanvas_Settings);
    world.tap("Music switch");
    EXPECT_FALSE(DataHandler::instance->isMusicEnabled());
    // Two taps switch the sounds off and on again, so the expected result is the one before both,
    // unlike the music and the notifications, which are tapped once.
    world.tap("Sounds switch");
    world.tap("Sounds switch");
    EXPECT_TRUE(DataHandler::instance->isEffectSoundsEnabled());
    world.tap("Notifications switch");
    EXPECT_FALSE(DataHandler::instance->IsNotificationsEnabled());
    EXPECT_FALSE(MainBase::UserDataInstance()->mustBeSaved()) << "a kill would undo it";

    world.tap("Language");
    expectScreen(world, GUIPANEL::UiCanvas_Popup);
    const auto languages = engine::Scenes::findByName("Languages");
    // Children count from 0, so this is the second language in the list. It is tapped by position,
    // as the entry is found by its place and not by a name.
    world.tap(languages->transform().child(1)->position().xy());
    EXPECT_EQ(GameWorld::text("Terms"), "Nutzungsbedingungen") << "at once, on the screen below";
    world.pressBackKey();
    expectScreen(world, GUIPANEL::UiCanvas_Settings);
    world.tap("Close");
    expectScreen(world, GUIPANEL::UiCanvas_Home);
    EXPECT_EQ(GameWorld::text("Play"), "Spielen");
    EXPECT_EQ(world.errors(), std::vector<std::string>());
  });
  GameWorld world(folder.path);
  ASSERT_TRUE(world.reachMenu());
  // Read from the folder the earlier run has left, so language, music and sounds must all have
  // reached the disk.
  EXPECT_EQ(GameWorld::text("Play"), "Spielen");
  EXPECT_FALSE(DataHandler::instance->isMusicEnabled());
  EXPECT_TRUE(DataHandler::instance->isEffectSoundsEnabled());
}

TEST(Menu, AsksAgainForConsent) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  expectScreen(world, GUIPANEL::UiCanvas_Home);
  world.tap("Gear");
  expectScreen(world, GUIPANEL::UiCanvas_Settings);
  // Accepting comes first, so that the refusal has a stored consent to take back. The flag has to
  // follow each answer.
  for (const bool accept : {true, false}) {
    tapTwice(world, "Ads");
    ASSERT_TRUE(world.until([] { return static_cast<bool>(Main::instance->ageGate); }, 2));
    world.seconds(0.5f);
    world.tap(accept ? "Accept" : "Deny");
    world.frames(2);
    EXPECT_FALSE(Main::instance->ageGate);
    EXPECT_EQ(MainBase::UserDataInstance()->getIntFlag(IntValueFlag::ConsentGiven_PersonalizedAds), accept);
  }
  // Leaving with the back key is tried last, from a state in which consent was refused. It must
  // close the question alone and not the settings with it.
  world.tap("Ads");
  ASSERT_TRUE(world.until([] { return static_cast<bool>(Main::instance->ageGate); }, 2));
  world.seconds(0.5f);
  world.pressBackKey();
  EXPECT_FALSE(Main::instance->ageGate);
  EXPECT_TRUE(isTop(GUIPANEL::UiCanvas_Settings)) << "the back key only leaves the question";
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

TEST(Menu, LeadsIntoARunAndBack) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  expectScreen(world, GUIPANEL::UiCanvas_Home);
  // The second round starts from the menu the first has returned to, so anything left over from a
  // run would show up there.
  for (int run = 0; run < 2; ++run) {
    world.tap("Free run");
    ASSERT_TRUE(world.until([] { return GameWorld::isState(GAMESTATE::Game); }, 10));
    expectScreen(world, GUIPANEL::UiCanvas_GamePlay);
    const float way = Gval::playerTransform->position().z;
    world.seconds(1);
    EXPECT_GT(Gval::playerTransform->position().z, way + 5) << "the runner runs";

    world.tap("Pause");
    expectScreen(world, GUIPANEL::UiCanvas_PauseMenu);
    const float held = Gval::playerTransform->position().z;
    world.seconds(0.5f);
    // Compared exactly, since a paused runner must not move at all.
    EXPECT_EQ(Gval::playerTransform->position().z, held);
    world.tap("Continue");
    world.seconds(2);
    // The menu flag is still set 2 seconds after Continue and must be cleared after 4, so the
    // countdown has to end between these two moments.
    EXPECT_TRUE(UiCanvas_PauseMenu::MenuActive) << "counts down first";
    world.seconds(2);
    EXPECT_FALSE(UiCanvas_PauseMenu::MenuActive);
    EXPECT_GT(Gval::playerTransform->position().z, held);

    // The back key during a run has to pause it just as the button does.
    world.pressBackKey();
    expectScreen(world, GUIPANEL::UiCanvas_PauseMenu);
    world.tap("Give up");
    ASSERT_TRUE(world.until(GameWorld::inMenu, 10));
    expectScreen(world, GUIPANEL::UiCanvas_Home);
  }
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

TEST(Menu, SelectsRacesAndLocksThoseThatNeedMoreLikes) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  expectScreen(world, GUIPANEL::UiCanvas_Home);
  world.tap("Next");
  world.frames(3);
  EXPECT_EQ(RaceModule::Instance()->RaceIndex(), 1);
  // For a locked race the button is expected not to be found at all, rather than to be shown and
  // refuse the tap.
  EXPECT_FALSE(engine::Scenes::findByName("Play")) << "needs more likes";
  world.tap("Previous");
  world.frames(3);
  EXPECT_TRUE(engine::Scenes::findByName("Play"));
}
