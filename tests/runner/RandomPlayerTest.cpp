// A player who swipes and holds blindly, on a phone whose frames take anything from 4 to 100 ms.
// RANDOM_PLAYER_RUNS=500 makes a sweep of it, RANDOM_PLAYER_FIRST_SEED=n begins at the run that failed.
#include "engine/animation/Animator.hpp"
#include "engine/time/Time.hpp"
#include "game/runner/character/MainCharacterController.hpp"
#include "tests/runner/Course.hpp"
#include "tools/races/BlindFinger.hpp"
#include "tools/races/RoundWatch.hpp"

#include <deque>
#include <random>
#include <sstream>

namespace {

using engine::Vector3;
using State = MOVEMENTSTATE;

// A text that does not begin with a number counts as 0, as atoi reads it.
int numberFromEnvironment(const char* name, int otherwise) {
  const char* const text = std::getenv(name);
  return text ? std::atoi(text) : otherwise;
}

// Looks at the hero after every frame, and at whatever all runners must obey.
class Watch {
public:
  explicit Watch(engine::Ref<BasicRunnerController> runner_) : runner(runner_) {}

  // What is wrong, with what led to it; empty when all is well.
  std::string check(std::string_view gesture) {
    // Noted before the search for a fault, so that the report ends with the very frame on which it
    // appeared.
    note(gesture);
    const std::string fault = findFault();
    if (fault.empty()) return {};
    std::string report = runner->name() + " " + fault + " in " + LevelController::GetCurrentBlockString();
    for (const std::string& line : history) report += "\n" + line;
    return report;
  }

private:
  // Adds a line on the present frame to the history, which keeps the last 16, oldest first.
  void note(std::string_view gesture) {
    const Vector3 at = runner->Position();
    std::ostringstream line;
    line << engine::Time::frameTime() << " s: " << engine::nameOf(runner->MovementState()) << " (" << shownAnimation()
         << ") at " << at.x << ' ' << at.y << ' ' << at.z << (runner->LaneChangeInProgress ? " changing lanes " : " ")
         << (runner->IsOnRamp ? "on a ramp " : "") << gesture;
    history.push_back(line.str());
    if (history.size() > 16) history.pop_front();
  }

  std::string findFault() {
    const Vector3 at = runner->Position();
    const double now = engine::Time::time();
    // One sum is enough, because a coordinate that is infinite or no number makes the whole sum
    // so. It is asked first, as comparisons with such a value would tell nothing.
    if (!std::isfinite(at.x + at.y + at.z)) return "has a position that is no number";

    // The outer border of the last lane: with its centre at 3 m and lanes 3 m wide, 4.5 m. The
    // same border is used on the left.
    const float edge = LevelController::GetLaneXPos(LevelController::MaxLane(), 1) + LevelController::LaneWidth / 2;
    if (std::abs(at.x) <= edge && at.y > -0.2f && at.y < 30) lastOnTrack = now;
    // A fall into a hole takes the hero below the track until the drone has lifted him, so he may
    // be away for up to three seconds.
    if (now - lastOnTrack > 3) return "has left the track";

    all.afterFrame(0);
    if (!all.allWell()) return "or another runner breaks a rule that is named above";

    // The flag and the state must agree both ways: no jump without the state, and no state without
    // the jump.
    if (runner->JumpInProgress != runner->IsIn(State::Jumping)) return "jumps in one respect only";
    if (runner->ActiveCollider == runner->SlideCollider && !runner->IsIn(State::Sliding, State::Rolling))
      return "stays low";

    // A new state restarts the clock, and std::exchange has stored it before showsItsState reads
    // it. The animation thus has 0.45 s to follow, which leaves room for blending.
    if (std::exchange(state, runner->MovementState()) != runner->MovementState() || showsItsState())
      lastShownRightly = now;
    if (now - lastShownRightly > 0.45) return "shows the animation " + shownAnimation();
    return {};
  }

  // Tries the names of all states in layer 0 on the animator, and returns an empty text if none of
  // them is current.
  std::string shownAnimation() const {
    for (const auto& one : runner->GetAnimator()->controller()->layers.at(0).states)
      if (runner->GetAnimator()->currentState().isName(one.name)) return one.name;
    return {};
  }

  // A state without a row, such as Rolling or FreeFalling, may show any animation.
  bool showsItsState() const {
    static const std::map<State, std::vector<std::string_view>> animations = {
        {State::Running, {"Run", "Land", "OutOfBreath", "Finish"}},
        {State::Jumping, {"JumpLeft", "JumpRight", "StarJump", "Somersault", "WallJump", "Fall"}},
        {State::Dropping, {"Fall", "Plummet", "Somersault", "OutOfBreath"}},
        {State::Sliding, {"Slide"}},
        {State::WallRun, {"WallRunLeft", "WallRunRight", "WallJump"}},
        {State::WallClimb, {"Bump", "Climb", "Hang", "Vault"}},
        {State::Dead, {"KnockedDown"}},
        {State::Lifting, {"Carried"}},
        {State::Zipline, {"Rope"}}};
    const auto row = animations.find(state);
    return row == animations.end() || std::ranges::count(row->second, shownAnimation()) > 0;
  }

