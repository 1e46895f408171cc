/*
 * Makes file operations fail, cuts the power or fills the disk at chosen moments, and checks what
 * the database keeps. In the start tests a fault is set on `files`, the database is started under
 * it and stopped, and repair() takes the fault away before the next start, whose findings are
 * checked. Where a change was made under the fault, they are weighed against what its job had
 * reported.
 */
#include "engine/base/Files.hpp"
#include "tests/persistence/FaultyFiles.hpp"
#include "tests/support/TestDatabase.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using namespace Quennet::Database;
using testing::ElementsAre;
using testing::IsEmpty;

class FaultTest : public testing::Test, public TestDatabase {
protected:
  // Starts on a copy of the stored file, or without one, while one operation after the other fails, and changes a
  // setting; `check` looks at what the next start finds, and is told whether the change was reported as written.
  template <class Check> void failEachOperation(Check check) {
    const std::string stored = file() + ".stored";
    const bool fresh = !std::filesystem::exists(file());
    if (!fresh) std::filesystem::rename(file(), stored);
    constexpr int powerFailure = 0;
    // A read that fails once is repeated, while three failures in a row use up its tries; 0
    // chooses the power failure instead of a number.
    for (const int times : {1, 3, powerFailure}) {
      bool failed = true;
      // Moves the fault one operation further each time. If a pass took 40 operations, good = 0 to
      // 39 would fail and good = 40 would meet no fault, which ends the loop after one undisturbed
      // pass.
      for (int good = 0; failed; ++good) {
        SCOPED_TRACE("failing " + std::to_string(times) + " times after " + std::to_string(good) + " operations");
        // SQLite would roll a journal left by the pass before back into the new copy.
        std::filesystem::remove(file() + "-journal");
        std::filesystem::remove(file());
        if (!fresh) std::filesystem::copy_file(stored, file());

        times == powerFailure ? files.losePower(good) : files.fail(FaultyFiles::Any, good, times);
        ASSERT_TRUE(start());
        database->settingsDevice->set(KeyValueDevice::Lang, "sv");
        const JobArray change = database->settingsDevice->saveChanged();
        database->executeAsync(change);
        world.frames();
        stop();
        failed = files.failures() > 0;
        files.repair();

        errors.clear();
        ASSERT_TRUE(start());
        EXPECT_THAT(errors, IsEmpty());
        EXPECT_THAT(look("SELECT key FROM KeyValDevice;"),
            ElementsAre("Version", "SelectedAccount", "Lang", "GhostDataSeedVersion"));
        EXPECT_EQ(database->settingsDevice->get(KeyValueDevice::Version), "3");
        check(change.back()->done == JobDoneBase::Done);
        stop();
        // An EXPECT, or an ASSERT inside `check`, does not leave this method, so the loops stop
        // here at the first position that fails.
        if (HasFailure()) return;
      }
    }
  }

  FaultyFiles files;
};

TEST_F(FaultTest, LosesNothingThatWasWritten) {
  ASSERT_TRUE(start());
  play();
  stop();
  failEachOperation([this](bool written) {
    EXPECT_TRUE(MainBase::account->name == "runner");
    EXPECT_TRUE(MainBase::account->password == "secret password");
    EXPECT_THAT(look("SELECT accountId FROM Accounts;"), ElementsAre("77"));
    EXPECT_TRUE(database->findClientConfig("Events"));
    EXPECT_THAT(look("SELECT runId FROM GhostData;"), ElementsAre("9"));
    const std::string lang = database->settingsDevice->get(KeyValueDevice::Lang).value_or("none");
    // A change reported as written must be there. One reported as failed may have reached the file
    // all the same, so then "sv" and the old "fi" are both allowed.
    EXPECT_TRUE(lang == "sv" || (!written && lang == "fi")) << lang;
  });
}

TEST_F(FaultTest, BringsAnOlderSchemaUpAtTheNextStart) {
  ASSERT_TRUE(start());
  play();
  stop();
  ASSERT_TRUE(
      change({"DROP INDEX idx_GhostData_runId;", "UPDATE KeyValDevice SET value = '2' WHERE key = 'Version';"}));
  // The runs are not looked at, because the upgrade from version 2 empties their table.
  failEachOperation([this](bool) { EXPECT_THAT(look("SELECT accountId FROM Accounts;"), ElementsAre("77")); });
}

