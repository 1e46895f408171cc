/*
 * Checks which errors Log prints, which it reports and on which thread. Main stands in for the
 * game: its reporter table tells the main thread apart, queues calls from other threads and keeps
 * what is sent. Errors reach Log through WriteError or through the engine's log hook, and those of
 * other threads are sent once runCalls empties the queue. Log and Main are static, so the fixture
 * resets them for each test.
 */
#include "game/framework/core/Log.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <deque>
#include <mutex>
#include <stdexcept>
#include <thread>
#include <vector>

namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

// A main behaviour that keeps what it is told.
struct Main {
  // Taken while statics are initialized, so it is the thread that enters main and runs the tests.
  static inline const std::thread::id thread = std::this_thread::get_id();
  static inline std::mutex mutex;
  static inline std::deque<std::function<void()>> calls;
  static inline std::vector<std::string> sent;
  static inline std::vector<std::string> stacks;
  static inline void (*whileRefreshing)() = nullptr;

  static constexpr Log::Reporter reporter = {
      [] { return std::this_thread::get_id() == thread; },
      [](std::function<void()> call) {
        // Several threads may queue calls at once.
        const std::lock_guard lock(mutex);
        calls.push_back(std::move(call));
      },
      [] {
        if (whileRefreshing) whileRefreshing();
      },
      [] { return std::string("state: fine"); },
      [](std::string_view message, std::string_view stack) {
        sent.emplace_back(message);
        stacks.emplace_back(stack);
      },
  };

  static void runCalls() {
    // A call is removed only after it has run, so it isn't destroyed while running. The mutex is
    // not taken, so the threads that add calls must have been joined before.
    for (; !calls.empty(); calls.pop_front()) calls.front()();
  }
  static void forget() {
    calls.clear();
    sent.clear();
    stacks.clear();
    whileRefreshing = nullptr;
  }
};

class ThreadsLogTest : public testing::Test {
protected:
  ThreadsLogTest() {
    Log::ShowTimestamp = false;
    Log::ShowFrameNumber = false;
    // Log counts this down with each report, so it has to be filled up again for each test.
    Log::ExceptionsToLog = Log::maxReports;
    Main::forget();
    Log::setReporter(&Main::reporter);
    engine::setLogHook(Log::HandleLog);
  }
  ~ThreadsLogTest() override {
    // The hook goes first, so nothing the engine logs reaches Log while the reporter is being
    // taken away.
    engine::setLogHook({});
    Log::setReporter(nullptr);
  }
  static std::string consoleOf(const std::function<void()>& action) {
    testing::internal::CaptureStderr();
    action();
    return testing::internal::GetCapturedStderr();
  }
};

TEST_F(ThreadsLogTest, ReportsTenErrorsASession) {
  const std::string console = consoleOf([] {
    for (int i = 1; i <= 11; ++i) Log::WriteError("error " + std::to_string(i));
  });
  EXPECT_EQ(Main::sent.size(), 10u);
  // The eleventh error is over the limit: it is still printed, together with the state, but not
  // sent.
  EXPECT_THAT(console, HasSubstr("error: error 11\nstate: fine"));
  Log::ExceptionsToLog = Log::maxReports;
  Log::WriteError("in the next session");
  EXPECT_EQ(Main::sent.back(), "in the next session");
}

TEST_F(ThreadsLogTest, OnlyPrintsAnErrorInsideAReport) {
  // Runs in the middle of reporting "outer". The inner error must be printed without starting a
  // report of its own, and the exception must not keep the outer one from being sent.
  Main::whileRefreshing = [] {
    Log::WriteError("inner", "there");
    throw std::runtime_error("no state");
  };
  const std::string console = consoleOf([] { Log::WriteError("outer"); });
  EXPECT_THAT(Main::sent, ElementsAre("outer"));
  EXPECT_THAT(console, AllOf(HasSubstr("inner\nstacktrace:there"), HasSubstr("Set custom metadata failed no state")));
  // Just the outer error uses up a report, and the lock has to be free again in spite of the
  // exception.
  EXPECT_EQ(Log::ExceptionsToLog, Log::maxReports - 1);
  EXPECT_FALSE(Log::IsLockHeld());
}

TEST_F(ThreadsLogTest, CarriesErrorsOfOtherThreadsToTheMainThread) {
  std::vector<std::thread> threads;
  for (int i = 0; i < 8; ++i)
    threads.emplace_back([] {
      for (int j = 0; j < 20; ++j) Log::WriteError("lost packet", "receiver");
    });
  for (std::thread& thread : threads) thread.join();
  // The 160 errors of the eight threads wait in the queue; of these, 10 are sent when it runs.
  EXPECT_TRUE(Main::sent.empty());
  Main::runCalls();
  EXPECT_EQ(Main::sent.size(), 10u);
  EXPECT_THAT(Main::sent, testing::Each("Thread lost packet"));
  EXPECT_THAT(Main::stacks, testing::Each("receiver"));
}

TEST_F(ThreadsLogTest, ReportsWhatTheEngineLogs) {
  engine::logWarning("no matter");
  engine::logError("no sound");
  engine::log(engine::LogType::Exception, "missing reference", "door");
  std::thread([] { engine::logError("no texture"); }).join();
  Main::runCalls();
  // The warning is left out. The type the engine gives comes before the message, and "Thread"
  // comes first for an error from another thread.
  EXPECT_THAT(Main::sent, ElementsAre("Error: no sound", "Exception: missing reference", "Thread Error: no texture"));
  // An error logged without a stack gets a text that starts with "null", while a given stack is
  // passed on as it is.
  EXPECT_THAT(Main::stacks[0], testing::StartsWith("null "));
  EXPECT_EQ(Main::stacks[1], "door");
}

TEST_F(ThreadsLogTest, DecoratesAsSwitchedOn) {
  Log::FrameCount = 42;
  EXPECT_EQ(Log::ModifyMessage("boom"), "boom");
  Log::ShowFrameNumber = true;
  EXPECT_EQ(Log::ModifyMessage("boom"), "42       boom");
  Log::ShowTimestamp = true;
  // The frame number gets an "f" in front only when a time precedes it. The dots in the pattern
  // stand for the digits of the time.
  EXPECT_THAT(Log::ModifyMessage("boom"), testing::MatchesRegex("..:..:..\\.... f42       boom"));
  Log::ShowFrameNumber = false;
  EXPECT_THAT(Log::ModifyMessage("boom"), testing::MatchesRegex("..:..:..\\....       boom"));

  Log::detailedDebugLevels = Log::DNetwork;
  EXPECT_TRUE(Log::ShowDebugDetailed(Log::DNetwork));
  // Every level asked for has to be switched on; one out of two is not enough.
  EXPECT_FALSE(Log::ShowDebugDetailed(Log::DNetwork | Log::DDatabase));
}

}  // namespace
