/*
 * Kills a process at a random moment while it writes, and checks what the next start finds in its
 * files. `KilledProcess` calls the given function again and again in a child; `handOver` then
 * copies the files into the folder of a fresh database, which starts on them. The rounds wait a
 * random time below 20 ms after the first report, so the kill falls on different points of a
 * write.
 */
#include "tests/persistence/KilledProcess.hpp"
#include "tests/persistence/TestGame.hpp"

#include <gtest/gtest.h>

#include <random>

using namespace Quennet::Database;

// Whole transactions of several pages: the next start finds the last one that was reported as written, or the one that
// was under way, and never half of one.
TEST(KillTest, FindsTheLastWriteThatWasReported) {
  // Each child counts from 1, since its changes to `number` never reach this process.
  const auto storeRuns = [number = 0](TestDatabase& test, const KilledProcess::Report& report) mutable {
    ++number;
    JobArray jobs = {DatabaseBase::begin(), makeJob<JobWriteDummy>("DELETE FROM GhostData;")};
    for (const int runId : {1, 2})
      jobs.push_back(makeJob<CreateGhostData>(std::make_shared<GhostData>(
          GhostData{.score = number, .runId = runId, .rawData = makeBytes(number * 977 % 30000)})));
    jobs.push_back(DatabaseBase::commit());
    test.database->executeAsync(jobs);
    test.world.frames();
    if (jobs.back()->done == JobDoneBase::Done) report(number);
  };
  std::mt19937 random{std::random_device{}()};
  for (int round = 0; round < 25; ++round) {
    const int microseconds = static_cast<int>(random() % 20000);
    const KilledProcess killed(microseconds, storeRuns);
    SCOPED_TRACE("killed after " + std::to_string(microseconds) + " us, reported " + std::to_string(killed.reported));
    ASSERT_GT(killed.reported, 0);

    TestDatabase next;
    killed.handOver(next);
    ASSERT_TRUE(next.start());
    const auto runs = next.run(makeJob<DumpGhostDatas>());
    ASSERT_EQ(runs->ghostDatas.size(), 2u);
    const int score = runs->ghostDatas[0]->score;
    // One more than reported is right too: the kill can fall between the commit and its report.
    EXPECT_TRUE(score == killed.reported || score == killed.reported + 1) << score;
    for (const auto& run : runs->ghostDatas) {
      EXPECT_EQ(run->score, score);
      // Follows from the score, so that mixed runs are noticed: 31 gives 30287 % 30000 = 287
      // bytes.
      EXPECT_EQ(run->rawData->size(), static_cast<std::size_t>(score * 977 % 30000));
    }
    EXPECT_TRUE(next.errors.empty());
  }
}

TEST(KillTest, FindsTheLastSaveThatWasReported) {
  const auto save = [number = 0](TestDatabase& test, const KilledProcess::Report& report) mutable {
    ++number;
    // The cast holds because the third argument below makes a TestGame.
    if (static_cast<TestGame&>(test).save(number)) report(number);
  };
  std::mt19937 random{std::random_device{}()};
  for (int round = 0; round < 25; ++round) {
    const int microseconds = static_cast<int>(random() % 20000);
    const KilledProcess killed(
        microseconds, save, []() -> std::unique_ptr<TestDatabase> { return std::make_unique<TestGame>(); });
    SCOPED_TRACE("killed after " + std::to_string(microseconds) + " us, reported " + std::to_string(killed.reported));
    ASSERT_GT(killed.reported, 0);

    TestGame next;
    killed.handOver(next);
    ASSERT_TRUE(next.start());
    EXPECT_EQ(next.read->done, JobDoneBase::Done);
    const std::int32_t found = next.store().getInt(IntValues::Likes);
    EXPECT_TRUE(found == killed.reported || found == killed.reported + 1) << found;
    EXPECT_TRUE(next.errors.empty());
  }
}
