// Runners and solid obstacles: nobody gets into one, is carried by nothing, or is paid twice for one contact. `Course`
// checks this after every frame; these tests only lead the hero to the places where it is difficult.
#include "game/meta/progress/RaceModule.hpp"
#include "game/runner/skills/LikesSystem.hpp"
#include "game/runner/skills/PlayerSkills.hpp"
#include "game/runner/skills/StatSystem.hpp"
#include "tests/runner/Course.hpp"
#include "tools/races/RoundWatch.hpp"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>

namespace {

using enum SWIPETYPE;
using State = MOVEMENTSTATE;

// A frame at 15 a second covers almost ten times the way of one at 144, so a contact that falls
// inside one long frame is spread over several short ones.
constexpr float frameRates[] = {15, 30, 60, 144};

}  // namespace

// The stack begins at 12 m in the left lane, as a cell is 6 m long. The swipe to the left comes at
// 9 to 10.5 m and the one down at 14 m, when he is already beside the stack.
TEST(Solids, OneSwipeIntoTheSideOfARedStackHasOneReaction) {
  Course course(PLAYMODE::multiplayer);
  const std::vector<LikesAsset::Action>& prices = LikesSystem::Instance->LikesAsset->Actions;
  const std::int32_t oneWallRun = prices.at(engine::toInt(LikesAsset::ActionType::WallRun)).MaxEmojiCount;
  int hits = 0;
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    for (float ahead = 1.5f; ahead <= 3; ahead += 0.25f) {
      SCOPED_TRACE(testing::Message() << ahead << " m before it at " << rate << " frames a second");
      course.lay({"..x", ".", "."});
      // Read anew for each pass, so that the limit holds for this contact alone, whatever earlier
      // passes have paid.
      const std::int32_t likes = RaceModule::Instance()->likesCurrent;
      const Course::Run run = course.play(50, {{12 - ahead, Left}, {14, Down}});
      EXPECT_LE(RaceModule::Instance()->likesCurrent, likes + oneWallRun);
      if (run.states.find("WallRun") == std::string::npos) continue;  // it was early or late enough to miss the side
      ++hits;
      // The first and the last place of the word are the same only if it occurs once.
      EXPECT_EQ(run.states.find("WallRun"), run.states.rfind("WallRun")) << run.states;
      EXPECT_LT(run.highest, 3);
      EXPECT_NEAR(course.place().x, 0, 0.01f);
    }
  }
  // Passes that miss the side are skipped above. Without this count the test would still succeed
  // if all 28 of them missed.
  EXPECT_GT(hits, 5);
}

TEST(Solids, ASwipeDownLeavesTheWayBackFromARedStackAsItIs) {
  Course course;
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    // The swipe to the left is always 3 m earlier, at 9 to 11.75 m. So the swipe down comes at
    // different moments of the contact and of the way back to the middle lane, where x is 0.
    for (float down = 12; down < 15; down += 0.25f) {
      SCOPED_TRACE(testing::Message() << "down at " << down << " m, rate " << rate);
      course.lay({"..x", ".", "."});
      const std::string states = course.play(30, {{down - 3, Left}, {down, Down}}).states;
      if (states.find("WallRun") != std::string::npos) {
        EXPECT_NEAR(course.place().x, 0, 0.01f) << states;
      }
    }
  }
}

// The wall starts 0 to 66 m ahead, and the boost changes how soon he arrives, so he meets it at
// different points of its way. The rules are those that Course checks after each frame.
TEST(Solids, AWallThatSlidesPushesWhomItMeets) {
  Course course;
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    for (const float boost : {1.0f, 1.5f})
      for (int cells = 0; cells < 12; ++cells) {
        SCOPED_TRACE(testing::Message() << cells << " cells ahead, speed " << boost << ", rate " << rate);
        const std::string lane = std::string(static_cast<std::size_t>(cells), '.') + "m";
        course.lay({lane, ".", "."});
        course.runner().SpeedBoostModifier = boost;
        // Three cells from the start of the wall's cell: with 11 cells ahead the wall is at 66 m
        // and the run ends at 84 m.
        course.play(static_cast<float>(cells + 3) * Course::cell);
      }
  }
}

