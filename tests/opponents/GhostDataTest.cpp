/*
 * Checks how runs are stored, read back and shared out as ghosts. GhostDataRecorder turns metadata
 * and timed events into bytes, and GhostDataReader checks these bytes before it gives out events,
 * so many tests record a run, sometimes alter it, and read it again. After an alteration seal has
 * to come last where the checksum should still fit. The finder tests work on plain lists of runs
 * and need no bytes.
 */
#include "game/opponents/ghosts/GhostDataFinder.hpp"
#include "game/opponents/ghosts/GhostDataReader.hpp"
#include "game/opponents/ghosts/GhostDataRecorder.hpp"
#include "tests/opponents/AlteredRuns.hpp"
#include "tests/support/TestErrors.hpp"

#include <gmock/gmock.h>

#include <set>

using namespace Quennet::GhostData;
using engine::Vector3;

namespace {

// The values make the order of bytes visible: a duration of 1, 2, 3, 4, a different byte at each
// place of the player, and negative numbers for the sign.
const MetaData header{.multiplayerRaceId = 2,
    .locationId = 1,
    .spot = -3,
    .characterId = 200,
    .runDurationMillis = 0x01020304,
    .runLength = 800,
    .score = 7,
    .playerId = 0x1122334455667788,
    .timestamp = 9,
    .runId = -1,
    .customizationSlotChoices = {1},
    .customizationSlotColors = {0, 0, 0, 0, 0, 0, 0, 0, 0, -2}};

// Two events, the second of which ends the run. The result has 111 bytes, the last four of them
// the checksum.
Bytes shortRun() {
  GhostDataRecorder recorder(header, 0);
  recorder.Land_PosY(0x100, 1);
  recorder.endAt(0x200, {});
  return recorder.Serialize();
}

}  // namespace

TEST(GhostData, IsStoredByteForByte) {
  GhostDataRecorder recorder(header, 1);
  // Recorded for cycle 1, the time loses ten seconds: 10'000'256 is stored as 256, the bytes 0, 0,
  // 1, 0.
  recorder.Land_PosY(10'000'256, 1);
  // clang-format off
  std::vector<std::uint8_t> expected = {2,  0, 0, 0, 1,
      0, 0,  0, 2,  1,  0xFF, 0xFD,  0, 0, 0, 200,  1, 2, 3, 4,  0, 0, 3, 0x20,  0, 0, 0, 7,
      0x11, 0x22, 0x33, 0x44, 0x55, 0x66, 0x77, 0x88,  0, 0, 0, 9,  0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF,
      1, 0, 0, 0, 0, 0, 0, 0, 0, 0,  0, 0, 0, 0, 0, 0, 0, 0, 0, 0xFE,
      13,  0, 0, 1, 0,  0x3F, 0x80, 0, 0,
      0xEC, 0x86, 0x51, 0x3A};
  // clang-format on
  EXPECT_EQ(*recorder.Serialize(), expected);
}

TEST(GhostData, ReadsWhatWasRecordedAlsoAfterAnEarlierSerialize) {
  TestErrors errors;
  GhostDataRecorder recorder(header, 0);
  recorder.MoveLeft_PosX(1, -3);
  recorder.BeginRamp_RampData(2, {{1, 2, 3}, 0.5f});
  // The result is ignored: this call must neither close the recorder nor disturb the events that
  // follow.
  recorder.Serialize();
  recorder.ClimbStateEvent_PosZ(3, 2, 40);
  recorder.WallRunJump(4);
  recorder.JumpStateEvent_Pos_Modifier(5, 2, 4, 5, 6, 2.5f);
  recorder.Slide_PosY(6, 9);
  // The slide gives a height and no more, so x and z are still those of the jump before it.
  EXPECT_EQ(recorder.lastSyncPos, Vector3(4, 9, 6));
  recorder.Knockout_Pos3_AnimId_Vel3(7, {{7, 8, 9}, 4, {0, 1, 0}});
  // A knockout is final. The end and the landing are refused with an error, which leaves seven
  // events.
  recorder.endAt(8, {});
  recorder.Land_PosY(9, 0);
  EXPECT_THAT(errors.take(), testing::StartsWith("Knockout event already recorded "));

  GhostDataReader reader(recorder.Serialize(), false);
  ASSERT_TRUE(reader.IsValid());
  EXPECT_EQ(reader.metaData, header);
  ASSERT_EQ(reader.events.size(), 7u);
  EXPECT_EQ(reader.events[3].eventType, EventType::WallRun_Jump);
  EXPECT_EQ(reader.events[6].timestampMicros, 7);
  EXPECT_EQ(reader.ReadKnockoutData(6).ToString(), "7, 8, 9, 4, 0, 1, 0");
  EXPECT_EQ(reader.ReadFloat(0), -3);
  EXPECT_EQ(reader.ReadRampData(1).angle, 0.5f);
  EXPECT_EQ(reader.ReadClimbData(2).ToString(), "2, 40");
  EXPECT_EQ(reader.ReadModifiedJumpData(4).ToString(), "2, 4, 5, 6, 2.5");
}

