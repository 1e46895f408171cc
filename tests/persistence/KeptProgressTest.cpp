/*
 * Checks that likes, account, language and recorded runs outlive failing writes, unreadable
 * sectors and damage to the database file. `SetUp` saves one game and keeps the bytes of its file
 * in `whole`; `putBack` restores them, so that the rounds of a loop start alike. A round then
 * breaks something through `files` or in the bytes, starts the game again and compares what it
 * finds. Loops over offsets or over the number of good writes move the failure through the file or
 * through a save step by step.
 */
#include "engine/base/Files.hpp"
#include "game/net/session/PacketHandlerEvents.hpp"
#include "tests/persistence/FaultyFiles.hpp"
#include "tests/persistence/TestGame.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <limits>
#include <thread>

namespace {

using testing::ElementsAre;

// A registered player with 41 likes who has left the game.
class KeptProgress : public testing::Test, public TestGame {
protected:
  void SetUp() override {
    ASSERT_TRUE(start());
    play();
    ASSERT_TRUE(save(41));
    stop();
    whole = *engine::readFile(file());
  }
  // `files` is destroyed before the base class with the database, which must be closed by then.
  void TearDown() override { stop(); }
  void putBack() {
    stop();
    errors.clear();
    // SQLite would roll a journal left by a failed write back into the file that has just been
    // restored.
    std::filesystem::remove(file() + "-journal");
    engine::replaceFile(file(), whole);
  }
  std::int32_t likes() { return store().getInt(IntValues::Likes); }
  static bool dialogShown() { return MainBase::instance->errorMessageActive; }
  // A new start of the program, without the dialog of the last one.
  bool startAgain() {
    stop();
    MainBase::instance->ShowErrorMessage(false, true, "", "");
    const bool started = start();
    world.frames(2);
    return started;
  }
  void expectEverything() {
    EXPECT_EQ(likes(), 41);
    EXPECT_TRUE(MainBase::account->password == "secret password");
    EXPECT_EQ(database->settingsDevice->get(Quennet::Database::KeyValueDevice::Lang), "fi");
    EXPECT_THAT(look("SELECT runId FROM GhostData;"), ElementsAre("9"));
  }