TEST(Solids, ANudgeByAWallThatSlidesDelaysNoJump) {
  Course course;
  int nudges = 0;
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    for (float start = -12; start < -8; start += 0.2f) {  // the earlier he starts, the longer the wall touches him
      SCOPED_TRACE(testing::Message() << "from " << start << " m at " << rate << " frames a second");
      course.lay({".m", ".", "."});
      course.play(start);
      float furthest = 0;
      // The callback does two jobs: it notes how far he was pushed aside, and it stops the run in
      // the frame in which the jump begins. The place read afterwards is therefore where he took
      // off.
      const Course::Run run = course.play(20, {{9, Up}}, [&] {
        furthest = std::max(furthest, course.place().x);
        return Course::runner().IsIn(State::Jumping);
      });
      if (run.states != "Jumping" || furthest < 0.01f || furthest > 0.09f) continue;  // missed, or pushed aside
      ++nudges;
      // The swipe is due at 9 m, and three frames of running are allowed for the jump to begin. At
      // 15 frames a second that is the way of 0.2 s, at 60 only that of 0.05 s.
      EXPECT_LT(course.place().z, 9 + 3 * course.runner().CurrentMovementSpeed() / rate);
    }
  }
  // Only passes with a push of 1 to 9 cm count; this makes sure that the range of starts still
  // produces some.
  EXPECT_GT(nudges, 5);
}

// Measures an undisturbed slide first, then slides during which the wall has pushed the hero off
// the middle of his lane. Both must last equally long, though he moves back sideways in the
// second.
TEST(Solids, TheWayBackToTheMiddleOfTheLaneEndsNoSlide) {
  const auto isSliding = [] { return Course::runner().IsIn(State::Sliding); };
  Course course;
  int pushed = 0;
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    course.lay({"."});
    // This run ends as soon as he slides and the next as soon as he no longer does, so the seconds
    // of the second are those of the slide alone. They are measured for each frame rate, because a
    // slide ends on a whole frame.
    course.play(20, {{9, Down}}, isSliding);
    const float wholeSlide = course.play(40, {}, [&] { return !isSliding(); }).seconds;
    for (float start = -12; start < -8; start += 0.1f) {
      SCOPED_TRACE(testing::Message() << "from " << start << " m at " << rate << " frames a second");
      course.lay({".m", ".", "."});
      course.play(start);
      const std::string states = course.play(20, {{8, Down}}, isSliding).states;
      if (states != "Sliding" || course.place().x < 0.1f) continue;  // the wall has missed him, or he runs along it
      ++pushed;
      // Two frames of tolerance: 0.13 s at 15 frames a second, but only 0.014 s at 144.
      EXPECT_NEAR(course.play(40, {}, [&] { return !isSliding(); }).seconds, wholeSlide, 2 / rate);
    }
  }
  EXPECT_GT(pushed, 0);
}

TEST(Solids, AWallThatSlidesPushesNobodyOffTheTrack) {
  Course course(PLAYMODE::multiplayer);
  const float outermost = LevelController::GetLaneXPos(LevelController::MaxLane(), 1);
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    for (float breath = 4.15f; breath < 4.35f; breath += 0.05f) {
      SCOPED_TRACE(testing::Message() << "out of breath after " << breath << " s at " << rate << " frames a second");
      // Seven lanes, with the hero in the fourth. Three swipes to the right take him through the
      // lane of the wall, the sixth, to the last one, where there is no lane left to be pushed to.
      course.lay({".", ".", ".", ".", ".", "............m", "."});
      course.level().playerSkills->SetStamina(breath);  // then the hero stands beside the wall, which comes to his lane
      float furthest = 0;
      // The callback only watches; as it returns false, it never ends the run.
      course.play(90, {{-9, Right}, {-1, Right}, {7, Right}}, [&] {
        furthest = std::max(furthest, course.place().x);
        return false;
      });
      // This fails in both directions: if he is pushed beyond the last lane, and also if he never
      // reaches it, which would make the pass worthless.
      EXPECT_NEAR(furthest, outermost, 0.01f);
    }
  }
}

