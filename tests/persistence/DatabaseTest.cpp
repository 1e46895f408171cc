/*
 * Starts, stops and restarts a database file and checks what a start finds, upgrades, repairs or
 * gives up, and how single jobs store, read and delete. The usual path is start(), play() to fill
 * the tables, stop(), some change to the closed file or its tables, and start() again. look()
 * reads the tables with plain SQL, past the objects that the database has loaded, and run() hands
 * back the finished job with its outcome.
 */
#include "game/persistence/database/Database.hpp"

#include "engine/base/Files.hpp"
#include "game/persistence/tables/GhostData.hpp"
#include "game/persistence/tables/UploadToServer.hpp"
#include "tests/support/TestDatabase.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

namespace {

using namespace Quennet::Database;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

class DatabaseTest : public testing::Test, public TestDatabase {};

TEST_F(DatabaseTest, FindsEverythingAtTheNextStart) {
  ASSERT_TRUE(start());
  EXPECT_THAT(look("SELECT * FROM KeyValDevice;"),
      ElementsAre("Version|3", "SelectedAccount|1", "Lang|", "GhostDataSeedVersion|"));
  EXPECT_THAT(look("SELECT * FROM Accounts;"), ElementsAre("player||1"));
  play();

  ASSERT_TRUE(restart());
  EXPECT_TRUE(MainBase::account->name == "runner");
  EXPECT_TRUE(MainBase::account->password == "secret password");
  EXPECT_EQ(MainBase::account->accountId, 77);
  EXPECT_EQ(database->settingsDevice->get(KeyValueDevice::Lang), "fi");
  ASSERT_TRUE(database->findClientConfig("Events"));
  EXPECT_TRUE(database->findClientConfig("Events")->data == "{\"on\":1}");
  // The 1 names the stored row, not the runId, and the 0 in the middle shows that the data is not
  // cut at a zero byte.
  EXPECT_EQ(*run(makeJob<ReadGhostData>(1))->ghostData->rawData, (std::vector<std::uint8_t>{1, 0, 2}));
  EXPECT_THAT(look("SELECT key FROM KeyValDevice;"), SizeIs(4));
  EXPECT_THAT(errors, IsEmpty());
}

TEST_F(DatabaseTest, BringsAnOlderSchemaUp) {
  struct Case {
    const char* stored;
    std::vector<std::string> change;
    const char* version;
    const char* name;  // of the account after the start
    std::size_t runs;
  };
  const std::string setVersion = "UPDATE KeyValDevice SET value = ";
  // Version 2 is made out of the present schema by dropping its index on runId. The upgrade from
  // it empties the recorded runs, hence 0 runs in that case.
  const std::vector<std::string> toVersion2 = {"DROP INDEX idx_GhostData_runId;", setVersion + "'2';"};
  const std::vector<std::string> toVersion1 = {
      "DROP TABLE GhostData;", "DROP TABLE UploadToServer;", setVersion + "'1';"};
  // A version above 3 is left as it is, with its data. One that is missing, negative or not a
  // number is written as 3 again, and the run and the account stay.
  for (const Case& c : {
           Case{"2: the runs were not unique yet", toVersion2, "3", "runner", 0},
           Case{"1: no runs yet", toVersion1, "3", "runner", 0},
           Case{"from the future", {setVersion + "'7';"}, "7", "runner", 1},
           Case{"no number: damaged", {setVersion + "'abc';"}, "3", "runner", 1},
           Case{"below 0: damaged", {setVersion + "'-1';"}, "3", "runner", 1},
           Case{"no version: damaged", {"UPDATE KeyValDevice SET key = 'Versinn';"}, "3", "runner", 1},
       }) {
    SCOPED_TRACE(c.stored);
    std::filesystem::remove(file());
    ASSERT_TRUE(start());
    play();
    stop();
    std::vector<std::string> change = c.change;
    // Each list ends with an UPDATE without a condition, and the condition goes in before its
    // semicolon: "SET value = '2';" becomes "SET value = '2' WHERE key = 'Version';". The last
    // statement of a new case must keep that form.
    change.back().insert(change.back().size() - 1, " WHERE key = 'Version'");
    ASSERT_TRUE(this->change(change));
    ASSERT_TRUE(start());
    EXPECT_EQ(database->settingsDevice->get(KeyValueDevice::Version), c.version);
    EXPECT_TRUE(MainBase::account->name == c.name);
    EXPECT_THAT(look("SELECT runId FROM GhostData;"), SizeIs(c.runs));
    EXPECT_THAT(look("SELECT name FROM sqlite_master WHERE name = 'idx_GhostData_runId';"), SizeIs(1));
    stop();
  }
}

TEST_F(DatabaseTest, SetsADamagedFileAside) {
  struct Case {
    const char* name;
    std::function<void(std::string& bytes)> damage;
    // The names count up because only the main file is removed between the cases, so the copies of
    // the earlier ones are still there.
    const char* copy;
    const char* playerAfter = "player";
  };
  // SQLite's default page size. Cutting to 2 * page leaves 8192 bytes, while the last case
  // overwrites only the second page, and there the account can still be recovered. The first two
  // cases end with a new database and its default player.
  constexpr std::size_t page = 4096;
  for (const Case& c : {
           Case{"no database", [](std::string& bytes) { bytes = std::string(5000, 'x'); }, ".damaged"},
           Case{"cut off", [](std::string& bytes) { bytes.resize(2 * page); }, ".damaged-2"},
           Case{"overwritten tables",
               [](std::string& bytes) { bytes.replace(page, page, page, '\xff'); },
               ".damaged-3",
               "runner"},
       }) {
    SCOPED_TRACE(c.name);
    std::filesystem::remove(file());
    errors.clear();
    ASSERT_TRUE(start());
    play();
    stop();
    const auto whole = engine::readFile(file());
    std::string bytes(whole->begin(), whole->end());
    c.damage(bytes);
    engine::replaceFile(file(), bytes);

    ASSERT_TRUE(start());
    EXPECT_TRUE(logged("The database is damaged"));
    EXPECT_TRUE(MainBase::account->name == c.playerAfter);
    const auto aside = engine::readFile(file() + c.copy);
    ASSERT_TRUE(aside);
    // Where char is signed, 0xff would compare as -1 with 255 without the cast.
    EXPECT_TRUE(std::equal(aside->begin(), aside->end(), bytes.begin(), bytes.end(), [](std::uint8_t a, char b) {
      return a == static_cast<std::uint8_t>(b);
    }));
    play();
    ASSERT_TRUE(restart());
    EXPECT_TRUE(MainBase::account->name == "runner");
    stop();
  }
}

// Damage among the recorded runs shows only when one is read.
TEST_F(DatabaseTest, LooksAtTheWholeFileAfterAStatementHasMetDamage) {
  ASSERT_TRUE(start());
  // 20000 bytes do not fit into a 4096-byte page, so the run spreads over several, and the page
  // hit near the end of the file is one of them.
  const Bytes large = makeBytes(20000);
  run(makeJob<CreateGhostData>(std::make_shared<GhostData>(GhostData{.runId = 9, .rawData = large})));
  stop();
  std::fstream file(this->file(), std::ios::in | std::ios::out | std::ios::binary);
  file.seekp(-3 * 4096, std::ios::end);
  file << std::string(4096, '\xff');
  file.close();

  ASSERT_TRUE(start());
  EXPECT_FALSE(logged("is damaged"));
  EXPECT_EQ(run(makeJob<ReadGhostData>(1))->done, JobDoneBase::ExecuteFail);
  // After the failed read the next start finds the damage and drops the run; the start after that
  // must be quiet again.
  ASSERT_TRUE(restart());
  EXPECT_TRUE(logged("is damaged"));
  EXPECT_THAT(look("SELECT runId FROM GhostData;"), IsEmpty());
  errors.clear();
  ASSERT_TRUE(restart());
  EXPECT_THAT(errors, IsEmpty());
}

TEST_F(DatabaseTest, ARepairGoesOnBehindDamagedRuns) {
  constexpr char first = 'a', last = 'z';
  ASSERT_TRUE(start());
  for (char id = first; id <= last; ++id) {
    const Bytes data = makeBytes(3000);  // fills a page
    // Each run is filled with its own letter, which lets the test find its page in the raw file.
    // At 3000 of 4096 bytes no two runs fit on one page.
    std::ranges::fill(*data, id);
    run(makeJob<CreateGhostData>(std::make_shared<GhostData>(GhostData{.runId = id, .rawData = data})));
  }
  stop();
  const auto whole = engine::readFile(file());
  std::string bytes(whole->begin(), whole->end());
  for (const char damaged : {'a', 'k', 'l', 'z'}) {
    constexpr std::size_t page = 4096;
    // Rounds the position down to the start of its page, such as 5000 / 4096 * 4096 = 4096. The
    // first run, two neighbours and the last are hit, so 26 - 4 = 22 have to survive.
    bytes.replace(bytes.find(std::string(3000, damaged)) / page * page, page, page, '\xff');
  }
  engine::replaceFile(file(), bytes);

  ASSERT_TRUE(start());
  EXPECT_NE(run(makeJob<DumpGhostDatas>())->done, JobDoneBase::Done);
  ASSERT_TRUE(restart());
  EXPECT_TRUE(logged("is damaged"));
  EXPECT_THAT(look("SELECT runId FROM GhostData;"), SizeIs(last - first + 1 - 4));
}

TEST_F(DatabaseTest, StoresAnAccountWhoseFirstInsertFailedWithItsNextChange) {
  ASSERT_TRUE(start());
  stop();
  // The start tries to store the default account with accountId 1, which the trigger refuses, so
  // the table stays empty. play() changes the id to 77, which the trigger lets through.
  ASSERT_TRUE(change({"DELETE FROM Accounts;",
      "CREATE TRIGGER refuse BEFORE INSERT ON Accounts WHEN new.accountId = 1 BEGIN SELECT RAISE(FAIL, 'no'); END;"}));
  ASSERT_TRUE(start());
  ASSERT_THAT(look("SELECT * FROM Accounts;"), IsEmpty());
  play();
  MainBase::account->name = "renamed";
  run(database->updateAccount(MainBase::account, false));
  EXPECT_THAT(look("SELECT name, accountId FROM Accounts;"), ElementsAre("renamed|77"));
}

TEST_F(DatabaseTest, DeletesRecordedRunsByKind) {
  const std::pair<std::function<JobPtr()>, const char*> cases[] = {
      {[] { return DeleteGhostData::DeleteOne(2); }, "-1,5,6,7"},
      {[] { return DeleteGhostData::DeleteOneRunId(6); }, "-1,0,5,7"},
      {[] { return DeleteGhostData::DeleteSeeds(); }, "5,6,7"},
      {[] { return DeleteGhostData::DeleteAllExceptVersion(2); }, "-1,6"},
      {[] { return DeleteGhostData::DeleteAllExceptVersion(0); }, ""}};
  // The second 7 is refused without an error, so run 7 keeps version 3 and goes when all but
  // version 2 are deleted. Seeds are the runs -1 and 0 here. Version 0 spares nothing, not even
  // run 5, which has it.
  const std::pair<std::int64_t, std::int32_t> idsAndVersions[] = {{-1, 2}, {0, 1}, {5, 0}, {6, 2}, {7, 3}, {7, 2}};
  ASSERT_TRUE(start());
  for (const auto& [deletion, left] : cases) {
    // An emptied table numbers its rows from 1 again, so the row numbers are the same in each case
    // and row 2 is run 0.
    database->executeAsync("DELETE FROM GhostData;");
    for (const auto& [runId, version] : idsAndVersions)
      run(makeJob<CreateGhostData>(
          std::make_shared<GhostData>(GhostData{.multiplayerVersion = version, .runId = runId})));
    run(deletion());
    const auto all = run(makeJob<DumpGhostDatas>());
    std::string ids;
    for (const auto& stored : all->ghostDatas) ids += (ids.empty() ? "" : ",") + std::to_string(stored->runId);
    EXPECT_EQ(ids, left);
  }
  EXPECT_THAT(errors, IsEmpty());
}

TEST_F(DatabaseTest, QueuesUploadsByTheirType) {
  ASSERT_TRUE(start());
  run(makeJob<CreateUploadToServer>(makeBytes({1}), "another kind", 4));
  run(makeJob<CreateUploadToServer>(makeBytes({2, 0}), "ours", 5));
  const auto waiting = run(makeJob<ReadUploadToServer>(5));
  ASSERT_EQ(waiting->extraText, "ours");
  EXPECT_THAT(*waiting->rawData, ElementsAre(2, 0));
  run(makeJob<DeleteUploadToServer>(waiting->rowid));
  // A rowid of 0 means that no upload of this type is waiting.
  EXPECT_EQ(run(makeJob<ReadUploadToServer>(5))->rowid, 0);
  EXPECT_THAT(look("SELECT extraText FROM UploadToServer;"), ElementsAre("another kind"));
}

TEST_F(DatabaseTest, ProtectsThePassword) {
  const std::filesystem::path keyFile = world.folder / "db.key";
  const auto storedPassword = [this] { return look("SELECT password FROM Accounts;").at(0); };
  ASSERT_TRUE(start());
  play();
  const std::string stored = storedPassword();
  EXPECT_EQ(stored.find("secret"), std::string::npos);
  EXPECT_EQ(std::filesystem::status(keyFile).permissions(),
      std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
  run(database->saveAccount(MainBase::account, false));
  EXPECT_NE(storedPassword(), stored) << "the same password must not show as the same text";
  stop();

  // Text that was stored unprotected is still accepted, and the next save protects it.
  ASSERT_TRUE(change({"UPDATE Accounts SET password = 'from an older version';"}));
  ASSERT_TRUE(start());
  EXPECT_TRUE(MainBase::account->password == "from an older version");
  run(database->saveAccount(MainBase::account, false));
  stop();

  const auto key = engine::readFile(keyFile);
  std::filesystem::remove(keyFile);
  ASSERT_TRUE(start());
  // Without its key the stored text reads as an empty password, and the start itself goes on.
  EXPECT_TRUE(MainBase::account->password == "");
  EXPECT_TRUE(logged("A stored secret cannot be read"));
  stop();

  // Where no key can be stored, the password is not stored either.
  std::filesystem::create_directory(keyFile);
  ASSERT_TRUE(start());
  MainBase::account->password = "never readable for all";
  EXPECT_EQ(run(database->saveAccount(MainBase::account, false))->done, JobDoneBase::BindValuesFail);
  stop();
  std::filesystem::remove(keyFile);
  engine::replaceFile(keyFile, *key);
  ASSERT_TRUE(start());
  // The old key makes the stored text readable again: neither the start without it nor the refused
  // save has overwritten the row.
  EXPECT_TRUE(MainBase::account->password == "from an older version");
}

}  // namespace
