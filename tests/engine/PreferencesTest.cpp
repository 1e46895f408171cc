/*
 * Checks what Preferences keeps on disk when programs end in good and bad ways. Each start of the
 * program is a forked process with an Application of its own on the test's folder, so nothing but
 * the files carries values from one start to the next. Between starts the test process cuts,
 * alters, renames or locks these files. Expectations inside a child reach the test only through
 * its exit status, so each child has to be waited for with statusOf.
 */
#include "engine/content/Preferences.hpp"

#include "tests/support/TestFolder.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Files.hpp"
#include "engine/base/Json.hpp"

#include <gtest/gtest.h>

#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>
#include <atomic>
#include <csignal>
#include <functional>
#include <thread>

using engine::Preferences;

namespace {

// Runs `work` in a process of its own with an application whose data lie in `folder`.
template <class Work> pid_t start(const std::filesystem::path& folder, Work work) {
  // The parent returns at once with the process id; only the child goes on below and never returns
  // to the test.
  const pid_t process = fork();
  if (process != 0) return process;
  {
    // The inner block ends the application before _exit, which itself runs no destructors.
    engine::ApplicationSettings settings;
    settings.dataFolder = folder;
    settings.bootScene.clear();
    settings.fixedFrameTime = 0.1f;
    engine::Application application(settings);
    work(application);
  }
  // A failed expectation is recorded in the child's own memory, which the parent cannot see, so it
  // is turned into exit code 1. _exit also keeps the child from running the remaining tests.
  _exit(testing::Test::HasFailure() ? 1 : 0);
}

// Blocks until the process is over and returns the raw status of waitpid: 0 only for an exit with
// code 0, something else after a failure or a signal.
int statusOf(pid_t process) {
  int status = 0;
  waitpid(process, &status, 0);
  return status;
}

struct Laps {
  int count = 0, best = 0;
  FIELDS(count, best)
};

class PreferencesTest : public testing::Test {
protected:
  // Each number is a save of its own.
  void saveLaps(std::initializer_list<int> numbers) {
    // Each flush moves the former file to preferences.json.previous. After {1, 2, 3} the file
    // holds 3 and the previous one 2, which is what the damage tests fall back on.
    const auto saves = start(folder, [&](auto&) {
      for (const int number : numbers) {
        Preferences::setInt("laps", number);
        Preferences::setText("record", engine::toJson(Laps{number, number}));
        EXPECT_TRUE(Preferences::flush());
      }
    });
    ASSERT_EQ(statusOf(saves), 0);
  }
  // What the next start finds; it is told of a loss or not.
  void expectLaps(int number, bool isLost = false) {
    const auto starts = start(folder, [&](auto&) {
      EXPECT_EQ(Preferences::getInt("laps"), number);
      EXPECT_EQ(Preferences::takeLossNotice(), isLost);
      // Taking the notice clears it, so a second call in the same start must return false.
      EXPECT_FALSE(Preferences::takeLossNotice());
    });
    EXPECT_EQ(statusOf(starts), 0);
  }
  std::string bytes(const std::string& name = "preferences.json") const {
    const auto read = engine::readFile(folder / name);
    return read ? std::string(read->begin(), read->end()) : "missing";
  }
  // Replaces the first `found` in the file.
  void overwrite(std::string_view found, std::string_view with) {
    // `found` has to occur in the file: otherwise find returns npos and replace throws
    // std::out_of_range.
    std::string text = bytes();
    text.replace(text.find(found), found.size(), with);
    engine::replaceFile(folder / "preferences.json", text);
  }

  // Has to stand before `folder`, which refers to its path; members are initialized in the order
  // of their declaration.
  const TestFolder ownFolder;
  const std::filesystem::path& folder = ownFolder.path;
};

}  // namespace