  engine::Ref<BasicRunnerController> runner;
  std::deque<std::string> history;
  State state{};
  RoundWatch all{true};
  // Both clocks start when the watch is made, so the first frames get the full time of grace too.
  double lastOnTrack = engine::Time::time(), lastShownRightly = lastOnTrack;
};

// The first fault, if there is one before `isOver`.
std::string playBlindly(RunWorld& game, std::mt19937& chance, const std::function<bool()>& isOver) {
  // Picks the kind of phone for the whole run. With 12, each frame below takes 4 + (0 to 8) ms, so
  // both 4 and 12 can occur.
  const std::uint32_t slowest = std::array{12u, 35u, 100u}[chance() % 3];  // milliseconds
  BlindFinger finger(game.application, chance());
  Watch watch(RaceDirector::player());
  std::string fault;
  while (fault.empty() && !isOver()) {
    // The finger acts before the frame, so the gesture that is noted is the one to which this
    // frame could respond.
    const std::string_view gesture = finger.act();
    game.application.setFixedFrameTime(static_cast<float>(4 + chance() % (slowest - 3)) / 1000);
    game.frames();
    fault = watch.check(gesture);
  }
  // The game is used again for the next seed, so neither a finger on the screen nor an odd frame
  // time may be left to it.
  finger.lift();
  game.application.setFixedFrameTime(0.05f);
  return fault;
}

// Plays the seeds one after another from the first. A fault is reported without ending the sweep,
// so one call can show several seeds that fail.
void forEverySeed(RunWorld& game, int usualRuns, const std::function<std::string(std::uint32_t seed)>& play) {
  const int first = numberFromEnvironment("RANDOM_PLAYER_FIRST_SEED", 3);
  for (int seed = first; seed < first + numberFromEnvironment("RANDOM_PLAYER_RUNS", usualRuns); ++seed) {
    const std::string fault = play(static_cast<std::uint32_t>(seed));
    if (!fault.empty()) ADD_FAILURE() << "seed " << seed << ": " << fault;
    EXPECT_EQ(game.errors(), std::vector<std::string>()) << "seed " << seed;
    // Otherwise the errors of this seed would be counted against the next as well.
    game.forgetErrors();
    // A fatal check, and so the end of the sweep when a run cannot even start.
    ASSERT_NE(fault, "does not start");
  }
}

}  // namespace

TEST(RandomPlayer, IsNeverStuckNorLost) {
  RunWorld game;
  forEverySeed(game, 3, [&](std::uint32_t seed) -> std::string {
    const auto number = static_cast<std::int32_t>(seed);
    // Every fourth seed is a free run. The usual seeds 3, 4 and 5 give race 1 in round 1, a free
    // run, and race 2 in round 3.
    const bool freeRun = seed % 4 == 0;
    if (!(freeRun ? game.startFreeRun(seed)
                  : game.startRace({.race = 1 + number / 4 % 8, .round = 1 + number % 3, .seed = seed})))
      return "does not start";
    std::mt19937 chance(seed);
    // Seconds of game time, however long the computer needs for them.
    const double end = engine::Time::time() + (freeRun ? 70 : 100);
    return playBlindly(game, chance, [&] { return engine::Time::time() > end || game.level().runEndedCalled; });
  });
}

// Denser than any block of ours, and without their rules.
TEST(RandomPlayer, GetsThroughAnyJumble) {
  Course course;
  forEverySeed(course, 20, [&](std::uint32_t seed) {
    constexpr std::string_view pieces[] = {
        ".", "..", "...", "h", "b", "g", "#", "###", "T", "o", "x", "WWWW", "._.", "//#", "t", "U", ">", "<"};
    std::mt19937 chance(seed);
    // Each lane is filled to 20 cells or slightly more: the longest piece has 4, so at most 23.
    // The run ends at 24 cells, past the end of every lane.
    std::vector<std::string> picture(3);
    for (std::string& lane : picture)
      while (lane.size() < 20) lane += pieces[chance() % std::size(pieces)];
    course.lay(picture, static_cast<int>(seed % 5));
    const std::string fault = playBlindly(course, chance, [&] { return course.place().z > 24 * Course::cell; });
    // The three lanes are added to the report so that the jumble can be laid again. The z where it
    // begins turns the positions in the history into cells.
    return fault.empty() ? fault
                         : fault + "\n" + picture[0] + "\n" + picture[1] + "\n" + picture[2] + "\nfrom z " +
                               std::to_string(course.position().z - course.place().z);
  });
}
