/*
 * Runs the database with its worker thread and loads it from several sides: queued jobs, jobs run
 * at once, and a stop with work still waiting. `start()` opens the database, `stop()` has to deal
 * with what is left in the queue, and `look()` reads the tables for the comparison.
 */
#include "tests/support/TestDatabase.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

namespace {

using namespace Quennet::Database;

class ThreadsDatabaseTest : public testing::Test, public TestDatabase {};

// Everybody queues and runs jobs while the main thread changes the rows that are being written.
TEST_F(ThreadsDatabaseTest, TakesJobsFromEverywhere) {
  ASSERT_TRUE(start());
  DatabaseBase& database = *this->database;
  database.executeNonSelect("CREATE TABLE t (number INT);");
  std::vector<std::thread> threads;
  // Three threads with 30 rounds of two inserts make 180 rows. Waiting for `last` keeps a thread
  // from beginning a round before its own commit is through.
  for (int i = 0; i < 3; ++i)
    threads.emplace_back([&database] {
      for (int j = 0; j < 30; ++j) {
        const JobPtr last = DatabaseBase::commit();
        database.executeAsync({DatabaseBase::begin(), makeJob<JobWriteDummy>("INSERT INTO t VALUES (1);"), last});
        database.executeAsync("INSERT INTO t VALUES (2);");
        const auto count = makeJob<JobReadInt>("SELECT COUNT(*) FROM t;");
        database.executeSelect(*count);
        while (!last->isDone()) std::this_thread::yield();
      }
    });
  // A plain int, so the callbacks have to run on this thread, out of `checkFinishedJobs()` or the
  // frame after the joins.
  int called = 0;
  for (int i = 0; i < 100; ++i) {
    // Name, password and language change while earlier values may still be on their way; 99 must
    // win.
    MainBase::account->name = "name " + std::to_string(i);
    MainBase::account->password = std::string(i, 'x');
    database.settingsDevice->set(KeyValueDevice::Lang, std::to_string(i));
    database.saveAccount(MainBase::account, true);
    database.executeAsync(database.settingsDevice->saveChanged());
    const auto read = makeJob<JobReadInt>("SELECT COUNT(*) FROM t;");
    read->onDone = [&called](Job&) { ++called; };
    database.executeAsync(read);
    database.checkFinishedJobs();
  }
  for (std::thread& thread : threads) thread.join();
  world.frames();
  EXPECT_TRUE(database.allJobsDone());
  EXPECT_EQ(called, 100);
  EXPECT_THAT(look("SELECT COUNT(*) FROM t;"), testing::ElementsAre("180"));
  EXPECT_THAT(look("SELECT name FROM Accounts;"), testing::ElementsAre("name 99"));
  EXPECT_THAT(look("SELECT value FROM KeyValDevice WHERE key = 'Lang';"), testing::ElementsAre("99"));
}

TEST_F(ThreadsDatabaseTest, WritesAtTheEndWhatCameLast) {
  ASSERT_TRUE(start());
  database->executeNonSelect("CREATE TABLE t (number INT);");
  for (int i = 0; i < 50; ++i) database->executeAsync("INSERT INTO t VALUES (1);");
  stop();
  EXPECT_THAT(look("SELECT COUNT(*) FROM t;"), testing::ElementsAre("50"));
}

TEST_F(ThreadsDatabaseTest, EndsAStatementThatHangs) {
  ASSERT_TRUE(start());
  // The recursion has no end, so this query does not return until `stop()` breaks it off. The job
  // behind it must then fail without running, and Lang stays empty.
  const auto hanging =
      makeJob<JobReadInt>("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n) SELECT COUNT(*) FROM n;");
  const JobPtr behind = makeJob<JobWriteDummy>("UPDATE KeyValDevice SET value = 'late' WHERE key = 'Lang';");
  database->executeAsync(hanging);
  database->executeAsync(behind);
  stop();
  EXPECT_TRUE(logged("terminating database thread"));
  EXPECT_EQ(hanging->done, JobDoneBase::ExecuteFail);
  EXPECT_EQ(behind->done, JobDoneBase::ExecuteFail);
  ASSERT_TRUE(start());
  EXPECT_EQ(database->settingsDevice->get(KeyValueDevice::Lang), "");
}

}  // namespace
