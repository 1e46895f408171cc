/*
 * Tests the numbered slots in memory, their limits, the blob they are written to and the hash that
 * goes with it. `setInt()` and its like change slots and raise `generationCount`;
 * `GenerateSaveData()` turns the slots into bytes, and `LoadSave()` takes bytes back if their
 * generation is newer than the loaded one. Much is checked through the exact text of the log,
 * which `messages()` cuts to first lines. No test here starts the database.
 */
#include "game/persistence/save/UserData.hpp"

#include "game/persistence/save/SaveValueLimitsAsset.hpp"
#include "game/persistence/tables/SaveData.hpp"
#include "tests/support/TestDatabase.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using testing::StartsWith;
using Blob = std::vector<std::uint8_t>;

class UserDataTest : public testing::Test, public TestDatabase {
protected:
  // Time and frame number would differ from run to run and spoil the comparison of whole lines.
  UserDataTest() { Log::ShowTimestamp = Log::ShowFrameNumber = false; }
  // The log lines without what stands under them.
  std::vector<std::string> messages() const {
    std::vector<std::string> lines;
    for (const std::string& error : errors) lines.push_back(error.substr(0, error.find('\n')));
    return lines;
  }

  static Blob blobOf(UserDataBase& userData) {
    std::int32_t version = 0;
    Bytes bytes = userData.GenerateSaveData(version);
    EXPECT_EQ(version, 1);
    return *bytes;
  }
  // With one more generation than is loaded.
  static void load(UserDataBase& userData, const Blob& blob) {
    userData.LoadSave(1, 5, userData.generationCountLoaded + 1, copyBytes(blob));
  }

  UserData userData;
};

TEST_F(UserDataTest, CountsEveryAcceptedChange) {
  // Setting the same value again counts too, which makes five changes here. The sum wraps: 5 +
  // 2147483647 is 2147483652, and less 2^32 that is INT32_MIN + 4.
  userData.setInt(IntValues::Likes, 5);
  userData.setInt(IntValues::Likes, 5);
  EXPECT_EQ(userData.modifyInt(IntValues::Likes, INT32_MAX), INT32_MIN + 4);
  EXPECT_EQ(userData.modifyLong(LongValues::Mission_Timer, -7), -7);
  userData.setIntFlag(IntValueFlag::TutorialDone, true);
  EXPECT_EQ(userData.generationCount, 5);
  // Without recording, the int and the flag no longer count, but the stat still does.
  userData.recordChanges = false;
  userData.setInt(IntValues::Likes, 1);
  userData.setIntFlag(IntValueFlag::TutorialDone, false);
  EXPECT_EQ(userData.generationCount, 5);
  userData.setStat(RUNTIMESTAT::CountRuns, 3);
  EXPECT_EQ(userData.generationCount, 6);
  EXPECT_THAT(errors, IsEmpty());
}

TEST_F(UserDataTest, RefusesSlotsThatDoNotExist) {
  // Slot 0 is no slot and MAX is one past the last. A refused read or modify gives 0, and each of
  // the eight calls leaves one line in the log.
  userData.setInt(IntValues::None, 1);
  userData.setInt(IntValues::MAX, 1);
  EXPECT_EQ(userData.modifyInt(IntValues(-1), 1), 0);
  EXPECT_EQ(userData.getLong(LongValues::MAX), 0);
  userData.setFloat(0, 1);
  EXPECT_EQ(userData.getDouble(1), 0);
  userData.setStat(RUNTIMESTAT::None, 1);
  EXPECT_EQ(userData.getStat(RUNTIMESTAT::MAX), 0);
  EXPECT_THAT(messages(),
      ElementsAre("int value oob 0",
          "int value oob 430",
          "int value oob -1",
          "long value oob 6",
          "float value oob 0",
          "double value oob 1",
          "setStat value oob 0 None",
          "getStat value oob 41 MAX"));
  // Of five more lines two are written, 8 + 2 = 10: repeated slot errors are cut off. Flags are
  // not: both calls below add theirs.
  for (int i = 0; i < 5; ++i) userData.getInt(IntValues::MAX);
  EXPECT_THAT(errors, SizeIs(10));
  userData.setIntFlag(IntValueFlag::None, true);
  EXPECT_FALSE(userData.getIntFlag(IntValueFlag(960)));
  EXPECT_THAT(errors, SizeIs(12)) << "flags are always logged";
  EXPECT_EQ(userData.generationCount, 0);
}

