/*
 * Checks when the loading screen covers the picture and when it lets go, mainly by reading the
 * opacity of its curtain. One test follows fades that interrupt each other, one the change from
 * the title picture to the menu, and one the report about a spinner that stays too long. Time
 * passes through the world's frames, so the expected opacities follow from the seconds that were
 * run.
 */
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Image.hpp"
#include "game/ui/screens/LoadingScreen.hpp"
#include "tests/support/GameWorld.hpp"

using engine::Color;

namespace {

float darkness() {
  return LoadingScreen::instance->transform().find("Curtain/Image")->getComponent<engine::Image>()->color().a;
}

}  // namespace

TEST(LoadingScreen, FadesFromWhatIsSeenNow) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  LoadingScreen& screen = *LoadingScreen::instance;
  // The fade that reveals the menu must be over, or the first measured fade would not begin at
  // transparent.
  ASSERT_TRUE(world.until([&] { return !screen.LoadingScreenVisible(); }, 1));

  screen.LerpScreenDarkenTransparentToBlack(1, false);
  EXPECT_TRUE(screen.LoadingScreenVisible());
  EXPECT_FALSE(MainBase::ReadyToActivateScene());
  world.seconds(0.5f);
  EXPECT_NEAR(darkness(), 0.5f, 0.03f);
  // The fade starts at the present 0.5 and keeps the pace of a full one: a quarter of a second
  // later 0.25 is left, where a start from black would give 0.75. It is over after half a second,
  // before the 0.55 checked below.
  screen.LerpScreenDarkenBlackToTransparent(1, true);
  world.seconds(0.25f);
  EXPECT_NEAR(darkness(), 0.25f, 0.03f) << "without a jump";
  world.seconds(0.3f);
  EXPECT_FALSE(screen.LoadingScreenVisible());

  // No time at all, as a server may set it: the channels that stay the same must not hold it up.
  screen.LerpScreenDarkenTransparentToBlack(0, false);
  world.frames(2);
  EXPECT_EQ(darkness(), 1);
  EXPECT_TRUE(MainBase::ReadyToActivateScene());

  // One skip swallows the next fade to transparent, so the screen stays black; the fade after that
  // works again.
  screen.AddLerpScreenDarkenToTransparentSkips(1);
  screen.LerpScreenDarkenBlackToTransparent(0.1f, true);
  world.seconds(0.5f);
  EXPECT_EQ(darkness(), 1) << "skipped";
  screen.LerpScreenDarkenBlackToTransparent(0.1f, true);
  world.seconds(0.5f);
  EXPECT_FALSE(screen.LoadingScreenVisible());
}

TEST(LoadingScreen, CoversTheTitlePictureBeforeThatVanishesAndThenShowsTheMenu) {
  GameWorld world;
  world.frames();
  const auto title = engine::Scenes::findByName("Splash");
  const auto curtain = LoadingScreen::instance->transform().find("Curtain");
  // The curtain must be sorted above the title, or the picture would vanish in plain sight.
  EXPECT_LT(
      title->getComponent<engine::Canvas>()->sortingOrder(), curtain->getComponent<engine::Canvas>()->sortingOrder());
  // An impatient finger hits what the picture still hides.
  const auto tapUnseenButton = [&] {
    if (!Main::instance->ageGate && GameWorld::isSeen("Play")) world.tap("Play");
  };
  ASSERT_TRUE(world.until([&] {
    GameWorld::answerAgeGate();
    if (title) tapUnseenButton();
    return !title;
  }));
  EXPECT_TRUE(LoadingScreen::instance->LoadingScreenVisible());
  // Checked right after the title is gone: the curtain must still be dark enough to hide the
  // change.
  EXPECT_GT(darkness(), 0.7f);
  tapUnseenButton();
  EXPECT_TRUE(world.until([] { return !LoadingScreen::instance->LoadingScreenVisible(); }, 0.5f));
  EXPECT_TRUE(GameWorld::inMenu() && GameWorld::isOpen(GUIPANEL::UiCanvas_Home));
}

TEST(LoadingScreen, ReportsALongSpinnerOnceForEachShowing) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  for (std::size_t showing = 1; showing <= 2; ++showing) {
    LoadingScreen::instance->SetTransparentLoadingScreenVisible(true, LoadingScreenReason::SuperHeroWaitJob);
    world.seconds(4.5f);
    EXPECT_EQ(world.errors().size(), showing - 1);
    // The report is due somewhere between 4.5 and 24.5 seconds, and the rest of the wait must not
    // add another. Hiding the spinner arms it again, so the count goes from 0 to 1 and then from 1
    // to 2.
    world.seconds(20);
    EXPECT_EQ(world.errors().size(), showing);
    LoadingScreen::instance->SetTransparentLoadingScreenVisible(false, LoadingScreenReason::None);
  }
  EXPECT_TRUE(world.logged("Long loading screen SuperHeroWaitJob ChangeSite 0"));
}
