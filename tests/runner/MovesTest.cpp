// Every move of the runner, by a real finger in the real level.
#include "engine/animation/Animator.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/presentation/audio/AudioSystem.hpp"
#include "game/presentation/cameras/SmartFollower.hpp"
#include "game/presentation/characters/CharacterInfoAsset.hpp"
#include "tests/runner/Course.hpp"

#include <gmock/gmock.h>

namespace {

using enum SWIPETYPE;
using State = MOVEMENTSTATE;
using Picture = std::vector<std::string>;
using Swipes = std::vector<Course::Swipe>;

// Compared by EXPECT_EQ, so that a failure prints the errors themselves.
const std::vector<std::string> noErrors;

// One row of the table below. expectMoves lays the picture, plays the swipes until the hero is
// endZ metres into it, and then compares the place, the states passed through and the greatest
// height on the way.
struct Move {
  const char* name;
  Picture picture;
  Swipes swipes;
  float endZ;
  // The state in which the hero starts is not part of it, so an empty pattern means that he never
  // leaves that state.
  const char* states;  // a pattern; a state that lasts less than a frame may not be seen
  float endX, endY, highest;
  // This and the camera setting need to be seen on one frame at least, not at the end.
  const char* animation;
  FollowerSettingType camera = FollowerSettingType::Default;
};

using Camera = FollowerSettingType;
// clang-format off
const Move moves[] = {
  {"lane change",       {"."},        {{0, Left}},              12, "", -3, 0, 0, "Run", Camera::SwapLane},
  {"second thoughts",   {"."},        {{0, Right}, {2, Left}},  12, "", 0, 0, 0, "Run"},
  {"and third ones",    {"."},        {{0, Right}, {2, Left}, {10, Left}}, 20, "", -3, 0, 0, "Run"},
  {"edge of the track", {"."},        {{0, Right}, {8, Right}}, 18, "", 3, 0, 0, "Run"},
  {"jump",              {".h"},       {{0, Up}},                20, "Jumping (Dropping )?Running", 0, 0, 2.6f, "Land"},
  {"double jump",       {"."},        {{0, Up}, {7.5f, Up}},    30, "Jumping Dropping Running", 0, 0, 4.4f, "Somersault"},
  {"no third jump",     {"."},        {{0, Up}, {7.5f, Up}, {13, Up}}, 30, "Jumping Dropping Running", 0, 0, 4.4f, "Fall"},
  {"jump waits for the lane", {"."},  {{0, Left}, {2, Up}},     26, "Jumping (Dropping )?Running", -3, 0, 2.6f, "Land"},
  {"slide",             {".g"},       {{0, Down}},              20, "Sliding Running", 0, 0, 0, "Slide", Camera::Slide},
  {"dive and roll",     {"..b"},      {{-2, Up}, {5, Down}},    24, "Jumping QuickLanding Rolling Running", 0, 0, 2.6f, "Roll"},
  {"dive onto a roof",  {"..####"},   {{0, Up}, {7.5f, Up}, {14, Down}}, 30, "Jumping (QuickLanding )?Rolling Running", 0, 4, 4.4f, "Roll"},
  {"crash and climb",   {".###"},     {},                       18, "WallClimb( Dropping)? Running", 0, 4, 4.1f, "Bump", Camera::WallClimb},
  {"jump and climb",    {".#"},       {{0, Up}},                24, "Jumping WallClimb.* Dropping Running", 0, 0, 4.1f, "Vault", Camera::WallClimb},
  {"off a wall sideways", {".", ".T", "."}, {{0, Up}, {5, Right, 4}}, 24, "Jumping WallClimb Dropping Running", 3, 0, 6.8f, "Climb"},
  {"along a wall's face", {".", ".c", ".###"}, {{0, Up}, {5, Right, 4.5f}}, 18, "Jumping WallClimb Dropping Running", 3, 4, 5, "Climb"},
  {"wall run",          {"WWWW", ".___", "."}, {{1, Left}},     50, "WallRun Jumping Dropping Running", 0, 0, 4.8f, "WallRunLeft", Camera::WallRunLeft},
  {"whole wall run",    {".", ".", "WWWWWWWW"}, {{1, Right}},   56, "WallRun Running", 0, 0, 2.5f, "WallRunRight", Camera::WallRunRight},
  {"side jump",         {"WWWW", ".", "."}, {{1, Left}, {14, Right}}, 40, "WallRun Jumping Dropping Running", 3, 0, 4.2f, "WallJump"},
  {"from wall to wall", {"WWWW", ".", ".WWWW"}, {{1, Left}, {10, Right}}, 64, "WallRun Jumping WallRun Jumping Dropping Running", 0, 0, 7.6f, "WallRunRight"},
  {"ramp",              {"//##"},     {},                       20, "", 0, 4, 4, "Run"},
  {"slide onto a ramp", {"//##"},     {{-3, Down}},             20, "Sliding Running", 0, 4, 4, "Slide"},
  {"off a ramp's side", {"//##"},     {{6, Left}},              24, "Dropping Running", -3, 0, 3.2f, "Fall"},
  {"onto a ramp's foot", {".", ".", "//##"}, {{-1.5f, Right}},  20, "", 3, 4, 4, "Run"},
  {"against a ramp's side", {".", ".", "//##"}, {{6.5f, Right}}, 44, "WallRun .*Running", 0, 0, 2.6f, "WallRunRight"},
  {"rope",              {"//#Z.....z"}, {},                     66, "Zipline Dropping Running", 0, 0, 4, "Rope", Camera::Zipline},
  {"trampoline",        {"t.___"},    {},                       40, "Jumping (Dropping )?Running", 0, 0, 5.2f, "Land"},
  {"big trampoline",    {"U....T"},   {},                       70, "Jumping (Dropping Running )?(Dropping )?Running", 0, 0, 10.4f, "Land"},
  {"roll onto a trampoline", {".t"},  {{-4, Up}, {3, Down}},    46, "Jumping QuickLanding Rolling Jumping (Dropping )?Running", 0, 0, 5.2f, "Roll"},
  {"fall and rescue",   {"_"},        {{10, Down, 7}},          32, "FreeFalling Lifting Dropping BounceLand Running", 0, 0, 8, "Carried", Camera::RotoLifted},
  {"steering the drone", {"_"},       {{6, Left, 7}, {16, Up}}, 36, "FreeFalling Lifting Dropping BounceLand Running", -3, 0, 8, "Bounce", Camera::Roto},
  {"drone over a tower", {"_..T"},    {{28, Down}},             50, "FreeFalling Lifting Dropping BounceLand Running", 0, 0, 16.6f, "Fall"},
  {"knocked down",      {".x"},       {},                       24, "Dead (Running )?WallClimb.* Running", 0, 0, 4.1f, "KnockedDown"},
};
// clang-format on

void expectMoves(float framesPerSecond) {
  // One course serves all rows, so each also shows that nothing of the move before it is left
  // behind when the next picture is laid.
  Course course;
  course.setFrameRate(framesPerSecond);
  for (const Move& move : moves) {
    SCOPED_TRACE(move.name);
    bool animated = false, filmed = false;
    course.lay(move.picture);
    // The function only collects what it sees. It returns false on every frame, so that nothing
    // but the distance or play's own time limit ends the run.
    const Course::Run run = course.play(move.endZ, move.swipes, [&] {
      animated |= course.runner().GetAnimator()->currentState().isName(move.animation);
      filmed |= SmartFollower::instance->CurrentSettingType() == move.camera;
      return false;
    });
    // The pattern must match the whole text and not a part of it. An empty one becomes ^$, which
    // accepts no change of state at all.
    EXPECT_THAT(run.states, testing::MatchesRegex(*move.states ? move.states : "^$"));
    // play also gives up after eight seconds, so this tells a hero who has arrived from one who is
    // stuck on the way.
    EXPECT_GE(course.place().z, move.endZ);
    EXPECT_NEAR(course.place().x, move.endX, 0.01f);
    EXPECT_NEAR(course.place().y, move.endY, 0.01f);
    // The peak is caught at frames, so it varies with their rate. Up to 2.4 m the margin is 0.4 m,
    // above that a sixth of the height: 16.6 m may be missed by about 2.8 m.
    EXPECT_NEAR(run.highest, move.highest, std::max(0.4f, move.highest / 6));
    EXPECT_TRUE(animated);
    EXPECT_TRUE(filmed);
  }
  EXPECT_EQ(course.errors(), noErrors);
}

}  // namespace