TEST_F(FaultTest, BeginsAnewAfterAFailedFirstStart) {
  failEachOperation([this](bool written) {
    EXPECT_THAT(look("SELECT * FROM Accounts;"), ElementsAre("player||1"));
    EXPECT_TRUE(!written || database->settingsDevice->get(KeyValueDevice::Lang) == "sv");
  });
}

TEST_F(FaultTest, RepeatsARepairThatFailed) {
  ASSERT_TRUE(start());
  play();
  stop();
  const auto whole = *engine::readFile(file());
  std::string damaged(whole.begin(), whole.end());
  // Damages a column name in the stored schema. SQLite ignores case in such names, so 'G' would
  // change nothing, while 'H' makes it another name. at() throws if the text is not found.
  damaged.at(damaged.find("generationCount INT")) = 'G' + 1;
  const std::string stored = file() + ".stored";
  engine::replaceFile(stored, damaged);
  enum Failure { Once, Power, FullDisk };
  for (const Failure failure : {Once, Power, FullDisk}) {
    bool failed = true;
    // A full disk has no position to move, so it gets a single pass.
    for (int good = 0; failed && (good == 0 || failure != FullDisk); ++good) {
      SCOPED_TRACE("failure " + std::to_string(failure) + " after " + std::to_string(good) + " operations");
      std::filesystem::remove(file() + ".damaged");
      std::filesystem::copy_file(stored, file(), std::filesystem::copy_options::overwrite_existing);

      if (failure == Once) files.fail(FaultyFiles::Any, good);
      if (failure == Power) files.losePower(good);
      if (failure == FullDisk) files.fillDisk();
      ASSERT_TRUE(start());
      stop();
      failed = files.failures() > 0;
      files.repair();

      ASSERT_TRUE(start());
      EXPECT_TRUE(MainBase::account->password == "secret password");
      EXPECT_EQ(database->settingsDevice->get(KeyValueDevice::Lang), "fi");
      EXPECT_TRUE(database->findClientConfig("Events"));
      EXPECT_THAT(look("SELECT runId FROM GhostData;"), ElementsAre("9"));
      const auto aside = engine::readFile(file() + ".damaged");
      // The copy must hold the damaged file as it was, not what an interrupted repair had made of
      // it.
      EXPECT_TRUE(aside && std::string(aside->begin(), aside->end()) == damaged);
      stop();
      if (HasFailure()) return;
    }
  }
}

TEST_F(FaultTest, TriesAFailedReadTwiceMore) {
  ASSERT_TRUE(start());
  const Bytes large = makeBytes(100000);
  run(makeJob<CreateGhostData>(std::make_shared<GhostData>(GhostData{.runId = 9, .rawData = large})));
  for (const int times : {2, 3}) {
    // The new connection has none of the run's pages in memory, so the dump must read them from
    // the file and reaches the failing sixth read.
    ASSERT_TRUE(restart());
    files.fail(FaultyFiles::Read, 5, times);
    const auto read = run(makeJob<DumpGhostDatas>());
    EXPECT_EQ(files.failures(), times);
    // Two failures leave the third try to succeed. After three the job gives up; a fourth try
    // would have met no fault.
    EXPECT_EQ(read->done, times == 2 ? JobDoneBase::Done : JobDoneBase::ExecuteFail);
    EXPECT_EQ(read->ghostDatas.size(), times == 2 ? 1u : 0u);
    files.repair();
  }
}

TEST_F(FaultTest, ReportsAFullDiskOnce) {
  ASSERT_TRUE(start());
  play();
  files.fillDisk();
  const auto large = std::make_shared<GhostData>(GhostData{.runId = 10, .rawData = makeBytes(100000)});
  EXPECT_EQ(run(makeJob<CreateGhostData>(large))->done, JobDoneBase::ExecuteFail);
  EXPECT_EQ(run(makeJob<CreateGhostData>(large))->done, JobDoneBase::ExecuteFail);
  files.repair();
  // The same connection and the same run object work again once there is space, without a restart.
  EXPECT_EQ(run(makeJob<CreateGhostData>(large))->done, JobDoneBase::Done);
  ASSERT_TRUE(restart());
  EXPECT_THAT(look("SELECT runId FROM GhostData;"), ElementsAre("9", "10"));
}

}  // namespace
