/*
 * Breaks the content, the database or the loading of a running game, and checks the dialog, the
 * log and what is left of the player's progress. Tests about stored data start the game several
 * times on one folder: earlier starts run in child processes through earlierRun, and files are the
 * only thing they hand on. Tests about slow loading stay in one process and hold back the load
 * queue or a scene, then release it and expect the game to go on.
 */
#include "engine/base/Files.hpp"
#include "engine/content/ArchiveFile.hpp"
#include "game/framework/resources/ResLoadBase.hpp"
#include "game/persistence/save/DataHandler.hpp"
#include "tests/support/GameWorld.hpp"
#include "tests/support/PlayedGame.hpp"
#include "tests/support/ProgramFolder.hpp"

namespace fs = std::filesystem;

namespace {

// These four are compared with the whole text of the dialog, so a changed word in the game has to
// be changed here, too.
constexpr auto somethingWrong = "Something went wrong. Please restart your game";
constexpr auto noSpace = "Something went wrong. Please restart your game and ensure enough free disk space";
constexpr auto progressLost = "Your saved progress was damaged and could not be recovered. Please restart your game";
constexpr auto takesLonger = "Something is taking longer than usual. Please wait or restart your game";

// Flips the lowest bit of the middle byte and keeps the size: in a file of 1001 bytes, that is the
// byte at 500. The file must exist and must not be empty.
void damage(const fs::path& file) {
  auto bytes = *engine::readFile(file);
  bytes[bytes.size() / 2] ^= 1;
  engine::replaceFile(file, bytes);
}

// Exchanges one file of an archive, or leaves it out.
void replaceEntry(const fs::path& archive, std::string_view path, std::optional<std::string_view> text) {
  const engine::ArchiveFile file(archive);
  // The other entries are copied in their order and the prefix is kept, so the result differs in
  // this one entry only. A path that the archive does not have changes nothing.
  std::vector<engine::ArchiveFile::Source> sources;
  for (const auto& entry : file.entries()) {
    if (entry.path != path)
      sources.push_back({entry.path, file.read(entry)});
    else if (text)
      sources.push_back({entry.path, {text->begin(), text->end()}});
  }
  engine::replaceFile(archive, engine::ArchiveFile::pack(file.prefix(), std::move(sources)));
}

struct Trouble {
  const char* name;
  // A plain function pointer, so the lambdas in the table cannot capture anything; they get both
  // folders as arguments.
  void (*make)(const fs::path& content, const fs::path& data);
  std::string dialog;
  std::string error;  // a part of what is logged; empty: nothing
};
// GoogleTest finds this by argument-dependent lookup, so it has to stay in the namespace of
// Trouble.
void PrintTo(const Trouble& trouble, std::ostream* out) { *out << trouble.name; }

class StartTrouble : public testing::TestWithParam<Trouble> {};

constexpr std::int32_t likes = 77;

// There is no explicit save here: the value has to reach the disk through the game itself and the
// quit at the end of earlierRun. A failed ASSERT leaves only this function, not the test that
// calls it.
void storeLikes(GameWorld& world) {
  ASSERT_TRUE(world.reachMenu());
  DataHandler::instance->userData->setInt(IntValues::Likes, likes);
}

void expectLikes(GameWorld& world) {
  ASSERT_TRUE(world.reachMenu());
  EXPECT_EQ(DataHandler::instance->userData->getInt(IntValues::Likes), likes);
}

// Whose loads never end, until they may.
class StuckQueue : public AsyncLoadQueue {
public:
  // Takes over the state of the queue that it replaces, so the original must still exist at this
  // point.
  explicit StuckQueue(const AsyncLoadQueue& queue) : AsyncLoadQueue(queue) {}
  bool stuck = true;

protected:
  // Asked again for each load, so setting `stuck` to false lets the waiting loads end as usual.
  bool requestDone(const AsyncLoad& load) const override { return !stuck && AsyncLoadQueue::requestDone(load); }
};

}  // namespace

