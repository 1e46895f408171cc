/*
 * Runs a JobQueue frame by frame and compares the order in which its jobs were called. Jobs write
 * their name to a shared log, and frame() empties that log, updates the queue once and returns
 * what this one update wrote. The status a job returns decides whether the queue goes on within
 * the frame, and the budget limits how many calls fit into it.
 */
#include "game/framework/core/JobQueue.hpp"

#include "tests/support/TestWorld.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

namespace {

using Status = JobQueue::JobBase::UPDATE_STATUS;
using testing::ElementsAre;

// Frames have a fixed length here, so a job call costs a quarter of a millisecond of the budget.
class JobQueueTest : public testing::Test {
protected:
  // Does `calls` calls with this status, then one that is done.
  JobQueue::Callback job(std::string name, Status status = Status::Done, int calls = 0) {
    // The lambda is mutable because it counts down its own copy of calls, which lasts from one
    // call to the next.
    return [this, name, status, calls](JobQueue*) mutable {
      log.push_back(name);
      return calls-- > 0 ? status : Status::Done;
    };
  }
  std::vector<std::string> frame(float budget = 0.005f) {
    log.clear();
    queue.Update(budget);
    return log;
  }

  TestWorld world;
  JobQueue queue;
  std::vector<std::string> log;
};

TEST_F(JobQueueTest, StopsForTheFrameAsEachStatusSays) {
  queue.AddToQueue(job("a"));
  queue.AddToQueue(job("again", Status::CallAgain, 2));
  queue.AddToQueue(job("yield", Status::YieldFrame, 1));
  queue.AddToQueue(job("load", Status::AsyncLoad, 1));
  queue.AddToQueue(job("queue", Status::InQueue, 1));
  // CallAgain keeps the queue going in the same frame. The other unfinished statuses end the
  // frame, and the next one begins with the same job: "yield" is called at the end of this frame
  // and finishes at the start of the next.
  EXPECT_THAT(frame(), ElementsAre("a", "again", "again", "again", "yield"));
  EXPECT_THAT(frame(), ElementsAre("yield", "load"));
  EXPECT_THAT(frame(), ElementsAre("load", "queue"));
  EXPECT_FALSE(queue.AllDone());
  EXPECT_THAT(frame(), ElementsAre("queue"));
  EXPECT_TRUE(queue.AllDone());
  EXPECT_THAT(frame(), ElementsAre());
}

TEST_F(JobQueueTest, KeepsToItsBudget) {
  queue.AddToQueue(job("a", Status::CallAgain, 1'000'000));
  EXPECT_EQ(frame(0).size(), 1u) << "one call always happens";
  // 5 ms at a quarter of a millisecond for each call makes 20 calls.
  EXPECT_EQ(frame(0.005f).size(), 20u);
  EXPECT_EQ(frame(5).size(), 4000u) << "no budget is longer than a second";
}

TEST_F(JobQueueTest, InsertsAfterTheJobThatRuns) {
  queue.AddToQueue([this](JobQueue* running) {
    log.push_back("first");
    running->AddToQueue(job("end"));
    // With true a job goes right behind the running one, but after those inserted there before it,
    // so "next" stays ahead of "next but one". Without it the job goes to the very end.
    running->AddToQueue(job("next"), true);
    running->AddToQueue(job("next but one"), true);
    return Status::Done;
  });
  queue.AddToQueue(job("second", Status::YieldFrame, 1));
  queue.AddToQueue(job("third"));
  EXPECT_THAT(frame(), ElementsAre("first", "next", "next but one", "second"));
  // Between frames: behind the job that finishes next.
  queue.AddToQueue(job("late"), true);
  EXPECT_THAT(frame(), ElementsAre("second", "late", "third", "end"));
  queue.AddToQueue(job("alone"), true);
  EXPECT_FALSE(queue.AllDone());
  EXPECT_THAT(frame(), ElementsAre("alone"));
}

// The name is taken by value, so the routine has its own copy when it starts later. The log is
// only pointed to and has to outlive the routine.
engine::Routine writeOnce(std::vector<std::string>* log, std::string name) {
  log->push_back(name);
  co_await engine::nextFrame;
}

TEST_F(JobQueueTest, StandsStillWhileARoutineRuns) {
  queue.AddToQueue([this](JobQueue* running) {
    running->WaitUntilDone(writeOnce(&log, "outer"));
    running->WaitUntilDone(writeOnce(&log, "inner"));
    return Status::Done;
  });
  queue.AddToQueue(job("after"));
  // Neither routine has started yet, and "after" is held back as long as one of them is
  // unfinished.
  EXPECT_THAT(frame(), ElementsAre());
  std::vector<std::string> all;
  for (int i = 0; i < 5; ++i) {
    // The routines wait for the next engine frame, so the world has to move on between updates.
    // The one handed over last runs first, hence "inner" before "outer".
    world.frames();
    const auto logged = frame();
    EXPECT_LE(logged.size(), 1u);
    all.insert(all.end(), logged.begin(), logged.end());
  }
  EXPECT_THAT(all, ElementsAre("inner", "outer", "after"));
}

TEST_F(JobQueueTest, LogsAJobThatThrowsAndGoesOn) {
  const auto reached = std::make_shared<JobQueueJobs::IntReference>();
  // The return type is spelled out because a body that only throws would make it void, which does
  // not fit a job.
  const auto broken = queue.AddToQueue([](JobQueue*) -> Status { throw std::runtime_error("no bricks"); });
  queue.AddToQueue(std::make_shared<JobQueueJobs::SetIntReference>(reached, 7));
  testing::internal::CaptureStderr();
  frame();
  EXPECT_THAT(testing::internal::GetCapturedStderr(),
      testing::HasSubstr("JobQueue JobQueueJobs::MethodCall no bricks\nState 0 index 0\nstackTrace: "));
  EXPECT_TRUE(broken->IsDone());
  EXPECT_EQ(reached->Value, 7);
}

}  // namespace