TEST(GhostData, RefusesWhatIsWrongAndSaysWhy) {
  using Stream = std::vector<std::uint8_t>;
  // Five bytes for version and event count, then 63 of metadata.
  constexpr std::size_t firstEvent = 68;
  // Each event takes at least five bytes: 2130706434 of them need 10653532175 with the five at the
  // front, which does not fit into 32 bits. The last case is sealed again, so that the checksum
  // fits and the missing end is what gets refused.
  const std::pair<const char*, std::function<void(Stream&)>> cases[] = {
      {"Invalid version 0", [](Stream& s) { s.clear(); }},
      {"Invalid version 3", [](Stream& s) { s[0] = 3; }},
      {"Invalid data stream. length 111 events 0 min length expected 5", [](Stream& s) { s[4] = 0; }},
      {"Invalid data stream. length 111 events 2130706434 min length expected 10653532175",
          [](Stream& s) { s[1] = 0x7F; }},
      {"GhostData invalid EventType 40 MAX at index 0/1", [](Stream& s) { s[firstEvent] = 40; }},
      {"GhostData invalid EventType 0 None at index 0/1", [](Stream& s) { s[firstEvent] = 0; }},
      {"GhostData not valid. End position 107 data length 90", [](Stream& s) { s.resize(90); }},
      {"GhostData length mismatch. End position 111 data length 112", [](Stream& s) { s.push_back(0); }},
      {"GhostData checksum mismatch! calculated ", [](Stream& s) { s[firstEvent + 6] ^= 1; }},
      {"GhostData bad last event 13 Land_PosY", [](Stream& s) { s[4] = 1, s.resize(firstEvent + 13), seal(s); }},
  };
  for (const auto& [message, alter] : cases) {
    TestErrors errors;
    const Bytes bytes = shortRun();
    alter(*bytes);
    GhostDataReader reader(bytes, false);
    EXPECT_THAT(errors.take(), testing::StartsWith(message));
    EXPECT_FALSE(reader.IsValid()) << message;
    EXPECT_TRUE(reader.events.empty()) << message;
    // Reading from a refused run gives zero instead of reaching into the missing events.
    EXPECT_EQ(reader.ReadVector3(0), Vector3::zero) << message;
  }
}

TEST(GhostData, ReadsTheFirstVersionAndCodesWithoutAName) {
  const Bytes bytes = shortRun();
  (*bytes)[0] = 1;
  (*bytes)[4] = 3;
  (*bytes)[14] = 1;  // the character is 0x1C8 now
  // The first version has no timestamp, run id or slots, which are 4, 8 and 20 bytes. Then comes
  // an event with the unnamed code 39 and no data, the third one counted above.
  bytes->erase(bytes->begin() + 36, bytes->begin() + 68);
  bytes->insert(bytes->begin() + 36, {39, 0, 0, 0, 0});
  seal(*bytes);

  GhostDataReader reader(bytes, false);
  ASSERT_TRUE(reader.IsValid());
  MetaData expected = header;
  // The character stays 200, since this version uses the low byte of 0x1C8, which is 0xC8.
  expected.timestamp = expected.runId = expected.customizationSlotChoices[0] = expected.customizationSlotColors[9] = 0;
  EXPECT_EQ(reader.metaData.ToString(), expected.ToString());
  EXPECT_EQ(reader.ReadFloat(1), 1);
}

TEST(GhostData, ALocalTestTakesUnfinishedRuns) {
  GhostDataRecorder recorder(header, 0);
  EXPECT_EQ(GhostDataReader(recorder.Serialize(), true).metaData, header);
  recorder.Jump(1);
  // The run ends with a jump, which a reader that is not for a local test would refuse as a last
  // event.
  EXPECT_TRUE(GhostDataReader(recorder.Serialize(), true).IsValid());
}

TEST(GhostData, ASubstituteFallsAtTheStartOfItsCycle) {
  const GhostDataReader reader(GhostDataRecorder::CreateDummyKnockoutData(header, 1, 17, {}), false);
  ASSERT_EQ(reader.events.size(), 1u);
  // Time 0 less the ten seconds of cycle 1. The spot comes from the argument and replaces the -3
  // of the header.
  EXPECT_EQ(reader.events[0].timestampMicros, -10'000'000);
  EXPECT_EQ(reader.metaData.spot, 17);
}

TEST(GhostDataFinder, SpreadsTheRunsOverTheirDistances) {
  // Many runs are short, so the few that get further are preferred; but not the same range twice.
  const auto chosen = chooseGhostData(
      {{{1, 0}, {2, 10}, {3, 900}}, {}, {{4, 5}, {5, 890}, {6, 450}}, {{7, 20}}}, GhostDataFindMode::Linear);
  std::vector<std::int64_t> rows;
  for (const auto& run : chosen) rows.push_back(run.rowid);
  // The list without runs yields row 0. The third takes 450, as its 890 is in the range already
  // covered by 900.
  EXPECT_THAT(rows, testing::ElementsAre(3, 0, 6, 7));
  // A range is used twice when there is no other run to take.
  EXPECT_EQ(chooseGhostData({{{8, 100}}, {{9, 100}}}, GhostDataFindMode::Linear)[1].rowid, 9);
}

TEST(GhostDataFinder, GivesTheOthersTheRunsOfTheLeastCrowdedSpots) {
  const std::vector<GhostOnGrid> runs = {{1, 2}, {2, 2}, {3, 0}, {4, 3}, {5, 3}};
  std::vector<GhostOnGrid> grid = {{0, -1}, {1, 2}, {0, -1}, {0, -1}, {0, -1}, {0, -1}};
  takeMissingRuns(grid, runs, 3);
  // Spot 0 has a single run, while the spots 2 and 3 have two each, so its run is handed out
  // first.
  EXPECT_EQ(grid[0].rowid, 3);
  std::set<std::int64_t> rows;
  for (const GhostOnGrid& ghost : grid) {
    rows.insert(ghost.rowid);
    // A place that got no run has row 0, which would index before the start of runs.
    if (ghost.rowid == 0) continue;
    EXPECT_EQ(ghost.spot, runs[ghost.rowid - 1].spot);
  }
  // Four runs are left for five free places, so one stays empty. Row 1 is on the grid already and
  // is not given out again.
  EXPECT_THAT(rows, testing::ElementsAre(0, 1, 2, 3, 4, 5));
}