TEST_P(StartTrouble, IsShownAndNothingStoredIsLost) {
  const TestFolder data, content;
  // A copy, because the troubles delete and change files in it.
  fs::copy(contentFolder(), content.path / "content", fs::copy_options::recursive);
  GameWorld::earlierRun(data.path, storeLikes);
  const auto useContent = [&](engine::ApplicationSettings& settings) {
    settings.contentFolder = content.path / "content";
  };
  // The second start. The adjusting function runs in the child process before the application is
  // created, so the game meets the damage from its first frame. The damage stays in the copied
  // folder.
  GameWorld::earlierRun(
      data.path,
      [](GameWorld& world) {
        world.until([] { return Main::instance && !GameWorld::shownError().empty(); });
        // Time enough for the start to go on wrongly or for another dialog to replace the first.
        world.seconds(20);
        EXPECT_EQ(GameWorld::shownError(), GetParam().dialog);
        EXPECT_TRUE(Loading::instance) << "the start does not go on";
        // Without an expected error, the log is not checked.
        EXPECT_TRUE(GetParam().error.empty() || world.logged(GetParam().error));
        world.tap("Quit");
        EXPECT_TRUE(world.application.isQuitting());
      },
      [&](engine::ApplicationSettings& settings) {
        useContent(settings);
        GetParam().make(content.path / "content", data.path);
      });

  // The third start uses the shipped content again with the same data folder, so the likes must
  // have survived the failed start.
  GameWorld world(data.path);
  expectLikes(world);
}

// The last argument makes the case name part of the test name, as in
// IsShownAndNothingStoredIsLost/NoManifest. GoogleTest needs these names to be unique and made of
// letters and digits.
INSTANTIATE_TEST_SUITE_P(,
    StartTrouble,
    testing::Values(Trouble{"NoManifest",
                        [](const fs::path& content, const fs::path&) { fs::remove(content / "content"); },
                        noSpace,
                        "Could not load asset bundle "},
        Trouble{"NoResources",
            [](const fs::path& content, const fs::path&) { fs::remove(content / "bundleresources"); },
            noSpace,
            "Failed to load assetBundle bundleresources"},
        Trouble{"DamagedScenes",
            [](const fs::path& content, const fs::path&) { damage(content / "bundlescenes"); },
            noSpace,
            "Failed to load assetBundle bundlescenes"},
        Trouble{"NoTranslations",
            [](const fs::path& content, const fs::path&) {
              replaceEntry(content / "builtin", "translations.txt", std::nullopt);
            },
            somethingWrong,
            ""},
        Trouble{"DamagedTranslations",
            [](const fs::path& content, const fs::path&) {
              replaceEntry(content / "builtin", "translations.txt", "nonsense");
            },
            somethingWrong,
            "Load translation exception "}),
    [](const auto& info) { return info.param.name; });

TEST(Trouble, ADatabaseThatCannotBeOpenedIsLeftAlone) {
  const TestFolder data;
  const fs::path file = data.path / "db.sqlite", aside = data.path / "aside";
  GameWorld::earlierRun(data.path, storeLikes);
  fs::rename(file, aside);
  // A folder of the same name cannot be opened as a database, while the real file waits unharmed
  // beside it.
  fs::create_directory(file);
  GameWorld::earlierRun(data.path, [](GameWorld& world) {
    EXPECT_TRUE(world.until([] { return Main::instance && !GameWorld::shownError().empty(); }));
    EXPECT_EQ(GameWorld::shownError(), noSpace);
    EXPECT_TRUE(world.logged("error opening"));
  });
  // Removes only an empty folder and throws otherwise, so it also shows that the game has put
  // nothing there.
  fs::remove(file);
  fs::rename(aside, file);
  GameWorld world(data.path);
  expectLikes(world);
}

TEST(Trouble, ALossInTheDatabaseIsShownOnceAndOnlyIfThereIsOne) {
  // Flips one bit `at` bytes after the first place where `found` occurs; the text has to occur in
  // the file. For "Version3" and 2, the r becomes an s, which gives "Vession3".
  const auto change = [](std::string_view found, std::size_t at) {
    return [=](std::string& bytes) { bytes.at(bytes.find(found) + at) ^= 1; };
  };
  const auto destroy = [](std::string& bytes) { bytes.assign(bytes.size(), 'x'); };
  // The length is given because the text contains zero bytes, at which the constructor without a
  // length would stop.
  constexpr std::string_view beginningOfSave("\0\0\x01\xae\0\0\0\x01", 8);
  const struct {
    const char* name;
    std::function<void(std::string& bytes)> damage;
    bool isNewPlayer, isLost;
  } cases[] = {
      {"no database any more", destroy, false, true},
      {"the same for a new player", destroy, true, false},
      {"a value of the save data", change(beginningOfSave, 99), false, true},
      {"the name of the version", change("Version3", 2), false, false},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    const TestFolder data;
    // A new player stops at the age gate, so that there is no progress to lose; the others store
    // their likes.
    GameWorld::earlierRun(data.path, [&](GameWorld& world) {
      if (c.isNewPlayer)
        ASSERT_TRUE(world.until([] { return Main::instance && Main::instance->ageGate; }));
      else
        storeLikes(world);
    });
    const auto whole = *engine::readFile(data.path / "db.sqlite");
    std::string bytes(whole.begin(), whole.end());
    c.damage(bytes);
    engine::replaceFile(data.path / "db.sqlite", bytes);
    // The second start works on what the first one left behind. Nobody answers the gate after a
    // loss, so it appears both times, but the dialog must not.
    for (const bool isFirst : {true, false})
      GameWorld::earlierRun(data.path, [&](GameWorld& world) {
        const bool asksForAge = c.isNewPlayer || c.isLost;
        // Where no gate is expected, this runs for the whole ten seconds of game time before it
        // returns false.
        EXPECT_EQ(world.until([] { return Main::instance && Main::instance->ageGate; }, 10), asksForAge);
        EXPECT_EQ(GameWorld::shownError(), isFirst && c.isLost ? progressLost : "");
        if (!asksForAge) expectLikes(world);
      });
  }
}