TEST(Solids, AWallThatSlidesAfterARunnerStartsNoSecondWallRun) {
  Course course(PLAYMODE::multiplayer);
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    for (float ahead = 0.5f; ahead <= 1; ahead += 0.25f) {
      SCOPED_TRACE(testing::Message() << ahead << " m before it at " << rate << " frames a second");
      course.lay({".", "........m", "."});  // it comes back to the middle lane when the hero reaches it
      const std::string states = course.play(60, {{48 - ahead, Right}}).states;
      // Must be checked as well: without any wall run both searches below would find nothing and
      // agree.
      EXPECT_THAT(states, testing::HasSubstr("WallRun"));
      EXPECT_EQ(states.find("WallRun"), states.rfind("WallRun")) << states;
    }
  }
}

TEST(Solids, AWallThatCatchesARunnerTwicePaysOnce) {
  Course course(PLAYMODE::multiplayer);
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    // The swipe comes at about 50 to 51.5 m, before the wall's cell at 54 m, and the run ends at
    // 66 m, one cell behind it. Steps of 0.1 m are needed because both contacts must fall into one
    // pass.
    for (float ahead = 2.5f; ahead < 4; ahead += 0.1f) {
      SCOPED_TRACE(testing::Message() << ahead << " m before it at " << rate << " frames a second");
      course.lay({".", ".........m", "."});  // it turns back to the right lane when the hero has just got past its edge
      course.play(66, {{54 - ahead, Right}});
    }
  }
}

TEST(Solids, WhoTouchesAWallAgainAfterRunningAlongItGlidesBack) {
  Course course(PLAYMODE::multiplayer);
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    for (float jump = 31; jump <= 34; jump += 0.5f) {
      SCOPED_TRACE(testing::Message() << "jumps at " << jump << " m, rate " << rate);
      // The left lane is blocked from 12 to 36 m. The swipe at 14 m meets its side, the jump
      // leaves it near its end, and the second swipe half a metre later seeks the same wall again.
      course.lay({"..####", ".", "."});
      // A glide is told from a leap by its speed sideways: to be shifted by 1 m within one frame
      // at 60 frames a second would already be 60 m a second.
      EXPECT_LT(course.play(60, {{14, Left}, {jump, Up}, {jump + 0.5f, Left}}).fastestAside, 50);
    }
  }
}

TEST(Solids, OneSwipeBetweenTwoWallsPaysOnce) {
  Course course(PLAYMODE::multiplayer);
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    for (float last = 16.5f; last <= 18.5f; last += 0.25f) {
      SCOPED_TRACE(testing::Message() << "swipes at " << last << " m, rate " << rate);
      // The first swipe, at 7.5 to 9.5 m, takes him to the right lane before the middle one is
      // blocked at 12 m. The second, at 12 to 14 m, meets the side of that block. The third turns
      // him back around the place where the red stack begins, at 18 m.
      course.lay({".", "..##", "...x"});
      course.play(40, {{last - 9, Right}, {last - 4.5f, Left}, {last, Right}});
    }
  }
}

TEST(Solids, AnEdgeAheadHoldsNobodyOnAWall) {
  Course course(PLAYMODE::multiplayer);
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    for (const char* const ahead : {".h", ".#"})
      for (float jump = -7; jump <= 5; jump += 2)
        for (float swipe = std::max(jump, 3.0f) + 0.5f; swipe < 6; swipe += 0.5f) {
          SCOPED_TRACE(
              testing::Message() << ahead << ", up at " << jump << " m, left at " << swipe << ", rate " << rate);
          course.lay({"TTTTTT", ahead, "."});
          course.play(20, {{jump, Up}, {swipe, Left}});
        }
  }
}