  // As a step for offsets, it puts the broken byte once into each 4096 bytes of the file.
  static constexpr std::size_t page = 4096;
  FaultyFiles files;
  std::vector<std::uint8_t> whole;
};

TEST_F(KeptProgress, AShortLockIsWaitedFor) {
  SQLite other;
  // Keeps every other connection from reading and writing until `close` ends the transaction 200
  // ms later, so `start` has to wait instead of giving up.
  ASSERT_TRUE(other.open(file()) && other.executeNonSelect("BEGIN EXCLUSIVE;"));
  const std::jthread letGo([&other] {
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    other.close();
  });
  ASSERT_TRUE(start());
  EXPECT_EQ(MainBase::account->accountId, 77);
  EXPECT_EQ(likes(), 41);
  EXPECT_TRUE(save(42));
  EXPECT_FALSE(dialogShown());
}

TEST_F(KeptProgress, AnAccountAndALanguageThatCannotBeStoredAreStoredWithALaterSave) {
  // Each of the later saves fails or goes well.
  for (const std::vector<bool>& saves : {std::vector{true}, {false, true}, {true, true}}) {
    putBack();
    ASSERT_TRUE(start());
    // The frames run before the repair, so that queued writes meet the failure too.
    const auto write = [&](bool fails, const auto& what) {
      if (fails) files.fail(FaultyFiles::Write, 0, FaultyFiles::always);
      what();
      world.frames(2);
      files.repair();
    };
    write(true, [this] {
      PacketHandlerEvents::changeAccount(88, "renamed", "new password");
      settings->SetSettingDevice(Quennet::Database::KeyValueDevice::Lang, "sv", true);
    });
    for (std::int32_t likes = 50; const bool isGood : saves) write(!isGood, [&] { save(++likes); });
    // The last save goes well in every list, so the disk must hold this value: 52 after {false,
    // true}, where 51 was refused.
    const std::int32_t saved = likes();
    ASSERT_TRUE(startAgain());
    EXPECT_EQ(MainBase::account->accountId, 88);
    EXPECT_TRUE(MainBase::account->password == "new password");
    EXPECT_EQ(likes(), saved);
    EXPECT_THAT(look("SELECT name FROM Accounts;"), ElementsAre("renamed"));
    EXPECT_EQ(database->settingsDevice->get(Quennet::Database::KeyValueDevice::Lang), "sv");
  }
}

// The next start opens the account that was stored last, with all that was reported as saved.
TEST_F(KeptProgress, AChangedAccountIsStoredWithItsSaveOrNotAtAll) {
  for (const bool isQueued : {false, true}) {
    bool failed = true;
    // One more good write in each round, until a round meets no failure. Before that, each write
    // of the save has been the first to fail once.
    for (int good = 0; failed; ++good) {
      SCOPED_TRACE((isQueued ? "queued, " : "at once, ") + std::to_string(good) + " good writes");
      putBack();
      ASSERT_TRUE(start());
      // The change of the account must fail on its own first, so that only the later save can
      // store it.
      files.fail(FaultyFiles::Write, 0, FaultyFiles::always);
      PacketHandlerEvents::changeAccount(88, "renamed", "new password");
      world.frames(2);
      // Starts the count again, so that `failures` speaks of the save alone. It is asked before
      // `repair`, which sets it to 0.
      files.fail(FaultyFiles::Write, good, FaultyFiles::always);
      store().setInt(IntValues::Likes, 60);
      data->savePlayerData({.asyncSave = isQueued});
      world.frames(2);
      failed = files.failures() > 0;
      EXPECT_TRUE(dialogShown());
      files.repair();
      ASSERT_TRUE(startAgain());
      // Account and likes must change together: 88 with 60, or 77 with 41, but never a mixture.
      EXPECT_EQ(MainBase::account->accountId, failed ? 77 : 88);
      EXPECT_EQ(likes(), failed ? 41 : 60);
      EXPECT_THAT(look("SELECT accountId FROM SaveData WHERE accountId = 88;"), testing::SizeIs(failed ? 0 : 1));
    }
  }
}

TEST_F(KeptProgress, TwoChangesOfTheAccountAtOnceLoseNothing) {
  bool failed = true;
  for (int good = 0; failed; ++good) {
    SCOPED_TRACE(good);
    putBack();
    ASSERT_TRUE(start());
    files.fail(FaultyFiles::Write, good, FaultyFiles::always);
    for (const int id : {87, 88}) PacketHandlerEvents::changeAccount(id, "player " + std::to_string(id), "password");
    const bool isReported = save(60);
    failed = files.failures() > 0;
    files.repair();
    ASSERT_TRUE(startAgain());
    EXPECT_EQ(likes(), isReported ? 60 : 41);
    const std::int64_t id = MainBase::account->accountId;
    // Account 87 or 88 may be the one found, but id and name must belong together.
    EXPECT_TRUE(id == 77 || MainBase::account->name == "player " + std::to_string(id));
  }
}

TEST_F(KeptProgress, NoCopyOfTheServerReplacesWhatCouldNotBeRead) {
  for (std::size_t offset = 0; offset < whole.size(); offset += page) {
    SCOPED_TRACE(offset);
    putBack();
    ASSERT_TRUE(start());
    const PacketSaveDataOlvex older = PacketHandlerEvents::generateFullSaveDataDump(store());
    ASSERT_TRUE(save(60));  // without a connection
    stop();
    PacketHandlerEvents events;
    files.breakSector(file(), static_cast<std::int64_t>(offset));
    ASSERT_TRUE(startAgain());
    events.handlePacket_SaveData(older);
    // The unreadable file may still hold the 60 likes; taking the copy would overwrite them with
    // 41.
    EXPECT_FALSE(events.applyPacketSaveData(store()));
    files.repair();
    ASSERT_TRUE(startAgain());
    EXPECT_EQ(likes(), 60);

    // From now on, the newer copy counts again.
    PacketSaveDataOlvex newer = older;
    // One above the stored count makes the copy newer although its likes are fewer, so finding 41
    // proves that it was applied.
    newer.generationCount = store().generationCount + 1;
    events.handlePacket_SaveData(newer);
    EXPECT_TRUE(events.applyPacketSaveData(store()));
    ASSERT_TRUE(startAgain());
    EXPECT_EQ(likes(), 41);
  }
}

TEST_F(KeptProgress, ASaveThatFailsIsShown) {
  ASSERT_TRUE(start());
  // SQLite now refuses writes on this connection, without any failure of the files.
  ASSERT_TRUE(database->executeNonSelect("PRAGMA query_only = ON;"));
  EXPECT_FALSE(save(42));
  world.frames(2);
  EXPECT_TRUE(dialogShown());
}

TEST_F(KeptProgress, AFailedReadIsNoDamage) {
  for (std::size_t offset = 0; offset < whole.size(); offset += page)
    for (const int times : {1, 3, 4, 5, 10, FaultyFiles::always}) {
      SCOPED_TRACE(std::to_string(times) + " failures at " + std::to_string(offset));
      putBack();
      files.breakSector(file(), static_cast<std::int64_t>(offset), times);
      ASSERT_TRUE(startAgain());
      // Either the reads went well in the end, or the player is told; lost progress without a word
      // is not accepted.
      EXPECT_TRUE(dialogShown() || likes() == 41);
      files.repair();
      ASSERT_TRUE(startAgain());
      EXPECT_FALSE(dialogShown());
      expectEverything();
      EXPECT_FALSE(std::filesystem::exists(file() + ".damaged"));
    }
}

TEST_F(KeptProgress, AFailedReadOfTheKeyCostsNoPassword) {
  files.breakSector(world.folder / "db.key", 0, 2);
  ASSERT_TRUE(start());
  expectEverything();
}

TEST_F(KeptProgress, ASectorThatStaysUnreadableEndsInARepair) {
  for (std::size_t offset = 0; offset < whole.size(); offset += page) {
    SCOPED_TRACE(offset);
    putBack();
    files.breakSector(file(), static_cast<std::int64_t>(offset));
    // The sector stays broken through four starts, and only after the last one must the dialog be
    // gone. What likes are left is not checked, only that saving works again.
    for (int starts = 0; starts < 4; ++starts) ASSERT_TRUE(startAgain());
    EXPECT_FALSE(dialogShown());
    EXPECT_TRUE(save(50));
    ASSERT_TRUE(startAgain());
    EXPECT_FALSE(dialogShown());
    EXPECT_EQ(likes(), 50);
  }
}

TEST_F(KeptProgress, WhatCanBeReadIsCarriedOutOfADamagedFile) {
  const auto overwrite = [this](std::string_view found, std::size_t at, char with) {
    std::string bytes(whole.begin(), whole.end());
    // One byte changes and the length stays. For the column, 3 and 'd' make gendrationCount.
    bytes.at(bytes.find(found) + at) = with;
    engine::replaceFile(file(), bytes);
  };
  const struct {
    const char* name;
    std::function<void()> damage;
    std::int32_t likes;
  } cases[] = {
      {"the name of a column", [&] { overwrite("generationCount INT", 3, 'd'); }, 41},
      {"the entry of the recorded runs", [&] { overwrite("CREATE TABLE GhostData", 8, '!'); }, 41},
      {"the name of the version", [&] { overwrite("Version3", 0, 'W'); }, 41},
      {"the number of the version", [&] { overwrite("Version3", 7, 's'); }, 41},
      {"the first letter of the file", [&] { overwrite("SQLite", 0, 's'); }, 41},
      {"a table is gone", [&] { change({"DROP TABLE SaveData;"}); }, 0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    putBack();
    c.damage();
    ASSERT_TRUE(start());
    EXPECT_TRUE(logged("The database is damaged"));
    // 0 only where the table of the saves is gone; one lost table must not take the account or the
    // language along.
    EXPECT_EQ(likes(), c.likes);
    EXPECT_TRUE(MainBase::account->password == "secret password");
    EXPECT_EQ(database->settingsDevice->get(Quennet::Database::KeyValueDevice::Lang), "fi");
    EXPECT_TRUE(save(42));
    EXPECT_THAT(look("SELECT accountId FROM Accounts;"), ElementsAre("77"));
  }
}

TEST_F(KeptProgress, WhatIsRefusedIsCopiedFirst) {
  int copies = 0;
  for (const char* const spoiling : {"UPDATE SaveData SET hash = x'00';",
           "UPDATE SaveData SET version = 0;",
           "UPDATE SaveData SET generationCount = 0;"}) {
    SCOPED_TRACE(spoiling);
    putBack();
    ASSERT_TRUE(change({spoiling}));
    const auto spoilt = engine::readFile(file());
    ASSERT_TRUE(start());
    EXPECT_EQ(likes(), 0);
    EXPECT_TRUE(logged("A copy of the database is kept"));
    // The names count up to .kept-3, because `putBack` leaves earlier copies alone. The copy must
    // equal the file as it was before the start.
    EXPECT_TRUE(engine::readFile(file() + ".kept-" + std::to_string(++copies)) == spoilt);
    EXPECT_TRUE(save(1));
  }
}

TEST_F(KeptProgress, TheCountOfChangesStopsAtTheTop) {
  // The largest 32-bit value, which one more change would overflow. Each round must still store
  // its save, as the next start finds 42 and then 43.
  ASSERT_TRUE(change({"UPDATE SaveData SET generationCount = 2147483647;"}));
  for (const std::int32_t before : {41, 42, 43}) {
    ASSERT_TRUE(start());
    EXPECT_EQ(likes(), before);
    EXPECT_TRUE(save(before + 1));
    EXPECT_FALSE(store().mustBeSaved());
    stop();
  }
}

TEST_F(KeptProgress, AnInstallDateAtTheBottomIsLongAgo) {
  ASSERT_TRUE(start());
  store().setInt(IntValues::InstallDate, std::numeric_limits<std::int32_t>::min());
  // Subtracting the smallest 32-bit number from a present time overflows 32 bits and would come
  // out negative; the bound rules that out.
  EXPECT_GT(data->getDaysSinceFirstLaunch(), 20000);
}

}  // namespace