TEST_F(UserDataTest, KeepsFlagsInTheirWords) {
  struct Case {
    std::int32_t flag;
    std::int32_t slot, frameworkSlot;
    std::uint32_t word;
  };
  // A flag lies in slot flag / 32 + 2 at bit flag % 32: 319 gives slot 11, bit 31. From flag 320
  // on the game puts its words ten slots higher than the framework class: 373 is word 11, bit 21,
  // so slot 13 in the framework and 23 in the game.
  for (const Case& c : {
           Case{8, 2, 2, 1u << 8},
           Case{31, 2, 2, 1u << 31},
           Case{319, 11, 11, 1u << 31},
           Case{320, 22, 12, 1},
           Case{373, 23, 13, 1u << 21},
       }) {
    SCOPED_TRACE(c.flag);
    UserData game;
    UserDataBase framework;
    for (UserDataBase* const store : {static_cast<UserDataBase*>(&game), &framework}) {
      const IntValues slot{store == &game ? c.slot : c.frameworkSlot};
      store->setIntFlag(IntValueFlag(c.flag), true);
      EXPECT_TRUE(store->getIntFlag(IntValueFlag(c.flag)));
      EXPECT_EQ(static_cast<std::uint32_t>(store->getInt(slot)), c.word);
      store->setInt(slot, -1);
      store->setIntFlag(IntValueFlag(c.flag), false);
      EXPECT_EQ(static_cast<std::uint32_t>(store->getInt(slot)), ~c.word);
    }
  }
}

TEST_F(UserDataTest, LimitsValues) {
  using Action = ValueOverLimitAction;
  struct Case {
    Action action;
    double below, inside, above, nan;  // what becomes of -5, 100, 250 and no number
  };
  for (const Case& c : {
           Case{Action::None, -5, 100, 250, NAN},
           Case{Action::Zero, 0, 100, 0, 0},
           Case{Action::Clamp, 1, 100, 100, 1},
           Case{Action::SetToValue, 7, 100, 7, 7},
       }) {
    SCOPED_TRACE(engine::nameOf(c.action));
    const auto limits = engine::createAsset<SaveValueLimitsAsset>();
    // Entry 0 is left empty; entry 1 has the range 1 to 100 and the value 7. Clamp turns 250 into
    // 100 and NaN into the lower end, SetToValue makes both 7.
    limits->intLimits = {{}, {1, 100, 7, c.action}};
    limits->doubleLimits = {{}, {1, 100, 7, c.action}};
    EXPECT_EQ(limits->checkInt(1, -5), c.below);
    EXPECT_EQ(limits->checkInt(1, 100), c.inside);
    EXPECT_EQ(limits->checkInt(1, 250), c.above);
    EXPECT_EQ(limits->checkDouble(1, 250), c.above);
    const double nan = limits->checkDouble(1, NAN);
    EXPECT_TRUE(nan == c.nan || (std::isnan(nan) && std::isnan(c.nan))) << nan;
    // There are two entries, so index 2 has no limit: the value passes unchanged and the log
    // tells.
    EXPECT_EQ(limits->checkInt(2, 1000), 1000);
    EXPECT_EQ(messages().back(), "SaveValueLimitsAsset int index oob 2");
  }
  EXPECT_TRUE(logged("Save value int limit enforced. Setting index 1 val 250 min 1 max 100 to 7"));
}

TEST_F(UserDataTest, WritesTheBlobByteForByte) {
  // Five big-endian counts: 430 ints (1 * 256 + 174), 1 float, 1 double, 6 longs and 41 stats. A
  // zero takes one byte as an int, long or stat, while the float and the double take their full 4
  // and 8, so the size is 20 + 430 + 4 + 8 + 6 + 41 = 509.
  Blob expected = {0, 0, 1, 174, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 6, 0, 0, 0, 41};
  expected.resize(509);
  EXPECT_EQ(blobOf(userData), expected);

  userData.setInt(IntValues::Version, -1);
  userData.setInt(IntValues::CustomBrinmo_Color_Skin, 300);
  userData.setLong(LongValues::UserNickname_SecondPart, 2);
  userData.setStat(RUNTIMESTAT::TotalAdsWatched, 64);
  // Ints, longs and stats are zigzag varints: -1 becomes 1, 2 becomes 4, and 64 becomes 128, which
  // needs two bytes, 0x80 and 1. 300 becomes 600, written as 0xD8 and 4. That second byte is
  // inserted last, as it shifts the offsets of all that follows.
  expected[20 + 1] = 1;
  expected[20 + 430 + 4 + 8 + 5] = 4;
  expected.back() = 0x80;
  expected.push_back(1);
  expected[20 + 429] = 0xD8;
  expected.insert(expected.begin() + 20 + 430, 4);
  EXPECT_TRUE(userData.mustBeSaved());
  EXPECT_EQ(blobOf(userData), expected);
  // Generating the blob counts as saving, so nothing is left to save.
  EXPECT_FALSE(userData.mustBeSaved());

  UserData loaded;
  load(loaded, expected);
  EXPECT_EQ(loaded.getInt(IntValues::CustomBrinmo_Color_Skin), 300);
  EXPECT_EQ(blobOf(loaded), expected);
  EXPECT_THAT(errors, IsEmpty());
}