// The same table at three rates, as neither the states nor the place where a move ends may depend
// on the length of a frame.
TEST(Moves, At30FramesASecond) { expectMoves(30); }
TEST(Moves, At60FramesASecond) { expectMoves(60); }
TEST(Moves, At144FramesASecond) { expectMoves(144); }

// --- the timing that the blocks are designed for

namespace {

// An obstacle and the time that a player has for the swipe that passes it. measure finds the real
// time by trying the first swipe at one place after another, and expectTiming compares it with
// `seconds`.
struct Window {
  const char* name;
  Picture picture;
  Swipes swipes;   // from the place of the first
  float earliest;  // metres, where the search begins
  float seconds;   // in which the swipe succeeds
};

// Divides by the speed of the base settings and not by the present one, so a higher speed step
// makes a jump longer in metres but not in seconds.
float secondsOfJump(const Course& course) {
  const BasicRunnerSettings& settings = *course.runner().Settings;
  return settings.JumpDistance / course.runner().BaseSettings->MovementSpeed;
}

// At the present speed; `isFastest` tells that it is the last step.
std::vector<Window> windows(const Course& course, bool isFastest) {
  const float jump = secondsOfJump(course), speed = course.runner().BaseMovementSpeed();
  const float slide = ResLoad::instance->characterInfoAsset->GetAnimationClip(AnimationClipType::Slide)->length;
  // What is left of the time in the air after crossing the hole is the time by which the swipe may
  // vary. At 12 m/s, for example, 6 m take (6 - 0.6) / 12 = 0.45 s and 12 m take 0.95 s, so the
  // wider hole leaves half a second less.
  const auto overHole = [&](float metres) { return jump - (metres - 0.6f) / speed; };
  // clang-format off
  return {
    {"hurdle",          {"...h"},   {{0, Up}},   -6, 0.87f * jump},
    {"bar",             {"...b"},   {{0, Down}}, -6, slide - 0.04f},
    {"hole of 6 m",     {"..._"},   {{0, Up}},   -3, overHole(6)},
    {"hole of 12 m",    {"...__"},  {{0, Up}},    3, overHole(12)},
    {"18 m by the wall", {".WWWW", "...___", "."}, {{0, Left}}, 0, isFastest ? 0.54f : 0.75f},
    {"18 m by double jump", {"...___"}, {{0, Up}, {10, Up}}, -3, (isFastest ? 0.87f : 0.55f) * jump},
  };
  // clang-format on
}

// Tells whether the hero passes the obstacle without having to climb it or falling into it. The
// swipes are taken by value because their places are changed here.
bool clears(Course& course, const Picture& picture, Swipes swipes, float firstSwipeZ, int speedStep) {
  // Comes first because the speed step is given here, and the next line reads the factor that
  // belongs to the speed.
  course.lay(picture, speedStep);
  // The gaps between swipes grow with the speed, so that they stay the same in time. With a factor
  // of 1.5 a second swipe noted at 10 m comes 15 m after the first, while the first, at 0, lands
  // on firstSwipeZ itself.
  for (Course::Swipe& swipe : swipes) swipe.z = firstSwipeZ + swipe.z * course.runner().SpeedModifiedMult();
  const auto failed = [] { return Course::runner().IsIn(State::WallClimb, State::FreeFalling); };
  // Plays to one metre past the end of the middle lane, which is the only row of one or the second
  // of three: "...h" has 4 cells, so 25 m. A failure ends the run at once, so the state asked for
  // below is still the one that failed.
  course.play(static_cast<float>(picture[picture.size() / 2].size()) * Course::cell + 1, swipes, failed);
  return !failed();
}

// How many seconds' worth of places along the track let the swipe succeed.
float measure(Course& course, const Window& window, int speedStep) {
  constexpr float spacing = 1;  // metres
  float metres = 0;
  // The obstacles begin after three cells, at 18 m, so the last place tried is level with their
  // front. From -6 that makes 25 runs.
  for (float z = window.earliest; z < 19; z += spacing)
    if (clears(course, window.picture, window.swipes, z, speedStep)) metres += spacing;
  // Each success stands for one metre of track: 9 of them at 12 m/s are 0.75 s.
  return metres / course.runner().BaseMovementSpeed();
}

void expectTiming(float framesPerSecond) {
  Course course;
  course.setFrameRate(framesPerSecond);
  // The first and the fastest step; windows is told of the latter by `step > 0`.
  for (const int step : {0, 4}) {
    SCOPED_TRACE("speed step " + std::to_string(step));
    // Laid for its speed step alone, since windows and the lines below it read the present speed.
    course.lay({"."}, step);
    for (const Window& window : windows(course, step > 0))
      EXPECT_NEAR(measure(course, window, step), window.seconds, 0.11f) << window.name;

    // The wall lets a hero pass who has done a third of his lane change 1.5 m before it.
    const float speed = course.runner().BaseMovementSpeed(), frame = speed / framesPerSecond;
    // The wall begins at 18 m. At 12 m/s and with a lane change of 0.25 s, for example, the hero
    // covers 0.3 * 12 * 0.25 = 0.9 m in that part of the change, so the last moment is at 15.6 m.
    const float lastDodge = 18 - 1.5f - 0.3f * speed * course.runner().Settings->LaneChangeDuration;
    // A swipe takes effect at a frame, so the one that must succeed comes a whole frame's way and
    // 0.6 m earlier. What happens between this place and the one below, which must fail, is left
    // open.
    EXPECT_TRUE(clears(course, {"...#"}, {{0, Left}}, lastDodge - 0.6f - frame, step));
    EXPECT_FALSE(clears(course, {"...#"}, {{0, Left}}, lastDodge + 0.8f, step));

    // The dodge that came too late has left the hero at the wall, so the jump is timed on a fresh
    // track.
    course.lay({"."}, step);
    // Ends on the frame on which the jump begins. The next run therefore measures the jump alone,
    // without the way to the swipe.
    course.play(4, {{0, Up}}, [] { return Course::runner().IsIn(State::Jumping); });
    const Course::Run jump = course.play(40, {}, [] { return !Course::runner().IsIn(State::Jumping); });
    // Both ends of the jump are seen at frames, hence a margin of one and a half of them: 0.05 s
    // at 30 frames a second.
    EXPECT_NEAR(jump.seconds, secondsOfJump(course), 1.5f / framesPerSecond);
  }
}

}  // namespace

