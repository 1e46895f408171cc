/*
 * Checks the queue that carries calls from any thread to the main thread: order, the limit for
 * each frame, the number that may wait and calls that throw. Queued calls run while the world's
 * frames pass.
 */
#include "tests/support/TestMain.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

#include <array>
#include <stdexcept>
#include <thread>
#include <vector>

namespace {

class ThreadsCallsTest : public testing::Test {
protected:
  ThreadsCallsTest() { TestMain::create(); }
  TestWorld world;
};

TEST_F(ThreadsCallsTest, RunsEveryCallOfManyThreadsInOrder) {
  constexpr int threadCount = 8, callsEach = 1000;  // fewer than may wait
  std::array<int, threadCount> next{};
  int wrong = 0, run = 0;
  std::vector<std::thread> threads;
  for (int t = 0; t < threadCount; ++t)
    threads.emplace_back([&, t] {
      for (int i = 0; i < callsEach; ++i)
        MainBase::CallOnMainThread([&, t, i] {
          // Needs no lock, because the calls run on the main thread one after another. Order is
          // only promised among the calls of one thread.
          wrong += next[t]++ != i || !MainBase::IsMainThread();
          ++run;
        });
    });
  // Runs frames while the threads still add calls; the frame limit keeps a lost call from hanging
  // the test.
  for (int frame = 0; frame < 2000 && run < threadCount * callsEach; ++frame) {
    const int before = run;
    world.frames();
    EXPECT_LE(run - before, 6);
  }
  for (std::thread& thread : threads) thread.join();
  for (int frame = 0; frame < 2000 && run < threadCount * callsEach; ++frame) world.frames();
  EXPECT_EQ(run, threadCount * callsEach);
  EXPECT_EQ(wrong, 0);
}

TEST_F(ThreadsCallsTest, LosesOnlyWhatIsTooMuch) {
  int run = 0;
  MainBase::CallOnMainThread([] { throw std::runtime_error("no bricks"); });
  // With the throwing call 10'001 are queued, but 10'000 may wait, so the last is dropped. The
  // first frame runs six, the throwing one and 5 of these, and in the end 9999 have run.
  for (int i = 0; i < 10'000; ++i) MainBase::CallOnMainThread([&run] { ++run; });
  world.frames();
  EXPECT_EQ(run, 5) << "a call that throws keeps no other from running";
  world.frames(2000);
  EXPECT_EQ(run, 9999);
}

}  // namespace
