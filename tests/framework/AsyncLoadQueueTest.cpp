/*
 * Drives an AsyncLoadQueue by hand to check its limits, its order and what it does with loads that
 * hang. The late step, EndOfFrameStep, starts waiting loads and counts the time of running ones,
 * while FrameStep finishes those whose request is done. A planted queue replaces both ends of a
 * request: it notes each start and takes the answer to "done" from a set that the test fills.
 */
#include "game/framework/resources/AsyncLoadQueue.hpp"
#include "tests/support/TestMain.hpp"
#include "tests/support/TestWorld.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

namespace {

using testing::ElementsAre;

// Its requests are done when the test says so.
class PlantedQueue : public AsyncLoadQueue {
public:
  PlantedQueue() : AsyncLoadQueue("planted") {}

  std::vector<std::string> started;
  std::set<std::string> done;

  AsyncLoadPtr add(const std::string& path, std::uint8_t cost = 1) {
    const AsyncLoadPtr load = GetAsyncLoad(path, cost, true);
    // The request made below stands for no real asset, so the load has to be able to finish with
    // none.
    load->allowNullAsset = true;
    return load;
  }
  std::vector<AsyncLoadPtr> add(int count, std::uint8_t cost = 1) {
    std::vector<AsyncLoadPtr> loads;
    for (int i = 0; i < count; ++i) loads.push_back(add(std::to_string(i), cost));
    return loads;
  }
  // What one late step starts.
  std::vector<std::string> step() {
    // Only this clears the list. Steps made through pass() add to it, so restarts pile up behind
    // the first start.
    started.clear();
    EndOfFrameStep();
    return started;
  }

protected:
  void startRequest(AsyncLoad& load) override {
    load.request = engine::Builtin::loadAsync("nothing", engine::classInfo<engine::AssetObject>());
    started.push_back(load.path);
  }
  bool requestDone(const AsyncLoad& load) const override { return done.contains(load.path); }
};

class AsyncLoadQueueTest : public testing::Test {
protected:
  AsyncLoadQueueTest() : main(TestMain::create()) { main->makeErrorDialog(); }
  // So many late steps of a second each.
  void pass(int seconds) {
    // The queue takes the length of a step from this shared value, so no real time has to go by.
    MainBase::unscaledDeltaTimeMillis = 1000;
    for (int i = 0; i < seconds; ++i) queue.EndOfFrameStep();
  }

  TestWorld world;
  engine::Ref<TestMain> main;
  PlantedQueue queue;
};

TEST_F(AsyncLoadQueueTest, StartsFiveAFrameAndFifteenAtOnce) {
  queue.add(20);
  EXPECT_THAT(queue.step(), ElementsAre("0", "1", "2", "3", "4"));
  EXPECT_EQ(queue.step().size(), 5u);
  EXPECT_EQ(queue.step().size(), 5u);
  EXPECT_THAT(queue.step(), ElementsAre());
  // Fifteen are running and five wait. Finishing two makes room for just two more, "15" and "16",
  // although a step could start five.
  queue.done = {"0", "1"};
  queue.FrameStep();
  EXPECT_THAT(queue.step(), ElementsAre("15", "16"));
}

TEST_F(AsyncLoadQueueTest, ChargesLoadsByTheirCost) {
  queue.add(7, 0);
  queue.add("heavy", 40);
  queue.add("light");
  EXPECT_EQ(queue.step().size(), 8u) << "those without cost never reach a limit; the one that reaches it still starts";
  // The sum of the costs, not the number of loads: 7 * 0 + 40. "light" has to wait until the heavy
  // one is finished.
  EXPECT_EQ(queue.countOngoing, 40);
  EXPECT_THAT(queue.step(), ElementsAre());
}

TEST_F(AsyncLoadQueueTest, FinishesInTheOrderOfTheQueue) {
  const auto loads = queue.add(3);
  queue.step();
  queue.done = {"1", "2"};
  queue.FrameStep();
  // Its request is done, but "0" is ahead of it in the queue and still running.
  EXPECT_FALSE(loads[1]->isDone());
  queue.done.insert("0");
  queue.FrameStep();
  EXPECT_TRUE(loads[0]->isDone() && loads[1]->isDone() && loads[2]->isDone());
  std::int32_t waiting, running;
  EXPECT_TRUE(queue.AllDone(waiting, running));

  EXPECT_EQ(queue.add("1"), loads[1]) << "one path is loaded once";
  queue.ClearCache();
  EXPECT_NE(queue.add("1"), loads[1]);
}

TEST_F(AsyncLoadQueueTest, StartsStuckLoadsAgainAndThenWaits) {
  const auto load = queue.add("slow");
  EXPECT_THAT(queue.step(), ElementsAre("slow"));
  // The limit is five seconds for each try: nothing shows after four, and the fifth brings the
  // dialog and the second start.
  pass(4);
  EXPECT_EQ(main->shownError(), "");
  pass(1);
  EXPECT_NE(main->shownError(), "");
  pass(5);
  EXPECT_THAT(queue.started, ElementsAre("slow", "slow", "slow"));
  // The third time the limit passes is still logged, as retry 2, but starts nothing, so there are
  // three starts and three messages however long it lasts.
  pass(100);
  EXPECT_EQ(queue.started.size(), 3u);
  EXPECT_THAT(main->messages(),
      ElementsAre("AsyncLoad stuck slow progress 0.000000 retry 0",
          "AsyncLoad stuck slow progress 0.000000 retry 1",
          "AsyncLoad stuck slow progress 0.000000 retry 2"));
  EXPECT_FALSE(load->isDone());
  queue.done = {"slow"};
  queue.FrameStep();
  EXPECT_TRUE(load->isDone());
  EXPECT_EQ(main->shownError(), "");
}

TEST_F(AsyncLoadQueueTest, GivesUpWhatMayTimeOut) {
  const auto slow = queue.add("slow");
  const auto next = queue.add("next");
  slow->canTimeout = true;
  queue.done = {"next"};
  queue.step();
  // With canTimeout the load is finished without its asset after the same five seconds, with no
  // restart and no dialog. Its cost of 1 is given back, and "next", which was only held up by it,
  // can finish in the following step.
  pass(5);
  EXPECT_TRUE(slow->isDone());
  EXPECT_EQ(queue.countOngoing, 1);
  queue.FrameStep();
  EXPECT_TRUE(next->isDone());
  EXPECT_EQ(main->shownError(), "");
}

}  // namespace
