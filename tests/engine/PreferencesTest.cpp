#include "engine/content/Preferences.hpp"

#include "TestFolder.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Files.hpp"

#include <gtest/gtest.h>

#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>
#include <csignal>
#include <thread>

using engine::Preferences;

namespace {

// Runs `work` in a process of its own with an application whose data lie in `folder`.
template <class Work> pid_t start(const std::filesystem::path& folder, Work work) {
  const pid_t process = fork();
  if (process != 0) return process;
  {
    engine::ApplicationSettings settings;
    settings.dataFolder = folder;
    settings.bootScene.clear();
    settings.fixedFrameTime = 0.1f;
    engine::Application application(settings);
    work(application);
  }
  _exit(testing::Test::HasFailure() ? 1 : 0);
}

int statusOf(pid_t process) {
  int status = 0;
  waitpid(process, &status, 0);
  return status;
}

class PreferencesTest : public testing::Test {
protected:
  const TestFolder ownFolder;
  const std::filesystem::path& folder = ownFolder.path;
};

}  // namespace

TEST_F(PreferencesTest, AreThereAfterPauseAndQuit) {
  const auto quits = start(folder, [](auto& application) {
    Preferences::setInt("laps with blanks", -3);
    Preferences::setFloat("whole", 10);
    Preferences::setText("text", "ü \"quoted\"\n");
    Preferences::setInt("gone", 1);
    application.quit();
    application.step();
  });
  ASSERT_EQ(statusOf(quits), 0);
  const auto pauses = start(folder, [](auto& application) {
    EXPECT_EQ(Preferences::getInt("laps with blanks"), -3);
    EXPECT_EQ(Preferences::getFloat("whole"), 10);
    EXPECT_EQ(Preferences::getText("text"), "ü \"quoted\"\n");
    EXPECT_EQ(Preferences::getText("missing", "none"), "none");
    Preferences::remove("gone");
    application.pause(true);
    application.step();
    _exit(testing::Test::HasFailure() ? 1 : 0);  // the system ends a paused program without asking
  });
  ASSERT_EQ(statusOf(pauses), 0);
  const auto looks = start(folder, [](auto&) { EXPECT_FALSE(Preferences::has("gone")); });
  EXPECT_EQ(statusOf(looks), 0);
}

TEST_F(PreferencesTest, AKilledWriterLeavesOneWholeFile) {
  for (int round = 0; round < 20; ++round) {
    std::filesystem::remove(folder / "preferences.json.new");
    const auto writes = start(folder, [](auto&) {
      for (int i = 1;; ++i) {
        Preferences::setInt("first", i);
        Preferences::setText("filling", std::string(300000, 'x'));
        Preferences::setInt("last", i);
        if (!Preferences::flush()) _exit(1);
      }
    });
    const auto written = folder / "preferences.json.new";
    while (!std::filesystem::exists(written)) std::this_thread::yield();
    std::this_thread::sleep_for(std::chrono::microseconds(200 * round));
    kill(writes, SIGKILL);
    ASSERT_TRUE(WIFSIGNALED(statusOf(writes)));
    const auto reads =
        start(folder, [](auto&) { EXPECT_EQ(Preferences::getInt("first"), Preferences::getInt("last")); });
    EXPECT_EQ(statusOf(reads), 0);
    EXPECT_FALSE(std::filesystem::exists(folder / "preferences.json.damaged"));
  }
}

TEST_F(PreferencesTest, ADamagedFileIsSetAside) {
  engine::replaceFile(folder / "preferences.json", R"({"ints":[{"key":"laps","val)");
  const auto starts = start(folder, [](auto&) {
    EXPECT_EQ(Preferences::getInt("laps", 5), 5);
    Preferences::setInt("laps", 6);
    EXPECT_TRUE(Preferences::flush());
  });
  EXPECT_EQ(statusOf(starts), 0);
  EXPECT_EQ(engine::readFile(folder / "preferences.json.damaged")->size(), 27u);
  EXPECT_TRUE(std::filesystem::exists(folder / "preferences.json"));
}

TEST_F(PreferencesTest, WhatIsNoFileIsSetAside) {
  const auto file = folder / "preferences.json";
  for (const bool pipe : {false, true}) {
    std::filesystem::remove(file);
    pipe ? void(mkfifo(file.c_str(), 0600)) : std::filesystem::create_symlink(file, file);
    EXPECT_EQ(statusOf(start(folder, [](auto&) { Preferences::setInt("laps", 6); })), 0);
    EXPECT_TRUE(std::filesystem::is_regular_file(file));
  }
}
