/*
 * Feeds ray hits into a LaneSlices cell and checks how it cuts a lane into free and blocked
 * stretches. Slices lie in a ring of fixed size, so the tests read them from the first index on
 * and let the ring run over.
 */
#include "game/runner/paths/PathSlices.hpp"

#include <gtest/gtest.h>

#include <cmath>
#include <sstream>
#include <vector>

namespace {

LaneSlices emptyCell() {
  LaneSlices cell;
  cell.Reset(Slice::FieldType::Good, Slice::GroundType::Grounded);
  return cell;
}

// "free 10 blocked 12 free 50": the kind of each slice and where it ends.
std::string describe(const LaneSlices& cell) {
  std::ostringstream text;
  for (int i = 0; i < cell.CountSlices; ++i) {
    const Slice& slice = cell.Slices[(cell.FirstSliceIndex() + i) % LaneSlices::MaxSlices];
    text << (i ? " " : "") << (slice.MyFieldType == Slice::FieldType::Good ? "free " : "blocked ") << slice.EndPosZ();
  }
  return text.str();
}

}  // namespace

TEST(LaneSlices, TurnsRaysOfFiftyMetresIntoSlices) {
  // Hits are given as entry and exit, in metres from the start of the lane. A gap of 0.5 between
  // two is closed, one of 2 stays free, and a hit inside another adds nothing. A block may reach
  // past its scan: 40 to 60 joins 55 to 70 of the next.
  const struct {
    std::vector<std::vector<RaycastHitEntryExit>> rays;
    const char* slices;
  } cases[] = {
      {{{}, {}}, "free 100"},
      {{{{10, 12}, {12.5f, 14}}}, "free 10 blocked 14 free 50"},
      {{{{10, 12}, {14, 16}}}, "free 10 blocked 12 free 14 blocked 16 free 50"},
      {{{{10, 30}, {12, 14}}}, "free 10 blocked 30 free 50"},
      {{{{40, 60}}, {}}, "free 40 blocked 60 free 100"},
      {{{{40, 120}}, {}}, "free 40 blocked 120"},
      {{{{40, 60}}, {{55, 70}, {80, 81}}}, "free 40 blocked 70 free 80 blocked 81 free 100"},
  };
  for (const auto& c : cases) {
    LaneSlices cell = emptyCell();
    float end = 0;
    // The end grows before it is passed, so the scans end at 50 and 100.
    for (const auto& ray : c.rays) cell.AddScan(ray, end += 50, 1, 0);
    EXPECT_EQ(describe(cell), c.slices);
  }
}

TEST(LaneSlices, FindsSlicesInARingThatHasGoneRound) {
  LaneSlices cell = emptyCell();
  EXPECT_EQ(cell.FindSlice(-1), -1);
  // Each call closes the running slice at z and opens the next one there. The 99 calls overfill
  // the ring, which drops its oldest slices.
  for (float z = 10; z < 1000; z += 10) cell.EndSlice(Slice::FieldType::Good, z, {}, 0);
  EXPECT_EQ(cell.CountSlices, LaneSlices::MaxSlices);
  for (const float z : {500.0f, 745.0f, 995.0f})
    EXPECT_EQ(cell.Slices[cell.FindSlice(z)].StartPosZ, std::floor(z / 10) * 10);
  // Metre 5 is long dropped, so the oldest slice left answers for it.
  EXPECT_EQ(cell.FindSlice(5), cell.FirstSliceIndex());

  cell.EndSlice(Slice::FieldType::Bad, 1000, {}, 5000);
  EXPECT_EQ(describe(cell), "free 990 free 1000 blocked 1000") << "all that lies behind is forgotten, but for two";
}