TEST(Trouble, ALoadThatDoesNotEndIsWaitedFor) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  auto* const queue = new StuckQueue(*ResLoadBase::asyncLoadQueue);
  // The new queue is in place before the old one is deleted, so the global pointer never dangles.
  delete std::exchange(ResLoadBase::asyncLoadQueue, queue);
  // The one load that stays open. It is the 1 in both counts of the message expected below, and it
  // blocks the loading scene.
  ResLoadBase::LoadBundleAssetAsync<engine::AssetObject>("XFiles/Features", ".asset");
  world.seconds(1);

  Main::instance->loadLevel();
  world.seconds(20);
  EXPECT_TRUE(world.logged("AsyncLoad stuck "));
  EXPECT_TRUE(world.logged("LoadScene 'LoadingScreen' blocked by asset loads. listLoadsCount 1 ongoingCount 1"));
  EXPECT_EQ(GameWorld::shownError(), takesLonger);
  queue->stuck = false;
  EXPECT_TRUE(world.until([] { return GameWorld::isState(GAMESTATE::Game); }));
  EXPECT_EQ(GameWorld::shownError(), "");
}

TEST(Trouble, APauseMayEndOrBeginBelowTheDialogForASlowLoad) {
  PlayedGame game;
  ASSERT_TRUE(game.startRace());
  game.seconds(2);
  auto* const queue = new StuckQueue(*ResLoadBase::asyncLoadQueue);
  delete std::exchange(ResLoadBase::asyncLoadQueue, queue);
  // The order matters: the first pass leaves the race running, which the second one needs to begin
  // a pause. Both times the back key is pressed while the dialog is open.
  for (const bool pauseEnds : {true, false}) {
    SCOPED_TRACE(pauseEnds ? "ends" : "begins");
    queue->stuck = false;
    if (pauseEnds) {
      game.pressBack();
      ASSERT_TRUE(game.sees(GUIPANEL::UiCanvas_PauseMenu));
    }
    queue->stuck = true;
    ResLoadBase::LoadBundleAssetAsync<engine::AssetObject>("XFiles/Features", ".asset");
    ASSERT_TRUE(game.until([] { return !GameWorld::shownError().empty(); }));
    game.pressBack();
    game.seconds(4);  // longer than the countdown after a pause
    const float z = game.position().z;
    game.seconds(1);
    // The race stands still in both passes, be it for the dialog alone or for the pause as well.
    EXPECT_EQ(game.position().z, z);
    queue->stuck = false;
    ASSERT_TRUE(game.until([] { return GameWorld::shownError().empty(); }));
    game.seconds(1);
    // If the pause was ended below the dialog, the race goes on as soon as the dialog closes; if
    // it was begun there, the race stays paused.
    EXPECT_EQ(game.position().z > z + 3, pauseEnds);
  }
  EXPECT_FALSE(game.logged("Timescale"));
}

TEST(Trouble, ASceneThatDoesNotComeIsWaitedFor) {
  GameWorld world;
  ASSERT_TRUE(world.reachMenu());
  // Keeps the scene from being activated, so its load stays at 0.9 until this is false again.
  Main::instance->runValueCleanOngoing = true;
  Main::instance->loadLevel();
  // Nothing is shown after 9 seconds, but the dialog is there after 12, so the limit lies in
  // between.
  world.seconds(9);
  EXPECT_EQ(GameWorld::shownError(), "");
  world.seconds(3);
  EXPECT_EQ(GameWorld::shownError(), takesLonger);
  EXPECT_TRUE(world.logged("Scene load stuck 'LoadingScreen' progress 0.9"));
  Main::instance->runValueCleanOngoing = false;
  EXPECT_TRUE(world.until([] { return GameWorld::isState(GAMESTATE::Game); }));
  EXPECT_EQ(GameWorld::shownError(), "");
}