TEST(Timing, At30FramesASecond) { expectTiming(30); }
TEST(Timing, At60FramesASecond) { expectTiming(60); }
TEST(Timing, At144FramesASecond) { expectTiming(144); }

TEST(Timing, ASwipeShowsWithinTwoFrames) {
  Course course;
  for (const SWIPETYPE swipe : {Left, Right, Up, Down}) {
    course.lay({"."});
    course.seconds(0.5f);
    // The finger is moved by hand here and not by play, so that the frames can be counted from the
    // moment it lifts.
    course.hold();
    course.lift(swipe);
    course.frames(2);
    // A slide does not move the hero aside or up, so it is known by its state and by an animation
    // that has begun to change. The other three swipes must have moved him more than 0.2 m.
    const bool slides = course.runner().IsIn(State::Sliding) && course.runner().GetAnimator()->inTransition();
    EXPECT_TRUE(swipe == Down ? slides : course.place().xy().length() > 0.2f) << engine::nameOf(swipe);
  }
}

TEST(Timing, LongFramesCarryNobodyThroughAThinObstacle) {
  Course course;
  // A frame lasts 0.1 s, so at 20 m/s, for example, the hero moves 2 m at once. The pad and speed
  // step 4 make the strides longer still, and the four distances let them meet the obstacle at
  // different points.
  course.setFrameRate(10);
  for (const char* const picture : {">h", ">.b", ">..g", ">...h"}) {
    course.lay({picture}, 4);
    EXPECT_THAT(course.play(30).states, testing::StartsWith("WallClimb")) << picture;
  }
}

