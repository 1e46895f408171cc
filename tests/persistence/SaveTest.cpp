/*
 * Saves a number of likes, disturbs the file, its operations or its row, and checks what the next
 * start reads. `start()` leaves the outcome of reading in `read`, `save()` tells whether a write
 * was reported, and `stored()` and `putBack()` give the rounds of a loop the same file to begin
 * with. The file is exchanged or edited while the game is stopped: `stored()` stops it itself, the
 * other changes follow a `stop()`.
 */
#include "engine/base/Files.hpp"
#include "tests/persistence/FaultyFiles.hpp"
#include "tests/persistence/TestGame.hpp"

#include <gtest/gtest.h>

namespace {

using namespace Quennet::Database;

class SaveTest : public testing::Test, public TestGame {
protected:
  std::int32_t likes() { return store().getInt(IntValues::Likes); }
  // The file as it is while the game is left.
  std::vector<std::uint8_t> stored() {
    stop();
    return *engine::readFile(file());
  }
  // A journal left by the last round goes first, or SQLite could roll its pages back into the file
  // that is put here.
  void putBack(const std::vector<std::uint8_t>& stored) {
    std::filesystem::remove(file() + "-journal");
    engine::replaceFile(file(), stored);
  }

  FaultyFiles files;
};

// Whatever fails: the next start finds the last save that was reported as written, or one that was tried later.
TEST_F(SaveTest, FindsTheLastReportedSaveAfterAnyFault) {
  ASSERT_TRUE(start());
  ASSERT_TRUE(save(1));
  const std::vector<std::uint8_t> before = stored();
  for (const int times : {1, 2, FaultyFiles::always}) {
    bool failed = true;
    // Each round lets one more operation succeed before the fault. The loop ends with the first
    // round that reaches no fault, so the operations of the two saves and the stop have all had
    // their turn.
    for (int good = 0; failed; ++good) {
      SCOPED_TRACE("failing " + std::to_string(times) + " times after " + std::to_string(good) + " operations");
      putBack(before);
      ASSERT_TRUE(start());
      ASSERT_EQ(likes(), 1);
      files.fail(FaultyFiles::Any, good, times);
      std::int32_t reported = 1;
      for (const std::int32_t number : {2, 3})
        if (save(number)) reported = number;
      stop();
      failed = files.failures() > 0;
      files.repair();

      ASSERT_TRUE(start());
      // More than reported is fine: a save that was reported as failed may still have reached the
      // file.
      EXPECT_GE(likes(), reported);
      EXPECT_LE(likes(), 3);
      EXPECT_EQ(read->done, JobDoneBase::Done);
      stop();
      if (HasFailure()) return;
    }
  }
}

// The file and its journal keep the room that a save needs.
TEST_F(SaveTest, GoesOnSavingOnAFullDisk) {
  ASSERT_TRUE(start());
  ASSERT_TRUE(save(1));
  files.fillDisk();
  EXPECT_TRUE(save(2));
  ASSERT_TRUE(restart());
  EXPECT_TRUE(save(3));
  ASSERT_TRUE(restart());
  EXPECT_EQ(likes(), 3);
}

// Progress that cannot be read now may be readable at the next start.
TEST_F(SaveTest, NeverReplacesWhatItCouldNotRead) {
  ASSERT_TRUE(start());
  ASSERT_TRUE(save(50));
  const std::vector<std::uint8_t> before = stored();
  bool unread = false;
  for (int good = 0; good < 60; ++good) {
    SCOPED_TRACE(good);
    putBack(before);
    files.fail(FaultyFiles::Read, good, 3);
    ASSERT_TRUE(start());
    // Files work again before the saves below, so these are refused because the row was not read,
    // not because of a fault.
    files.repair();
    if (read->done == JobDoneBase::Done) {
      stop();
      continue;
    }
    unread = true;
    EXPECT_EQ(likes(), 0);
    EXPECT_FALSE(save(1));
    EXPECT_NE(run(store().SaveToDatabase(0, 0, nullptr, false))->done, JobDoneBase::Done);
    ASSERT_TRUE(restart());
    EXPECT_EQ(likes(), 50);
    stop();
  }
  EXPECT_TRUE(unread);
}

// The server gives a new account; nothing has changed since the last save when the game saves after that.
TEST_F(SaveTest, TakesTheProgressIntoANewAccount) {
  ASSERT_TRUE(start());
  ASSERT_TRUE(save(50));
  play();
  // The generation is the saved one already, yet the row has to be written again for account 77.
  data->savePlayerData({.asyncSave = true, .sendToServer = true});
  stop();
  ASSERT_TRUE(start());
  EXPECT_EQ(read->accountId, 77);
  EXPECT_EQ(likes(), 50);
}

TEST_F(SaveTest, RefusesARowThatWasChangedByHand) {
  for (const char* const change : {
           "rawData = x'00'",
           "rawData = zeroblob(length(rawData))",
           "version = 2",
           "hash = zeroblob(64)",
           "hash = NULL",
       }) {
    SCOPED_TRACE(change);
    ASSERT_TRUE(start());
    ASSERT_TRUE(save(50));
    stop();
    ASSERT_TRUE(this->change({std::string("UPDATE SaveData SET ") + change + ";"}));
    ASSERT_TRUE(start());
    EXPECT_EQ(read->done, JobDoneBase::CustomCheckFailed);
    EXPECT_EQ(likes(), 0);
    // Unlike a row that could not be read, one that fails its check may be replaced.
    EXPECT_TRUE(save(1));
    ASSERT_TRUE(restart());
    EXPECT_EQ(likes(), 1);
    stop();
  }
}

TEST_F(SaveTest, NeverReplacesANewerSaveWithAQueuedOne) {
  ASSERT_TRUE(start());
  store().setInt(IntValues::Likes, 1);
  const auto queued = store().SaveToDatabase(0, 0, nullptr, false);
  ASSERT_TRUE(save(2));
  // The job holds 1 like and an older generation. Run after the newer save, it reports Done but
  // leaves the row alone.
  EXPECT_EQ(run(queued)->done, JobDoneBase::Done);
  stop();
  ASSERT_TRUE(start());
  EXPECT_EQ(likes(), 2);
}

using ThreadsSaveTest = SaveTest;

TEST_F(ThreadsSaveTest, KeepsTheNewestOfManySaves) {
  ASSERT_TRUE(start());
  for (std::int32_t number = 1; number <= 200; ++number) {
    store().setInt(IntValues::Likes, number);
    // Each tenth save is written at once and overtakes those still queued; 200 is one of them, so
    // the end must not bring 199 back.
    const bool queued = number % 10 != 0;
    data->savePlayerData({.asyncSave = queued, .sendToServer = true});
  }
  stop();
  ASSERT_TRUE(start());
  EXPECT_EQ(likes(), 200);
}

}  // namespace