TEST(Solids, WhoKeepsSwipingToAWallClimbsFirstAndRunsAlongItOnce) {
  Course course(PLAYMODE::multiplayer);
  // All of them are due at the same 4 m, so there is always another swipe waiting when one has
  // been used.
  const std::vector<Course::Swipe> swipes(200, {4, Left});
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    course.lay({"TTTTTT", ".#", "."});
    const std::string states = course.play(20, swipes).states;
    // The expression has to match the whole text. A wall run before the climb fails, and so does
    // any state between them other than Dropping and Running.
    EXPECT_THAT(states, testing::MatchesRegex("WallClimb( Dropping| Running)* WallRun.*")) << rate;
    EXPECT_EQ(states.find("WallRun"), states.rfind("WallRun")) << states;
  }
}

TEST(Solids, WhoFallsBetweenTwoLanesIsLiftedFromTheMiddleOfAHole) {
  // The distance to the nearest middle of a lane, as the remainder is taken from the nearest
  // multiple of the lane width. With lanes 3 m wide, x = 2 is 1 m off the middle of the next lane.
  const auto offTheMiddle = [] { return std::abs(std::remainder(Course::position().x, LevelController::LaneWidth)); };
  Course course;
  float furthestOff = 0;
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    for (float apart = 2; apart < 5; apart += 0.2f) {
      SCOPED_TRACE(testing::Message() << "a swipe every " << apart << " m, rate " << rate);
      // The hole spans all three lanes from 12 to 48 m, so no lane change can avoid it.
      course.lay({"..______", "..______", "..______"});
      std::vector<Course::Swipe> swipes;
      // Starts with a swipe to the left and then alternates, which keeps him between the left and
      // the middle lane.
      for (float z = 8; z < 40; z += apart) swipes.push_back({z, swipes.size() % 2 ? Right : Left});
      // Stops in the first frame of the fall, where he may be between two lanes. The second run
      // then goes on without swipes until he is lifted, and by then he must be above a middle.
      course.play(60, swipes, [] { return Course::runner().IsIn(State::FreeFalling); });
      furthestOff = std::max(furthestOff, offTheMiddle());
      course.play(60, {}, [] { return Course::runner().IsIn(State::Lifting); });
      EXPECT_LT(offTheMiddle(), 0.01f);
    }
  }
  // Proves that some fall did begin well away from a middle; otherwise the check above would have
  // had nothing to correct.
  EXPECT_GT(furthestOff, 0.5f);
}

TEST(Solids, SwayingFromLaneToLanePostponesNoFall) {
  Course course;
  std::vector<Course::Swipe> swipes;
  for (float z = 8; z < 100; z += 4) swipes.push_back({z, swipes.size() % 2 ? Right : Left});
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    course.lay({"..______", "..______", "..______"});
    // The hole begins at 12 m, so the fall has to start within the next 18 m, although a new swipe
    // comes every 4 m.
    EXPECT_THAT(course.play(30, swipes).states, testing::HasSubstr("FreeFalling")) << rate;

    course.lay({"//##", "//##", "//##"});
    const Course::Run run = course.play(48, swipes);
    EXPECT_THAT(run.states, testing::HasSubstr("Dropping")) << rate;
    // The blocks end at 24 m; by 48 m he must be down on the ground again, not merely dropping.
    EXPECT_NEAR(course.place().y, 0, 0.01f) << rate;
  }
}

TEST(Solids, AFallWaitsForOneLaneChangeOnly) {
  constexpr float edge = 24;  // metres
  Course course;
  const float speed = course.runner().BaseMovementSpeed();
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    const float frame = speed / rate;
    // A lane change takes whole frames, hence the rounding up: one of 0.25 s would need 4 frames
    // at 15 a second, not 3.75.
    const float wayOfALaneChange = std::ceil(course.runner().Settings->LaneChangeDuration * rate) * frame;
    for (float off = edge - 2; off <= edge + 1; off += 0.5f)
      for (float back = off + 2; back < off + wayOfALaneChange; ++back) {
        SCOPED_TRACE(testing::Message() << "off at " << off << " m, back at " << back << ", rate " << rate);
        course.lay({".", "//##", "."});
        course.play(40, {{off, Left}, {back, Right}}, [] { return Course::runner().IsIn(State::Dropping); });
        // One lane change may carry him beyond the edge, and three frames are allowed on top. If
        // the second change postponed the fall too, he would get further than this.
        EXPECT_LT(course.place().z, edge + wayOfALaneChange + 3 * frame);
      }
  }
}