TEST_F(UserDataTest, ReadsBlobsOfOtherSizesAndRefusesBrokenOnes) {
  for (int slot = 1; slot < 430; ++slot) userData.setInt(IntValues(slot), 1);
  const Blob whole = blobOf(userData);
  const auto changed = [&](auto change) {
    Blob blob = whole;
    change(blob);
    return blob;
  };
  constexpr std::ptrdiff_t endOfInts = 20 + 430;
  struct Case {
    const char* name;
    Blob blob;
    std::int32_t last;  // value afterwards, 5 before
    const char* error;
  };
  // An int more in the blob is skipped; one less leaves the last slot at its 5. Broken blobs must
  // change no slot, so Version stays 0 as well.
  for (const Case& c : {
           Case{"one int more",
               changed([](Blob& blob) {
                 ++blob[3];
                 blob.insert(blob.begin() + endOfInts, 9);
               }),
               1,
               ""},
           Case{"one int less",
               changed([](Blob& blob) {
                 --blob[3];
                 blob.erase(blob.begin() + endOfInts - 1);
               }),
               5,
               ""},
           Case{"a byte too many",
               changed([](Blob& blob) { blob.push_back(0); }),
               5,
               "LoadSave_v1 failed. valid True pos 509 length 510"},
           Case{"a byte missing",
               changed([](Blob& blob) { blob.pop_back(); }),
               5,
               "LoadSave_v1 failed. valid False pos 508 length 508"},
           Case{"empty", {}, 5, "Element count too large to fit data. count 0 elementSize 1 totalDataLength 0"},
           Case{"negative count",
               changed([](Blob& blob) { blob[4] = 0x80; }),
               5,
               "Negative count float values -2147483647"},
           Case{"count that fits nowhere",
               changed([](Blob& blob) { blob[8] = 0x7f; }),
               5,
               "Element count too large to fit data. count 2130706433 elementSize 8 totalDataLength 509"},
       }) {
    SCOPED_TRACE(c.name);
    errors.clear();
    UserData loaded;
    loaded.setInt(IntValues::CustomBrinmo_Color_Skin, 5);
    load(loaded, c.blob);
    EXPECT_EQ(loaded.getInt(IntValues::CustomBrinmo_Color_Skin), c.last);
    EXPECT_EQ(loaded.getInt(IntValues::Version), *c.error ? 0 : 1);
    // The generation of a refused blob counts as loaded too.
    EXPECT_EQ(loaded.generationCountLoaded, 1);
    EXPECT_EQ(errors.empty() ? "" : messages().front(), c.error);
  }
}

TEST_F(UserDataTest, TakesOnlyNewerBlobs) {
  userData.setInt(IntValues::Likes, 1);
  const Bytes blob = copyBytes(blobOf(userData));
  userData.setInt(IntValues::Likes, 2);
  userData.setInt(IntValues::Likes, 3);
  // Making the blob marked generation 1 as loaded, so the same number is refused. Generation 2 is
  // accepted although the slots have moved on to 3, and the count goes back to 2.
  userData.LoadSave(1, 5, 1, blob);
  userData.LoadSave(2, 5, 9, blob);
  EXPECT_THAT(
      messages(), ElementsAre("Tried to load same or older save data 1 loaded 1", "Unsupported save data version 2"));
  EXPECT_EQ(userData.getInt(IntValues::Likes), 3);
  userData.LoadSave(1, 5, 2, blob);
  EXPECT_EQ(userData.getInt(IntValues::Likes), 1) << "unsaved changes give way";
  EXPECT_EQ(userData.generationCount, 2);
}

TEST_F(UserDataTest, HashesTheBlobWithItsVersion) {
  using Quennet::Database::ReadSaveData;
  using Quennet::Database::UpdateSaveData;
  const Bytes blob = makeBytes({1, 2, 3});
  // The version goes into the hash, so the same bytes under version 2 do not match. Length and
  // null are checked apart, each with a line of its own in the log.
  const Bytes hash = UpdateSaveData::GenerateHash(blob, 1);
  std::string text;
  for (const std::uint8_t byte : *hash) text += "0123456789abcdef"[byte >> 4], text += "0123456789abcdef"[byte & 15];
  EXPECT_EQ(text,
      "5d329068376d4f6a4d3a2a6277037714343323a2d54f0b6d4606edf4e5e019ed5df2776f81793248bcbbf7a6cb1665edadd020742fd4d9ac"
      "bbe52d1fd75d824a");
  EXPECT_TRUE(ReadSaveData::CheckHash(1, blob, hash));
  EXPECT_FALSE(ReadSaveData::CheckHash(2, blob, hash));
  EXPECT_FALSE(ReadSaveData::CheckHash(1, makeBytes({1, 2, 4}), hash));
  EXPECT_FALSE(ReadSaveData::CheckHash(1, blob, makeBytes(63)));
  EXPECT_FALSE(ReadSaveData::CheckHash(1, nullptr, hash));
  EXPECT_THAT(messages(),
      ElementsAre(StartsWith("ReadSaveData hash not correct. Index "),
          StartsWith("ReadSaveData hash not correct. Index "),
          "ReadSaveData hash lengths mismatch. Expected 64 got 63",
          "saveData null True hash null False"));
}

}  // namespace
