// Skins, events, shop and name, as a player's fingers meet them.

#include "engine/ui/Controls.hpp"
#include "engine/ui/DeviceInput.hpp"
#include "engine/ui/Image.hpp"
#include "game/framework/config/FeatureOnOff.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/progress/EventsGameModule.hpp"
#include "game/meta/progress/PlayerProgressModule.hpp"
#include "game/meta/progress/RaceModule.hpp"
#include "game/meta/screens/home/NavigationBar.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "game/ui/events/InputListener.hpp"
#include "game/util/gameplay/Gval.hpp"
#include "tests/support/MenuWorld.hpp"

namespace {

// Waits a little more than a second, because the shop accepts just one press a second and a tap
// that follows sooner could be ignored.
void tapAndWait(GameWorld& world, std::string_view control) {
  world.tap(control);
  world.seconds(1.1f);
}

// Lists the open panels as text. A comparison with a single name therefore also shows that no
// other panel was left open.
std::string openScreens() { return GUIPanels::instance->ActivePanelsDebug(); }
Character heroLook() { return Gval::playerTransform->getComponent<MainCharacterController>()->currentCharacter; }
std::int32_t ownedLikes() { return PlayerProgressModule::instance()->resources->value.Likes(); }
// Cuts off the one character in front of the number. The text must go on with digits, as stoi
// throws otherwise.
std::int32_t offeredLikes() { return std::stoi(MenuWorld::text("Item", "Likes/Count").substr(1)); }

bool reachesTheStartLine(GameWorld& world) {
  // The controller may not exist while the level is still loading, so the pointer is tested before
  // it is asked.
  return world.until([] { return LevelController::instance && LevelController::instance->InitializeDone(); });
}

void typeName(GameWorld& world, std::string_view name) {
  world.tap("Name field");
  // Deletes 12 characters, as many as a name can have, so whatever was in the field is gone. Each
  // key gets a frame for going down and one for coming up, which makes them separate presses.
  for (int i = 0; i < 12; ++i)
    for (const bool down : {true, false}) {
      engine::device::addKey(engine::Key::Backspace, down);
      world.frames();
    }
  engine::device::addText(name);
  world.frames();
}

}  // namespace

TEST(Skins, TheHeroWearsTheTappedOneInMenuAndRaceAndAfterARestart) {
  const TestFolder folder;
  // Goes into a race and back to the menu and checks the skin in both. A failed ASSERT leaves only
  // this lambda.
  const auto race = [](GameWorld& world) {
    MainBase::UserDataInstance()->setInt(IntValues::FarthestGuide_Seen, 2);
    world.tap("Play");
    ASSERT_TRUE(reachesTheStartLine(world));
    EXPECT_EQ(heroLook(), Character::Mabbet_Colour03_);
    Main::instance->loadMenu("", GAMESTATE::MainMenu);
    ASSERT_TRUE(world.until(GameWorld::inMenu));
    world.seconds(1);
    EXPECT_EQ(heroLook(), Character::Mabbet_Colour03_);
    EXPECT_EQ(world.errors(), std::vector<std::string>());
  };
  // The first game ends before the second one opens the same folder, so what the second shows
  // comes from the disk.
  GameWorld::earlierRun(
      folder.path,
      [&](GameWorld& world) {
        ASSERT_TRUE(world.reachMenu());
        world.seconds(1);
        PlayerProgressModule::instance()->skinsProgress->value.Give(SkinID::Mabbet_Colour03_);
        tapAndWait(world, "Skins");
        EXPECT_EQ(MenuWorld::text("UiCanvas_Skins", "Content/Skin name"), "Courier");

        // This skin is not owned: the tap may only explain where to get it, and the hero must look
        // as before.
        tapAndWait(world, "Mabbet_Colour04_");
        EXPECT_EQ(MenuWorld::text("UiCanvas_SkinObtainBy", "Content/Window/Header"), "Buzz");
        EXPECT_TRUE(MenuWorld::isSeen("To the road") && !MenuWorld::isSeen("To the shop"));
        tapAndWait(world, "Close");
        EXPECT_EQ(heroLook(), Character::Mabbet);

        tapAndWait(world, "Mabbet_Colour03_");
        EXPECT_EQ(MenuWorld::text("UiCanvas_Skins", "Content/Skin name"), "Dino");
        EXPECT_EQ(heroLook(), Character::Mabbet_Colour03_);
        tapAndWait(world, "Home");
        race(world);
        // The second time the race starts from a menu that was itself reached from a race.
        race(world);
      },
      MenuWorld::prepare);
  MenuWorld world(folder.path);
  // Checked before anything is tapped, so the saved skin has to be on the hero from the start.
  EXPECT_EQ(heroLook(), Character::Mabbet_Colour03_);
  race(world);
}