TEST(Solids, NobodyClimbsThroughACanopy) {
  Course course;
  course.hero().StatSystem->InitStat(200, 200, 200);
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    for (float height = 0.5f; height < 7; height += 0.5f) {
      SCOPED_TRACE(testing::Message() << "from " << height << " m at " << rate << " frames a second");
      course.lay({"..T", "..T", "..c"});
      // The third value of a swipe is the height to wait for: he jumps at 6 m and turns right from
      // 8 m on, once he is that high.
      course.play(30, {{6, Up}, {8, Right, height}});
      // The run can end before 30 m if he makes no more way. If he is still before the canopy at
      // 12 m, he must hang exactly in the right lane and below 5 m; if he got past it, nothing
      // more is asked.
      const bool hangs = course.place().z < 12;
      EXPECT_TRUE(!hangs || (course.place().x == 3 && course.place().y < 5)) << course.place().y;
    }
  }
}

TEST(Solids, AnAimlessPlayerUnderACanopyIsStuckOnlyWhereNoSwipeFreesHim) {
  // The same canopy in four settings. With free lanes beside it only the player who is not aimless
  // counts as stuck. With a wall on one side a swipe to it frees him, with walls on both sides
  // neither swipe does.
  const struct {
    std::vector<std::string> picture;
    bool isAimless;
    std::vector<Course::Swipe> swipes;
    int stuck;
  } cases[] = {
      {{".", "..c", "."}, true, {}, 0},
      {{".", "..c", "."}, false, {}, 1},
      {{".T", "..c", "."}, true, {{11, Left, 4.5f}}, 0},
      {{".T", "..c", ".T"}, true, {{11, Left, 4.5f}, {11, Right, 4.5f}}, 1},
  };
  Course course(PLAYMODE::multiplayer);
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << c.picture.back() << ", " << c.isAimless);
    course.lay(c.picture);
    RoundWatch watch(c.isAimless);
    // The swipes belong to the first part only. The second gives the same watch more time without
    // any, so that one long halt must still be counted once.
    for (int part = 0; part < 2; ++part)
      course.play(30, part == 0 ? c.swipes : std::vector<Course::Swipe>(), [&] {
        watch.afterFrame(0);
        return false;
      });
    // Without this the cases that expect 0 would also succeed if he had never come to hang under
    // the canopy.
    EXPECT_TRUE(course.runner().ClimbingBlocked);
    EXPECT_EQ(watch.stuck, c.stuck);
  }
}

TEST(Solids, AJumpOntoAThinEdgeLandsOrBumps) {
  Course course;
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    for (const char* const picture : {"....b", "....h", "....g"})
      for (float z = 2; z < 16; z += 0.5f) {
        SCOPED_TRACE(testing::Message() << picture << " from " << z << " at " << rate << " frames a second");
        course.lay({picture});
        course.play(32, {{z, Up}});
      }
  }
}

TEST(Solids, ALaneChangeInTheAirIsNeverPulledDownToARamp) {
  Course course;
  for (const float rate : frameRates) {
    course.setFrameRate(rate);
    for (float z = 4; z < 16; z += 0.5f) {
      SCOPED_TRACE(testing::Message() << "from " << z << " at " << rate << " frames a second");
      course.lay({".", "//##", "..//##"});
      float before = 0, deepest = 0;
      course.play(48, {{z, Right}, {z + 1, Up}}, [&] {
        const float y = course.place().y;
        // Height lost since the last frame: from 3 m to 2.5 m gives 0.5, while rising gives a
        // negative number that the maximum ignores.
        deepest = std::max(deepest, std::exchange(before, y) - y);
        return false;
      });
      // The limit is for one frame at any rate. At 15 frames a second it allows a fall of 18 m a
      // second; at 144 hardly anything but a sudden pull to the ramp exceeds it.
      EXPECT_LT(deepest, 1.2f);
    }
  }
}
