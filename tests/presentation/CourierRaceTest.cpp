/*
 * Plays whole races in a RunWorld and checks what the runners' animators show. The first test
 * swipes at random and, once a movement state has lasted long enough, compares the current clip
 * with the table of clips allowed for that state. The second lets the autopilot run the race
 * twice, slowed down and at normal speed, and watches the poses behind the line. Both leave a race
 * properly, to home or to the result, before the next one starts.
 */
#include "engine/animation/Animator.hpp"
#include "game/opponents/race/RaceRankingHandling.hpp"
#include "tests/support/RunWorld.hpp"

#include <map>
#include <random>
#include <set>

namespace {

using enum MOVEMENTSTATE;
// A state without an entry here, such as the initial Resuming, is not checked at all. A clip may
// serve several states: "Fall" is right for Jumping, Dropping and FreeFalling.
const std::map<MOVEMENTSTATE, std::vector<std::string>> clipsOfStates = {
    {Running, {"Run", "OutOfBreath", "Finish"}},
    {Jumping, {"JumpRight", "JumpLeft", "StarJump", "Somersault", "WallJump", "Fall"}},
    {Dropping, {"Fall", "Plummet", "Somersault"}},
    {FreeFalling, {"Fall", "Plummet", "Somersault", "Dive"}},
    {Sliding, {"Slide"}},
    {QuickLanding, {"Dive"}},
    {Rolling, {"Roll"}},
    {WallRun, {"WallRunLeft", "WallRunRight", "WallJump"}},
    {WallClimb, {"Bump", "Climb", "Hang", "Vault"}},
    {Dead, {"KnockedDown"}},
    {Lifting, {"Carried"}},
    {Zipline, {"Rope"}},
    {Stumble, {"Stumble"}},
    {BounceLand, {"Bounce"}},
};

// COURIER_RACES=24 plays every round of every race.
TEST(CourierRace, EveryMovementShowsItsClipWhateverThePlayerSwipes) {
  constexpr int framesOfBlending = 18;
  const int races = std::getenv("COURIER_RACES") ? std::atoi(std::getenv("COURIER_RACES")) : 2;
  RunWorld world;
  // The fixed seed repeats the same swipes in every run, but one generator serves all races, so
  // the swipes of a race depend on those played before it.
  std::mt19937 random(1);
  std::set<std::string> seen;
  for (int race = 0; race < races; ++race) {
    // Three rounds make up a race: index 5 gives race 5 / 3 % 8 + 1 = 2 and round 5 % 3 + 1 = 3.
    ASSERT_TRUE(world.startRace({.race = race / 3 % 8 + 1, .round = race % 3 + 1, .seed = std::uint32_t(race)}));
    MOVEMENTSTATE state = Resuming;
    for (int frame = 0, framesInState = 0; frame < 3000 && world.position().z < 780; ++frame) {
      constexpr engine::Vector2 swipes[] = {{-99, 0}, {99, 0}, {0, 99}, {0, 99}, {0, -99}};
      // The roll runs from 0 to 149 and five values hit the table, so a swipe comes about every 30
      // frames; {0, 99} is listed twice to be twice as likely.
      if (const auto roll = random() % 150; roll < std::size(swipes))
        world.hero().HandleSwipeInput(swipes[roll].x, swipes[roll].y);
      world.frames();
      framesInState = world.runner().MovementState() == state ? framesInState + 1 : 0;
      state = world.runner().MovementState();
      const engine::Animator& animator = *world.runner().MyAnimator;
      if (framesInState < framesOfBlending || animator.inTransition() || !clipsOfStates.contains(state)) continue;

      const auto& clips = clipsOfStates.at(state);
      const auto shown = std::ranges::find_if(clips, [&](auto& name) { return animator.currentState().isName(name); });
      if (shown == clips.end()) {
        std::string other;
        for (const auto& each : animator.controller()->base().layers[0].states)
          if (animator.currentState().isName(each.name)) other = each.name;
        ADD_FAILURE() << engine::nameOf(state) << " shows " << other << " in race " << race << " at "
                      << world.position().z;
        // Keeps one lasting mismatch from being reported every frame: the count needs 218 more
        // frames to reach 18 again, unless a change of state resets it to 0.
        framesInState = -200;
      } else if (seen.insert(*shown).second) {
        world.picture(*shown);
      }
    }
    ASSERT_TRUE(world.director.goHome());
  }
  // Without this, the test would also pass if the loop had skipped every comparison.
  EXPECT_GE(seen.size(), 6u);
}

TEST(CourierRace, OnlyWhoHasQualifiedCheersBehindTheLine) {
  RunWorld world;
  for (const bool qualifies : {false, true}) {
    ASSERT_TRUE(world.startRace({.round = 3}));
    RaceDirector::startAutopilot();
    std::vector<engine::Ref<BasicRunnerController>> arrived;
    // Besides telling whether the run has ended, each call sets the runner's speed again and
    // appends newcomers to arrived, so the list is in order of arrival. Runners who arrive between
    // two calls are listed in the order of characterControllers.
    const auto isOver = [&] {
      world.runner().GeneralSpeedModifier = qualifies ? 1 : 0.6f;
      for (const auto& each : RaceRankingHandling::instance->characterControllers)
        if (each->BasicRunner->goalReached && std::ranges::count(arrived, each->BasicRunner) == 0)
          arrived.push_back(each->BasicRunner);
      return world.level().runEndedCalled;
    };
    ASSERT_TRUE(world.until(isOver, 120));
    world.seconds(1.5f);
    // Places count from 0, so the first two must not look beaten and everyone from the third on
    // must.
    for (std::size_t place = 0; place < arrived.size(); ++place)
      EXPECT_EQ(arrived[place]->MyAnimator->currentState().isName("Beaten"), place >= 2) << place;
    bool cheered = false, wasBeaten = false;
    ASSERT_TRUE(world.until([&] {
      // Leaving the level ends the wait, and this has to be asked before the runner is touched.
      // The flags gather over all frames, since a pose may show only for a while.
      if (!LevelController::instance) return true;
      const auto shown = world.runner().MyAnimator->currentState();
      cheered |= shown.isName("Finish") || shown.isName("Cheer");
      wasBeaten |= shown.isName("Beaten");
      return false;
    }));
    EXPECT_EQ(cheered, qualifies);
    EXPECT_EQ(wasBeaten, !qualifies);
    ASSERT_TRUE(world.director.reachResult());
  }
}

}  // namespace
