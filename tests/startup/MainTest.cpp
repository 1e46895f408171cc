/*
 * Tests how Main moves between menu and level and what it draws for a race. The first tests call
 * loadLevel and loadMenu at fitting and unfitting moments and check the game state, the open panel
 * and the logged errors. Two more fill in the player's skin or the site table and look at the
 * random choices made from them. The last one takes away the objects that error logging might lean
 * on.
 */
#include "game/framework/flow/RuntimeStatistics.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/track/ThemeInfoAsset.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/services/analytics/Analytics.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "tests/support/GameWorld.hpp"

#include <set>

TEST(Main, ShowsTheScreenThatWasAskedForWithTheMenu) {
  struct Case {
    std::string argument;
    GAMESTATE state;
    std::string open;
    std::vector<std::string> errors;
  };
  const std::string invalid = "Invalid override argument on menu loaded. Arg was: ";
  // An argument that cannot be used must log an error and still end at home. The two states word
  // it differently: MenuWithoutHome puts the argument in quotes. 70 is a number but is refused all
  // the same.
  const Case cases[] = {
      {"", GAMESTATE::MainMenu, "UiCanvas_Home", {}},
      {"1", GAMESTATE::MainMenu, "UiCanvas_Home", {}},
      {"abc", GAMESTATE::MainMenu, "UiCanvas_Home", {invalid + "abc"}},
      {"", GAMESTATE::MenuWithoutHome, "UiCanvas_Home", {}},
      {"1", GAMESTATE::MenuWithoutHome, "UiCanvas_Home", {}},
      {"abc", GAMESTATE::MenuWithoutHome, "UiCanvas_Home", {invalid + "'abc'"}},
      {"70", GAMESTATE::MenuWithoutHome, "UiCanvas_Home", {invalid + "'70'"}},
  };
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  for (const Case& wanted : cases) {
    SCOPED_TRACE(wanted.argument + " " + engine::nameOf(wanted.state));
    // Each case starts from a level, so that the menu is really loaded anew with its argument.
    Main::instance->loadLevel();
    ASSERT_TRUE(world.until([] { return GameWorld::isState(GAMESTATE::Game); }));
    // Drops what the way into the level may have logged, as the errors are compared in full below.
    world.forgetErrors();
    Main::instance->loadMenu(wanted.argument, wanted.state);
    ASSERT_TRUE(world.until(GameWorld::inMenu));
    world.frames();  // where nothing was shown home opens
    EXPECT_EQ(GUIPanels::instance->ActivePanelsDebug(), wanted.open);
    EXPECT_EQ(world.errors(), wanted.errors);
  }
}

TEST(Main, EntersALevelFromTheMenuOnlyAndNotBeforeItStands) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  // Pretends that the menu is still being loaded. The level must wait on the loading screen, and
  // 11 seconds are enough for the warning to be logged.
  Main::instance->menuIsLoading = true;
  Main::instance->loadLevel();
  world.seconds(11);
  EXPECT_TRUE(world.logged("menuIsLoading stuck?"));
  EXPECT_TRUE(GameWorld::isState(GAMESTATE::LoadingScreen));
  // The waiting request goes on by itself once the flag is cleared; loadLevel is not called again.
  Main::instance->menuIsLoading = false;
  ASSERT_TRUE(world.until([] { return GameWorld::isState(GAMESTATE::Game); }));

  // From within a level the request is refused with a log line, and the running game is left
  // alone.
  Main::instance->loadLevel();
  EXPECT_TRUE(world.logged("Bad GameState to enter level 4 Game"));
  world.seconds(1);
  EXPECT_TRUE(GameWorld::isState(GAMESTATE::Game)) << "the race goes on";
}

