/*
 * Checks that a ThreadedJob works on its own thread and reports its end to the caller who polls
 * Update, and that it can be ended early.
 */
#include "game/framework/core/ThreadedJob.hpp"

#include <gtest/gtest.h>

#include <chrono>
#include <limits>
#include <thread>

namespace {

class Search : public ThreadedJob {
public:
  explicit Search(long wanted_) : wanted(wanted_) {}
  // Stops the thread here, because in the base's destructor steps and the ThreadFunction override
  // would already be gone while the thread still used them.
  ~Search() override { stop(); }
  void ThreadFunction() override {
    while (!aborted && steps < wanted) ++steps;
  }
  void OnFinished() override { ++finished; }

  const long wanted;
  long steps = 0;
  int finished = 0;
};

// Polls about once a millisecond and gives up after 10'000 tries, so a stuck job fails the test.
bool waitFor(ThreadedJob& job) {
  for (int i = 0; i < 10'000; ++i) {
    if (job.Update()) return true;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return false;
}

TEST(ThreadsJobTest, HandsItsResultsToTheCaller) {
  Search search(100'000);
  EXPECT_FALSE(search.Update());
  search.Start();
  ASSERT_TRUE(waitFor(search));
  EXPECT_EQ(search.steps, search.wanted);
  EXPECT_EQ(search.finished, 1);
}

TEST(ThreadsJobTest, EndsEarlyWhenAskedOrDropped) {
  constexpr long endless = std::numeric_limits<long>::max();
  Search search(endless);
  search.Start();
  search.Abort();
  EXPECT_TRUE(waitFor(search));
  // The temporary dies at the end of this statement, so its destructor has to end a search that
  // would otherwise go on practically forever.
  Search(endless).Start();
}

}  // namespace
