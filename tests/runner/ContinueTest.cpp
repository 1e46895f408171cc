// A run that goes on after a death.
#include "engine/animation/Animator.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/opponents/race/MultiplayerController.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "tests/runner/Course.hpp"

#include <gmock/gmock.h>

#include <cmath>

namespace {

// Brings about a death directly, without a collision: the fall is played and the hero's state set
// to Dead, from where the tests continue the run.
void die(CollisionAnimType fall) {
  Course::runner().PlayDeathAnim(fall);
  Course::hero().SetState(MainCharacterController::CharacterState::Dead);
}

// Control must be back within 1.2 seconds and time run at its normal scale. Then one jump shows
// that input, movement and landing work again. The ASSERT leaves only this function, not the test
// that called it.
void expectToRunOn(Course& course) {
  ASSERT_TRUE(course.until([&] { return course.runner().HasControl(CONTROLSTATE::FullControl); }, 1.2f));
  EXPECT_EQ(engine::Time::timeScale(), 1);
  course.seconds(1);
  const float z = course.place().z;
  course.swipe(SWIPETYPE::Up);
  EXPECT_EQ(course.runner().MovementState(), MOVEMENTSTATE::Jumping);
  course.seconds(1.2f);
  EXPECT_GT(course.place().z, z + 20);
  EXPECT_NEAR(course.place().y, 0, 0.01f);
  // The remainder is the distance to the nearest multiple of the lane width, so any lane will do,
  // but not a place between two.
  EXPECT_NEAR(std::remainder(course.place().x, LevelController::LaneWidth), 0, 0.01f);
  EXPECT_TRUE(course.runner().GetAnimator()->currentState().isName("Run"));
  EXPECT_TRUE(course.runner().CheckOverlaps);
}

}  // namespace

TEST(Continue, AfterEveryKindOfFallTheHeroRunsOn) {
  using enum CollisionAnimType;
  // One Course serves all four falls, so a leftover of one continued run would show in the next.
  for (Course course; const CollisionAnimType fall : {Fly_Back, Side_Spin_L, Col_Front1, Col_Boost_Basic}) {
    SCOPED_TRACE(engine::nameOf(fall));
    course.lay({"."});
    course.play(0);
    die(fall);
    Main::SetTimescale(0, false);
    course.seconds(4);
    const std::int32_t used = RuntimeStatistics::Get(RUNTIMESTAT::KeepRunningUsed);
    course.hero().AutoResumeRun();
    EXPECT_EQ(RuntimeStatistics::Get(RUNTIMESTAT::KeepRunningUsed), used + 1);
    expectToRunOn(course);
    EXPECT_FALSE(GUIPanels::instance->isPanelActive(GUIPANEL::UiCanvas_ContinueRun));
    EXPECT_THAT(course.errors(), testing::IsEmpty());
  }
}

TEST(Continue, InARaceTheTimersClocksAreGivenBack) {
  Course course(PLAYMODE::multiplayer);
  MainCharacterController& hero = course.hero();
  die(CollisionAnimType::Col_Front1);
  Main::SetTimescale(0, false);
  // The timer runs for 2 seconds: after 1.9 it must still be going, after 2.1 it has called
  // ContinueRun(). Time is stopped meanwhile, so the animator has to follow real time until the
  // run goes on.
  hero.startRoutine(hero.ContinueTimer([&] { hero.ContinueRun(); }, 2, true, true));
  course.seconds(1.9f);
  EXPECT_TRUE(hero.continueTimerRunning);
  EXPECT_EQ(hero.MyAnimator->updateMode(), engine::AnimatorTime::Real);
  course.seconds(0.2f);
  expectToRunOn(course);
  EXPECT_EQ(hero.MyAnimator->updateMode(), engine::AnimatorTime::Scaled);
}

TEST(Continue, OutOfAHoleNoDroneComes) {
  Course course;
  course.lay({"_"});
  course.play(6, {}, [] { return Course::runner().IsIn(MOVEMENTSTATE::FreeFalling); });
  course.seconds(0.1f);
  course.hero().ContinueRun();
  course.seconds(0.9f);
  EXPECT_EQ(course.runner().MovementState(), MOVEMENTSTATE::FreeFalling);
  // "Course" is the object under which lay() puts its pieces, so this takes the hole away. Until
  // then the hero must go on falling, even after ContinueRun().
  engine::destroyNow(engine::Scenes::findByName("Course"));
  expectToRunOn(course);
}

TEST(Continue, ARunThatIsLeftMeanwhileLeavesNothingToTheNext) {
  Course course;
  MainCharacterController& hero = course.hero();
  int lapsed = 0;
  die(CollisionAnimType::Fly_Back);
  // The run is continued at once and then left, so this timer must never call back, though the 3
  // seconds it was given pass at home.
  hero.startRoutine(hero.ContinueTimer([&] { ++lapsed; }, 3, false, false));
  hero.ContinueRun();
  ASSERT_TRUE(course.director.goHome());
  course.seconds(3);
  ASSERT_TRUE(course.startFreeRun());
  EXPECT_EQ(lapsed, 0);
  EXPECT_FALSE(course.hero().continueTimerRunning);
  EXPECT_TRUE(course.runner().CheckOverlaps);
  EXPECT_THAT(course.errors(), testing::IsEmpty());
}

TEST(Continue, IsNotForBots) {
  Course course(PLAYMODE::multiplayer);
  const auto bot =
      course.level().multiplayerController->characterSceneObjects.front()->getComponent<BasicRunnerController>();
  // Sliding is a state that resuming would end, so it shows whether ResumeRun() leaves the bot
  // alone.
  bot->ChangeMovementState(MOVEMENTSTATE::Sliding);
  bot->ResumeRun();
  EXPECT_EQ(bot->MovementState(), MOVEMENTSTATE::Sliding);
}