TEST(Main, TurnsBackToTheMenuOnTheWayIntoALevel) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  // Turns back at once, after 18 frames and after 36, to meet the loading at different stages.
  for (const int frames : {0, 18, 36}) {
    Main::instance->loadLevel();
    world.frames(frames);
    Main::instance->loadMenu("", GAMESTATE::MainMenu);
    ASSERT_TRUE(world.until(GameWorld::inMenu));
    // A level that was still on its way would arrive within these seconds and replace the menu.
    world.seconds(2);
    EXPECT_TRUE(GameWorld::inMenu());
    EXPECT_EQ(GUIPanels::instance->ActivePanelsDebug(), "UiCanvas_Home");
  }
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

TEST(Main, GivesOpponentsSkinsOfTheirOwn) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  // Colour 04 has index 4, the one that must not be given to an opponent.
  PlayerProgressModule::instance()->skinsProgress->value.equipped = SkinID::Mabbet_Colour04_;
  constexpr std::int32_t own = 4, others = 10;
  // Skins repeat only when the ten others run out: 3 opponents get 3 different ones, while 14 get
  // 14 entries with 10 different values.
  for (const std::int32_t amount : {0, 3, others, 14}) {
    Main::instance->GenerateSkinIndex(amount);
    const std::vector<std::int32_t>& skins = Main::instance->skinIndexes;
    const std::set<std::int32_t> different(skins.begin(), skins.end());
    EXPECT_EQ(std::ssize(skins), amount);
    EXPECT_EQ(std::ssize(different), std::min(amount, others));
    EXPECT_FALSE(different.contains(own));
  }
}

TEST(Main, DrawsAStartingSiteThatTheModeAllows) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  auto& sites = ResLoad::instance->themeInfoAsset->SiteInfos;
  // Clears the modes of every site, so that the ones allowed below are the only candidates.
  for (auto& site : sites) site.SiteGameModes = SiteGameModeFlags::None;
  EXPECT_EQ(Main::instance->GetRandomStartingSite(-1), Site::Brinmoville_Streets) << "there is none";

  const auto allow = [&](Site site, SiteGameModeFlags mode) { sites[engine::toInt(site)].SiteGameModes = mode; };
  // This site has the mode but is missing from the expected draws: it must not be a starting site.
  allow(Site::Brinmoville_SpiderLair, SiteGameModeFlags::BasicRun);
  allow(Site::Highway_Airport, SiteGameModeFlags::BasicRun);
  allow(Site::Candy_Greybox, SiteGameModeFlags::BasicRun);
  allow(Site::Mexico_Greybox, SiteGameModeFlags::Multiplayer);
  // Collects the results of 100 draws, so that with two candidates it is next to impossible to
  // miss one.
  const auto drawn = [](std::int32_t allowed) {
    std::set<Site> sites;
    for (int i = 0; i < 100; ++i) sites.insert(Main::instance->GetRandomStartingSite(allowed));
    return sites;
  };
  Main::instance->RuntimeStatisticsValues->SetPlayMode(PLAYMODE::free_run);
  // The argument is a mask with one bit for each site, and -1 has all bits set. In a free run a
  // site needs both its bit and BasicRun.
  EXPECT_EQ(drawn(-1), (std::set{Site::Highway_Airport, Site::Candy_Greybox}));
  EXPECT_EQ(drawn(1 << engine::toInt(Site::Candy_Greybox)), std::set{Site::Candy_Greybox});
  Main::instance->RuntimeStatisticsValues->SetPlayMode(PLAYMODE::multiplayer);
  // In multiplayer the mask does not shut out a site with the Multiplayer mode: Mexico_Greybox is
  // drawn without its bit, beside Candy_Greybox, which has its bit but only BasicRun.
  EXPECT_EQ(drawn(1 << engine::toInt(Site::Candy_Greybox)), (std::set{Site::Candy_Greybox, Site::Mexico_Greybox}));
}

TEST(Main, TakesErrorsBeforeTheOthersStand) {
  GameWorld world;
  world.frames();
  // Destroyed at once and not at the end of the frame, so the error below finds neither of them.
  engine::destroyNow(&DataHandler::instance->object());
  engine::destroyNow(&Analytics::Instance->object());
  EXPECT_NO_THROW(Log::WriteError("early"));
  EXPECT_TRUE(world.logged("early"));
}