TEST(Moves, AreHeard) {
  const struct {
    Picture picture;
    Swipes swipes;
    const char* sounds;  // a pattern for their names in order; of two in one frame the second
  } cases[] = {
      {{"."}, {{0, Left}}, "Lane_Change"},
      {{"."}, {{0, Up}}, "Character_Jump"},
      {{"."}, {{0, Down}}, "SFX_Slide"},
      {{"."}, {{0, Up}, {5, Down}}, "Character_Jump.*Fast_Landing"},
      {{"h"}, {}, "Collision"},
      {{"x"}, {}, "Collision.*Collision"},
      {{">"}, {}, "SpeedPadUp"},
      {{"<"}, {}, "SpeedPadDown"},
      {{"//Z...z"}, {}, "Zipline_Activated"},
      {{"_"}, {{8, Down, 7}}, "Fall_Mist.*Roto_Lift.*Roto_Release"},
  };
  Course course;
  for (const auto& c : cases) {
    course.lay(c.picture);
    // Without it a case that begins with the sound that ended the one before would show no change,
    // and that sound would be missed.
    AudioSystem::instance->playEffectClip(AudioEffectClips::SFX_TurboEnd, true);  // which none of them plays
    std::string heard;
    AudioEffectClips last = AudioSystem::instance->LastEffectClip();
    course.play(24, c.swipes, [&] {
      // std::exchange hands back the old clip and stores the new one, so `last` already names the
      // new sound in the next line. A clip that is repeated with no other in between adds nothing.
      if (std::exchange(last, AudioSystem::instance->LastEffectClip()) != AudioSystem::instance->LastEffectClip())
        heard += engine::nameOf(last) + " ";
      return false;
    });
    // The pattern may match anywhere, so sounds before and after it do no harm.
    EXPECT_THAT(heard, testing::ContainsRegex(c.sounds));
  }
}