TEST(Skins, DraggingTurnsTheHeroUntilHeIsLetGo) {
  MenuWorld world;
  tapAndWait(world, "Skins");
  engine::Transform& hero = *Gval::playerTransform;
  // Turns the hero's parent, so that mixing up local and world angles would show as a jump.
  hero.parent()->setEulerAngles({0, 40, 0});
  const engine::Vector3 rest = hero.forward();
  // The distance between two unit vectors: 0 means not turned, 2 means turned round. The 0.5
  // demanded below is about 29 degrees.
  const auto turned = [&] { return engine::distance(hero.forward(), rest); };
  const auto drag = [&] {
    // Five touches, from 200 to 300. The finger stays down, as no Ended is sent; each caller
    // decides how the drag finishes.
    for (float x = 200; x <= 300; x += 25) {
      world.application.plantTouch({x == 200 ? engine::TouchPhase::Began : engine::TouchPhase::Moved, {x, 700}});
      world.frames();
    }
  };
  drag();
  const float held = turned();
  EXPECT_GT(held, 0.5f);
  world.application.plantTouch({engine::TouchPhase::Ended, {300, 700}});
  world.frames(2);
  // Shortly after letting go he must be close to where he was held and then turn back gradually,
  // within half a second.
  EXPECT_NEAR(turned(), held, 0.1f) << "no jump, although his place is turned";
  world.seconds(0.5f);
  EXPECT_NEAR(turned(), 0, 1e-4);

  drag();
  // Leaves the screen with the finger still down, which has to put him back as well.
  world.reopenHome();
  EXPECT_NEAR(turned(), 0, 1e-4);
}