TEST_F(PreferencesTest, AreThereAfterPauseAndQuit) {
  // No flush is called in this test. The first child relies on quit and one step, the second on
  // pause and one step, after which it leaves through _exit without ending its application.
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

TEST_F(PreferencesTest, AKilledWriterLosesNothing) {
  // Memory mapped as shared is the same in parent and child after a fork, whereas an ordinary
  // variable would be copied. The mapping starts zeroed, so the count begins at 0.
  auto* const written = static_cast<std::atomic<int>*>(
      mmap(nullptr, sizeof(std::atomic<int>), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
  ASSERT_NE(written, MAP_FAILED);
  for (int round = 0; round < 40; ++round) {
    const int before = *written;
    const auto writes = start(folder, [&](auto&) {
      for (int i = before + 1;; ++i) {
        Preferences::setInt("first", i);
        // Odd rounds write 300000 characters between the two numbers, even rounds none, so that
        // kills meet both long and short saves.
        Preferences::setText("filling", std::string(round % 2 * 300000, 'x'));
        Preferences::setInt("last", i);
        if (!Preferences::flush()) _exit(1);
        *written = i;
      }
    });
    while (*written == before) std::this_thread::yield();
    // The loop above waits for at least one completed save in this round. The delay then grows
    // from 0 to 3900 microseconds over the rounds, to hit different moments of a save.
    std::this_thread::sleep_for(std::chrono::microseconds(100 * round));
    kill(writes, SIGKILL);
    // Makes sure that the writer was ended by the signal and did not leave through _exit(1) after
    // a failed flush.
    ASSERT_TRUE(WIFSIGNALED(statusOf(writes)));
    const auto reads = start(folder, [&](auto&) {
      // Both numbers are set before each flush, so different values would mean a mixture of two
      // saves.
      EXPECT_EQ(Preferences::getInt("first"), Preferences::getInt("last"));
      // More than *written is allowed: the kill may fall after flush has finished save 8 but
      // before the count goes from 7 to 8.
      EXPECT_GE(Preferences::getInt("last"), *written);
      EXPECT_FALSE(Preferences::takeLossNotice());
    });
    EXPECT_EQ(statusOf(reads), 0);
    EXPECT_FALSE(std::filesystem::exists(folder / "preferences.json.kept-1"));
  }
  munmap(written, sizeof *written);
}

TEST_F(PreferencesTest, AKillBetweenTheRenamesOfASaveLosesNothing) {
  saveLaps({1, 2});
  // Rebuilds by hand the moment at which the old file has its new name and the new one is not yet
  // in place. The next start must read 2 from the previous file and put it back.
  std::filesystem::rename(folder / "preferences.json", folder / "preferences.json.previous");
  expectLaps(2);
  EXPECT_EQ(bytes(), bytes("preferences.json.previous"));
  saveLaps({3});
  expectLaps(3);
  EXPECT_FALSE(std::filesystem::exists(folder / "preferences.json.kept-1"));
}

TEST_F(PreferencesTest, ADamagedFileCostsTheLastSaveOnly) {
  // The first two change the length. The other two swap one letter inside a name, which leaves the
  // JSON well formed, so that a check of the syntax alone would not notice them.
  const std::pair<const char*, std::function<void()>> damages[] = {
      {"cut", [&] { std::filesystem::resize_file(folder / "preferences.json", bytes().size() - 1); }},
      {"emptied", [&] { std::filesystem::resize_file(folder / "preferences.json", 0); }},
      {"the name of a list", [&] { overwrite("texts", "teyts"); }},
      {"the name of a key", [&] { overwrite("key", "kex"); }},
  };
  // Counts on through all damages, since they share one folder: the fourth damaged file must be
  // kept as kept-4.
  int copies = 0;
  for (const auto& [name, damage] : damages) {
    SCOPED_TRACE(name);
    saveLaps({1, 2, 3});
    damage();
    // Read before the next start, which sets the damaged file aside and puts a good one in its
    // place.
    const std::string damaged = bytes();
    expectLaps(2);
    EXPECT_EQ(bytes("preferences.json.kept-" + std::to_string(++copies)), damaged);
    expectLaps(2);
  }
}

TEST_F(PreferencesTest, WhatHasNoGoodCopyIsReportedOnce) {
  // A single save leaves no previous file to fall back on, so the value is the default 0 and the
  // loss is reported. The start after that finds 0 without a notice.
  saveLaps({1});
  overwrite("{", "(");
  expectLaps(0, true);
  expectLaps(0);
  EXPECT_EQ(bytes("preferences.json.kept-1").front(), '(');

  saveLaps({1, 2});
  overwrite("{", "(");
  // Now the previous file is damaged as well. Both are kept, the newer one as kept-2 and this one,
  // cut to 5 bytes, as kept-3.
  std::filesystem::resize_file(folder / "preferences.json.previous", 5);
  expectLaps(0, true);
  expectLaps(0);
  EXPECT_EQ(bytes("preferences.json.kept-2").front(), '(');
  EXPECT_EQ(bytes("preferences.json.kept-3").size(), 5u);
}

TEST_F(PreferencesTest, ADamagedRecordComesFromThePreviousFile) {
  const auto expectRecord = [&](int count) {
    const auto starts = start(folder, [&](auto&) {
      const auto laps = Preferences::getRecord<Laps>("record");
      EXPECT_EQ(laps ? laps->count : 0, count);
      EXPECT_EQ(Preferences::getInt("laps"), 3);
      // Gives the application something new to save. The second call checks that the record
      // recovered from the previous file is still found afterwards.
      Preferences::setInt("unrelated", count);
    });
    EXPECT_EQ(statusOf(starts), 0);
  };
  // The record is a text inside the JSON, so its quotes are escaped in the file. Only the record
  // suffers: "laps" must still be 3 from the current file, while the record's count falls back to
  // 2.
  for (const char* const damaged : {R"(\"count\":)", R"(\"count\";3)", R"(\"counu\":3)"}) {
    SCOPED_TRACE(damaged);
    saveLaps({1, 2, 3});
    overwrite(R"(\"count\":3)", damaged);
    expectRecord(2);
    expectRecord(2);
  }
}

TEST_F(PreferencesTest, ARecordOfANewerVersionIsRead) {
  const auto saves = start(folder, [](auto&) {
    // Both records have a field that Laps does not know and lack `best`. The previous one is
    // therefore no better, and the last save with 3 must win.
    for (const char* const record : {R"({"count":2,"newer":1})", R"({"count":3,"newer":1})"}) {
      Preferences::setText("record", record);
      EXPECT_TRUE(Preferences::flush());
    }
  });
  ASSERT_EQ(statusOf(saves), 0);
  const auto starts = start(folder, [](auto&) { EXPECT_EQ(Preferences::getRecord<Laps>("record")->count, 3); });
  EXPECT_EQ(statusOf(starts), 0);
}

TEST_F(PreferencesTest, AFileThatCannotBeReadIsLeftAlone) {
  saveLaps({1, 2});
  const std::string whole = bytes();
  const auto file = folder / "preferences.json", device = folder / "device-id";
  const std::string id(32, 'a');
  engine::replaceFile(device, id);
  for (const auto& unreadable : {file, device}) ASSERT_EQ(chmod(unreadable.c_str(), S_IWUSR), 0);
  const auto starts = start(folder, [&](auto&) {
    // Permissions do not stop root, so the child hands the files to another user and becomes that
    // user. The chown has to come first, as it needs the rights that seteuid gives up.
    if (geteuid() == 0) {  // who can read them nevertheless
      constexpr uid_t nobody = 65534;
      for (const auto& path : {folder, file, device}) EXPECT_EQ(chown(path.c_str(), nobody, nobody), 0);
      EXPECT_EQ(seteuid(nobody), 0);
    }
    EXPECT_NE(engine::System::deviceId(), id);
    Preferences::setInt("laps", 9);
    // Saving is refused rather than replacing a file whose content is unknown. That is a failed
    // write and no loss, so no notice is given.
    EXPECT_FALSE(Preferences::flush());
    EXPECT_TRUE(Preferences::writingFailed());
    EXPECT_FALSE(Preferences::takeLossNotice());
  });
  EXPECT_EQ(statusOf(starts), 0);
  // Gives the test process its right to read back, so that it can compare the bytes with those
  // from before.
  for (const auto& unreadable : {file, device}) ASSERT_EQ(chmod(unreadable.c_str(), 0644), 0);
  EXPECT_EQ(bytes(), whole);
  EXPECT_EQ(bytes("device-id"), id);
  expectLaps(2);
}

TEST_F(PreferencesTest, WhatIsNoFileIsSetAside) {
  const auto file = folder / "preferences.json";
  for (const bool pipe : {false, true}) {
    std::filesystem::remove(file);
    // A link to itself cannot be resolved. A pipe opens, but an ordinary open for reading waits
    // until somebody writes, so a start that did this would hang here.
    pipe ? void(mkfifo(file.c_str(), 0600)) : std::filesystem::create_symlink(file, file);
    EXPECT_EQ(statusOf(start(folder, [](auto&) { Preferences::setInt("laps", 6); })), 0);
    EXPECT_TRUE(std::filesystem::is_regular_file(file));
  }
}