TEST(Events, KeepTheirTimeAndProgressWhileTheScreenHidesThem) {
  MenuWorld world;
  tapAndWait(world, "Events");
  EXPECT_EQ(NavigationBar::type, NavigationBarButtonType::Events);
  const auto timeOf = [](std::string_view event) { return MenuWorld::text(event, "Band/Time/Text"); };
  EXPECT_EQ(MenuWorld::text("Daily", "Band/Title"), "Rooftop Relay");
  EXPECT_EQ(timeOf("Daily"), "14h 0m");
  EXPECT_EQ(timeOf("Special"), "0m 0s") << "it was never started";
  EXPECT_FALSE(MenuWorld::isSeen("Time")) << "while nobody can play them";
  world.tap("Enter");
  EXPECT_EQ(MenuWorld::text("ShortMessages", "Message 2"), "Coming soon!");

  PlayerProgress::EventPlayerValues& progress = EventsGameModule::Instance()->progress->value;
  progress.StartEventRaceProgress("EVENT_1");
  // Race ids start at 0, so 1 is the second of three races and is shown as "2/3".
  progress.races.front().raceID = 1;
  // 13 and a half hours of the 14 that are left, so 30 minutes remain.
  MenuWorld::pass(13 * 3600 + 1800);
  world.frames();
  EXPECT_EQ(timeOf("Daily"), "30m 0s");
  // One second past the end, which brings the next daily event.
  MenuWorld::pass(1801);
  world.frames();
  EXPECT_EQ(MenuWorld::text("Daily", "Band/Title"), "Morning Dash");
  // By now 14 hours and 1 second have passed. Of seven days that leaves 6 days, 9 hours, 59
  // minutes and 59 seconds, and the text drops the smaller units.
  EXPECT_EQ(timeOf("Special"), "6d 9h");
  EXPECT_EQ(MenuWorld::text("Special", "Race"), "2/3");
  std::string marks;
  // Writes the rewards as one string: x for done, > for the next one, - for those after it.
  for (const engine::Transform* cell : engine::Scenes::findByName("Special")->transform().find("Rewards")->children())
    marks += cell->find("Done")->object().activeSelf()                      ? 'x'
             : cell->find("Next")->getComponent<engine::Image>()->enabled() ? '>'
                                                                            : '-';
  EXPECT_EQ(marks, "x>-");
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

TEST(Shop, GivesItsGiftAfterAnHourAndOnlyOnce) {
  const TestFolder folder;
  // It is killed in the frame after the claim.
  GameWorld::earlierRun(
      folder.path,
      [](GameWorld& world) {
        ASSERT_TRUE(world.reachMenu());
        world.seconds(1);
        tapAndWait(world, "Shop");
        EXPECT_EQ(MenuWorld::text("Item", "Time/Text"), "Opens in 1h ");
        MenuWorld::pass(3599);
        // Gives the screen time to refresh its text; the countdown itself moves only through
        // pass().
        world.seconds(1.1f);
        EXPECT_EQ(MenuWorld::text("Item", "Time/Text"), "Opens in 1s");
        MenuWorld::pass(1);
        world.seconds(1.1f);
        EXPECT_EQ(MenuWorld::text("Item", "Claim/Text"), "Claim");
        const std::int32_t gift = offeredLikes();
        world.tap("Claim");
        EXPECT_EQ(ownedLikes(), gift);
        EXPECT_EQ(MenuWorld::text("TopBar", "Counters/Area/Likes/Text"), std::to_string(gift));
        // Ends the process without destructors or exit handlers, so only what the claim itself has
        // stored survives. The exit code carries a failed check over to the outer process.
        std::_Exit(testing::Test::HasFailure());
      },
      MenuWorld::prepare);

  MenuWorld world(folder.path);
  // Both games start their clocks at the same time. The gift was taken after 3600 seconds, so 600
  // of the new hour have passed and 50 minutes are left.
  MenuWorld::pass(3600 + 600);
  const auto& gifts = ResLoad::instance->GeneralConfigs->shop.PossibleFreeItems;
  // What the first game earned must still be there and match one of the possible gifts.
  EXPECT_TRUE(std::ranges::any_of(gifts, [](const auto& gift) { return gift.itemValues[0].Amount == ownedLikes(); }));
  tapAndWait(world, "Shop");
  EXPECT_EQ(MenuWorld::text("Item", "Time/Text"), "Opens in 50m");

  // The last claim now lies almost a day in the future. The wait must be limited to one hour and
  // not grow to more than 24.
  MenuWorld::pass(-86'400);
  tapAndWait(world, "Home");
  tapAndWait(world, "Shop");
  EXPECT_EQ(MenuWorld::text("Item", "Time/Text"), "Opens in 1h ") << "a clock that was set back";
  tapAndWait(world, "Events");
  EXPECT_EQ(openScreens(), "UiCanvas_Events");
  tapAndWait(world, "Shop");
  world.pressBackKey();
  world.seconds(1);
  EXPECT_EQ(openScreens(), "UiCanvas_Home");
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}

TEST(Shop, KeepsAGiftThatCannotBeStored) {
  const TestFolder folder;
  // A directory with this name blocks the file that a save writes. It is created just before the
  // claim, so the saves before it still work.
  const auto obstacle = folder.path / "preferences.json.new";
  GameWorld::earlierRun(
      folder.path,
      [&](GameWorld& world) {
        ASSERT_TRUE(world.reachMenu());
        world.seconds(1);
        tapAndWait(world, "Shop");
        MenuWorld::pass(3600);
        world.seconds(1.1f);
        std::filesystem::create_directory(obstacle);
        world.tap("Claim");
      },
      MenuWorld::prepare);
  std::filesystem::remove(obstacle);

  MenuWorld world(folder.path);
  MenuWorld::pass(3600);
  // The gift was neither paid nor counted as taken: there are no likes, and it can be claimed
  // again.
  EXPECT_EQ(ownedLikes(), 0);
  tapAndWait(world, "Shop");
  EXPECT_EQ(MenuWorld::text("Item", "Claim/Text"), "Claim");
}

TEST(Shop, GivesItsGiftAtOnceForAVideoOrWhereThereAreNoAdverts) {
  MenuWorld world;
  tapAndWait(world, "Shop");
  const auto button = engine::Scenes::findByName("Claim")->getComponent<InputListener>();
  // The button becomes usable only when a video is ready.
  ASSERT_TRUE(world.until([&] { return button->enabled(); }));
  EXPECT_EQ(MenuWorld::text("Item", "Claim/Text"), "Open now");
  // Read before the tap, because the shop offers another gift afterwards.
  std::int32_t expected = offeredLikes();
  tapAndWait(world, "Claim");
  EXPECT_EQ(ownedLikes(), 0) << "while the video runs";
  world.seconds(7);
  EXPECT_EQ(ownedLikes(), expected);
  EXPECT_FALSE(button->enabled()) << "until the next video is allowed";
  tapAndWait(world, "Claim");
  EXPECT_EQ(ownedLikes(), expected);

  // Without adverts the gift needs neither a video nor the hour's wait.
  Settings::instance->features()->showAdsEnabled = false;
  world.seconds(1.1f);
  expected += offeredLikes();
  world.tap("Claim");
  world.tap("Claim");
  EXPECT_EQ(ownedLikes(), expected) << "one press a second";
  EXPECT_EQ(world.errors(), std::vector<std::string>());

  // The server takes the list away while the shop is open.
  world.seconds(1.1f);
  ResLoad::instance->GeneralConfigs->shop.PossibleFreeItems.clear();
  tapAndWait(world, "Claim");
  EXPECT_EQ(ownedLikes(), expected);
  EXPECT_TRUE(world.logged("Invalid item values for free shop item: "));
  EXPECT_EQ(MainBase::UserDataInstance()->getInt(IntValues::Shop_FreeItemIndex), -1);
}

TEST(Shop, SaysWhatLikesAreForWhileARaceIsClosed) {
  MenuWorld world;
  Settings::instance->features()->showAdsEnabled = false;
  const RaceModule& races = *RaceModule::Instance();
  const std::int32_t opensLast = races.GetRace(races.RacesCount() - 1).likesRequirement;
  // One like below what the last race asks for, so that any gift is enough to open it and make the
  // note disappear.
  PlayerProgressModule::instance()->resources->value.Set("LIKE", opensLast - 1);
  tapAndWait(world, "Shop");
  const engine::Label& note = *engine::Scenes::findByName("Note")->getComponent<engine::Label>();
  const auto saysIt = [&] { return note.text().find("Likes unlock new races.") != std::string::npos; };
  EXPECT_TRUE(saysIt());
  world.tap("Claim");
  EXPECT_GE(ownedLikes(), opensLast);
  EXPECT_FALSE(saysIt());
}

TEST(Name, IsTypedInTheSettingsOrBeforeARace) {
  const TestFolder folder;
  const auto savedName = [] { return PlayerProgressModule::instance()->customization->value.DisplayName(); };
  GameWorld::earlierRun(
      folder.path,
      [&](GameWorld& world) {
        ASSERT_TRUE(world.reachMenu());
        world.seconds(1);
        tapAndWait(world, "Gear");
        typeName(world, "Grace");
        tapAndWait(world, "Close");
        EXPECT_EQ(savedName(), "Grace");
        tapAndWait(world, "Gear");
        // The settings are not closed this time, so the name must be stored while it is typed. It
        // is cut after 12 characters, not bytes: the second game finds "Jörg the ver".
        typeName(world, "Jörg the very fast");
      },  // the program ends meanwhile
      MenuWorld::prepare);

  MenuWorld world(folder.path);
  MainBase::UserDataInstance()->setInt(IntValues::FarthestGuide_Seen, 2);
  GUIPanels::instance->ShowGUIPanel(GUIPANEL::UiCanvas_PlayerNameSetter);
  world.seconds(1);
  for (const char* const blank : {"", "   "}) {
    typeName(world, blank);
    // A tap outside the field ends the typing, and the old name has to come back.
    world.tap("Header");
    EXPECT_EQ(MenuWorld::text("Name field", "Text"), "Jörg the ver") << "an empty one is refused";
  }
  PlayerProgressModule::instance()->customization->value.SetDisplayName(" ");
  EXPECT_EQ(savedName(), "PLAYER") << "earlier versions took blank names";
  typeName(world, "Ada");
  // Has to do both: save the name and start the race.
  world.tap("Race under this name");
  EXPECT_EQ(savedName(), "Ada");
  EXPECT_TRUE(reachesTheStartLine(world));
  EXPECT_EQ(world.errors(), std::vector<std::string>());
}
