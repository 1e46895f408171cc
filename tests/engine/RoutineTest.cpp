/*
 * Checks how coroutines of type Routine start, wait, end and fail when a Scheduler, a component,
 * another routine or the test itself steps them. Starting one runs its first step at once, and
 * each frame of the TestWorld brings the next. Routines and the destructors of their locals write
 * to one global trace, whose order shows both what ran and when a coroutine's frame was destroyed.
 * The fixture clears that trace before each test. The words "never" and "rest" mark code behind a
 * kill that must not or must still run.
 */
#include "engine/base/Log.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/time/Time.hpp"
#include "tests/support/TestWorld.hpp"

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

using namespace engine;

namespace {

// What has happened, in its order.
std::string trace;

// Writes its name when it is destroyed and cannot be copied, so one object in a routine gives
// exactly one "~name" in the trace.
struct Local {
  std::string name;
  explicit Local(std::string n) : name(std::move(n)) {}
  Local(const Local&) = delete;
  ~Local() { trace += "~" + name + " "; }
};

// Never ends by itself. The counter is raised before the wait, so it is already 1 when start
// returns.
Routine count(int& steps) {
  for (;;) {
    ++steps;
    co_await nextFrame;
  }
}

// Takes the text by value, as the coroutine outlives the caller's temporaries. With 0 frames it
// never waits and ends within its first step.
Routine say(std::string text, int frames = 0) {
  const Local local(text);
  for (int i = 0; i < frames; ++i) co_await nextFrame;
  trace += text + " ";
}

struct Worker : Behaviour {
  int steps = 0;
  std::function<void()> inFrame;

  void onFrame() override {
    // Empties inFrame before the call, so the function runs in one frame only and may itself set a
    // new one.
    if (inFrame) std::exchange(inFrame, nullptr)();
  }

  Routine work() {
    const Local local("work");
    for (;;) {
      ++steps;
      co_await nextFrame;
    }
  }
  Routine destroyItself() {
    const Local local("member");
    co_await nextFrame;
    // The worker is gone after this line. The step still runs on to the next wait, so it may touch
    // the global trace but no member.
    destroyNow(object());
    trace += "rest ";
    co_await nextFrame;
    trace += "never ";
  }
  // The condition reads a member through `this`, so it must not be asked once the worker is
  // destroyed. `condition` is held by reference and has to outlive the routine.
  Routine waitFor(bool& condition) {
    const Local local("waitFor");
    co_await until([this, &condition] { return steps > 0 && condition; });
    ++steps;
  }
};
COMPONENT(Worker, Behaviour);

class Routines : public testing::Test {
protected:
  Routines() { trace.clear(); }

  Ref<Worker> makeWorker() { return SceneObject::create("worker")->addComponent<Worker>(); }

  TestWorld world;
  Scheduler& shared = Scheduler::shared();
};

TEST_F(Routines, stepInsideStartAndThenOnceAFrame) {
  int fromOutside = 0, fromCallback = 0;
  shared.start(count(fromOutside));
  EXPECT_EQ(fromOutside, 1);
  const auto worker = makeWorker();
  worker->inFrame = [&] { shared.start(count(fromCallback)); };
  world.frames();
  EXPECT_EQ(fromOutside, 2);
  // The callback's routine has had its first step inside start; being started in the middle of a
  // frame does not earn it a second one there.
  EXPECT_EQ(fromCallback, 1);  // its next step belongs to the next frame
  world.frames();
  EXPECT_EQ(fromOutside, 3);
  EXPECT_EQ(fromCallback, 2);
}

TEST_F(Routines, handleOfOneThatEndsInItsFirstStepIsStaleAtOnce) {
  const RoutineHandle ended = shared.start(say("done"));
  EXPECT_EQ(trace, "done ~done ");
  int steps = 0;
  const RoutineHandle next = shared.start(count(steps));  // takes the place of the first
  // Neither a handle to an ended routine nor an empty one may act on `next`, even though it reuses
  // the place of the first.
  for (const RoutineHandle& handle : {ended, RoutineHandle()}) {
    EXPECT_FALSE(handle.isRunning());
    EXPECT_FALSE(handle.kill());
  }
  EXPECT_TRUE(next.isRunning());
  EXPECT_TRUE(next.kill());
  world.frames();
  EXPECT_EQ(steps, 1);
}

// Takes the handle by reference because it is filled only when start returns, after the first
// step. It may therefore be used only behind the first wait.
Routine killItself(const RoutineHandle& self) {
  const Local local("local");
  co_await nextFrame;
  EXPECT_TRUE(self.kill());
  EXPECT_FALSE(self.isRunning());
  trace += "rest ";
  co_await nextFrame;
  trace += "never ";
}

TEST_F(Routines, killedInsideItsOwnStepFinishesThatStep) {
  RoutineHandle self;
  self = shared.start(killItself(self));
  world.frames(3);
  // A kill from inside takes effect at the next wait: the step finishes, then the locals are
  // destroyed, and the two further frames add nothing.
  EXPECT_EQ(trace, "rest ~local ");
}

Routine awaitSay(std::string text, int frames) {
  const Local local("parent");
  // The text is long enough to need memory of its own and is a temporary of the co_await
  // expression; the child keeps a copy for its later steps.
  co_await say(text + " of a text too long for the string itself", frames);
  trace += "on ";
  co_await say("short");
}

TEST_F(Routines, parentGoesOnInTheFrameInWhichItsChildEnds) {
  const auto handle = shared.start(awaitSay("a", 1));
  EXPECT_EQ(trace, "");
  world.frames();
  const std::string text = "a of a text too long for the string itself ";
  // One frame holds it all: the child speaks and ends, the parent goes on, and the second child,
  // which waits for no frame, starts and ends before the parent does.
  EXPECT_EQ(trace, text + "~" + text + "on short ~short ~parent ");
  EXPECT_FALSE(handle.isRunning());
}

TEST_F(Routines, killingRunsTheDestructorsOfLocalsInnermostFirst) {
  const auto handle = shared.start(awaitSay("a", 9));
  handle.kill();
  // The child is destroyed before the parent that waits for it, and its text never appears because
  // it had frames left.
  EXPECT_EQ(trace, "~a of a text too long for the string itself ~parent ");
}

TEST_F(Routines, ownedEndWithTheirObjectNotWithTheirComponentsSwitch) {
  int steps = 0;
  const auto deactivated = makeWorker(), destroyed = makeWorker(), disabled = makeWorker();
  const RoutineHandle handles[] = {deactivated->startRoutine(count(steps)),
      destroyed->startRoutine(count(steps)),
      disabled->startRoutine(count(steps))};
  deactivated->object().setActive(false);
  destroyNow(destroyed->object());
  disabled->setEnabled(false);
  EXPECT_FALSE(handles[0].isRunning());
  EXPECT_FALSE(handles[1].isRunning());
  // Counting starts afresh, so the 1 after the next frame comes from the disabled worker alone.
  // Switching off a component does not end its routines; deactivating or destroying the object
  // does.
  steps = 0;
  world.frames();
  EXPECT_EQ(steps, 1);

  deactivated->object().setActive(true);
  world.frames();
  EXPECT_EQ(steps, 2);  // an ended one does not come back
  // A disabled component may also start new routines. stopAllRoutines then ends this one and the
  // older one behind handles[2].
  EXPECT_TRUE(disabled->startRoutine(count(steps)).isRunning());
  disabled->stopAllRoutines();
  EXPECT_FALSE(handles[2].isRunning());
}

TEST_F(Routines, kindsStayApart) {
  int steps = 0;
  Scheduler other;
  const auto worker = makeWorker();
  const auto owned = worker->startRoutine(count(steps));
  const auto scheduled = shared.start(count(steps));
  const auto elsewhere = other.start(count(steps));
  // Given to no scheduler, so neither killAll nor the deactivated object reaches it, and it can
  // still be stepped at the end.
  Routine byHand = count(steps);

  shared.killAll();
  EXPECT_FALSE(scheduled.isRunning());
  EXPECT_TRUE(owned.isRunning() && elsewhere.isRunning());
  other.killAll();
  EXPECT_TRUE(owned.isRunning());
  EXPECT_FALSE(elsewhere.isRunning());

  const auto survivor = shared.start(count(steps));
  worker->object().setActive(false);
  EXPECT_TRUE(survivor.isRunning());
  EXPECT_FALSE(owned.isRunning());
  EXPECT_TRUE(byHand.step());
}

// Ends itself along with the others. What it starts behind killAll in the same step is not
// affected by that call.
Routine killAllOthers(Scheduler& scheduler) {
  co_await nextFrame;
  scheduler.killAll();
  trace += "all ";
  scheduler.start(say("new", 1));
  co_await nextFrame;
  trace += "never ";
}

TEST_F(Routines, killAllFromInsideEndsTheCallerAfterItsStepAndSparesWhatItStartsNext) {
  shared.start(killAllOthers(shared));
  shared.start(say("other", 5));
  world.frames(3);
  // The caller was started first, so "other" is destroyed in its first frame before it can speak.
  // "new" takes its last step in the frame after that.
  EXPECT_EQ(trace, "~other all new ~new ");
}

// The awaited work never finishes by itself, so "parent " can appear only if destroying the worker
// counts as the end of the child.
Routine awaitWork(Ref<Worker> worker) {
  co_await worker->work();
  trace += "parent ";
}

TEST_F(Routines, memberFunctionEndsWithItsComponentWhoeverStepsIt) {
  const auto worker = makeWorker();
  bool condition = false;
  const auto scheduled = shared.start(worker->work());
  const auto asking = shared.start(worker->waitFor(condition));
  const auto parent = shared.start(awaitWork(worker));
  Routine byHand = worker->work();
  EXPECT_TRUE(byHand.step());
  Routine neverStarted = worker->work();

  // Destroys only the component and leaves its object alive. The condition turns true afterwards,
  // so that waitFor would go on if anyone still asked it.
  destroyNow(Ref<Component>(worker));
  condition = true;
  EXPECT_FALSE(scheduled.isRunning());
  EXPECT_FALSE(asking.isRunning());
  EXPECT_TRUE(parent.isRunning());  // no member: it goes on as if its child had ended
  world.frames();
  EXPECT_NE(trace.find("parent "), std::string::npos);
  EXPECT_FALSE(byHand.step());
  // A member routine that was never started is over too: starting it yields a handle that is not
  // running.
  EXPECT_FALSE(shared.start(std::move(neverStarted)).isRunning());
}

Routine outlive(Ref<Worker> worker) {
  co_await worker->destroyItself();
  // A Ref to a destroyed component tests false, so the parent can tell that the child took its
  // worker along.
  trace += worker ? "alive " : "gone ";
}

TEST_F(Routines, mayDestroyTheObjectThatItBelongsTo) {
  const auto owner = makeWorker();
  const auto owned = owner->startRoutine(owner->destroyItself());
  world.frames(2);
  EXPECT_EQ(trace, "rest ~member ");
  EXPECT_FALSE(owned.isRunning());

  trace.clear();
  shared.start(outlive(makeWorker()));
  // One frame is enough: the child ends with the step that destroys its worker, and the parent,
  // which is no member, goes on at once.
  world.frames();
  EXPECT_EQ(trace, "rest ~member gone ");
}

Routine awaitHandle(RoutineHandle handle) {
  co_await handle;
  trace += "on ";
}

// It takes its steps before the one that it waits for.
Routine startAndAwait() {
  // Waiting a frame first means that the child is started during a frame and stands behind this
  // routine in the order.
  co_await nextFrame;
  const RoutineHandle child = Scheduler::shared().start(say("child", 1));
  co_await child;
  trace += "on ";
}

TEST_F(Routines, awaitedHandleLetsGoOnWhenItIsOverKilledOrNot) {
  shared.start(startAndAwait());
  // The child starts in the first frame and ends in the second. The waiting routine, although
  // stepped before it, must still go on in that same second frame.
  world.frames(2);
  EXPECT_EQ(trace, "child ~child on ");

  trace.clear();
  const RoutineHandle killed = shared.start(say("killed", 9));
  shared.start(awaitHandle(killed));
  killed.kill();
  world.frames();
  EXPECT_EQ(trace, "~killed on ");

  trace.clear();
  // A handle that is already over causes no wait, so "on " is written before start returns.
  shared.start(awaitHandle(killed));
  EXPECT_EQ(trace, "on ");
}

Routine wait(detail::Seconds duration, std::string text) {
  co_await duration;
  trace += text;
}

TEST_F(Routines, timeWaitsFollowTheirClocksAndFramesGoOnAtTimeScaleZero) {
  int frames = 0;
  shared.start(wait(seconds(0.3f), "scaled "));
  shared.start(wait(realSeconds(0.5f), "real "));
  shared.start(count(frames));
  // The counts fit frames of 0.1 s. After two frames the scaled clock is at 0.2 and stops there,
  // while the real one passes 0.5 during the next four. The counter then shows 1 + 2 + 4 = 7,
  // since frames do not depend on the time scale.
  world.frames(2);
  EXPECT_EQ(trace, "");
  Time::setTimeScale(0);
  world.frames(4);
  EXPECT_EQ(trace, "real ");
  EXPECT_EQ(frames, 7);
  Time::setTimeScale(1);
  world.frames(2);
  EXPECT_EQ(trace, "real scaled ");
}

TEST_F(Routines, pausedKeepTheirPlaceAndTakeNoSteps) {
  int steps = 0;
  const auto handle = shared.start(count(steps));
  handle.pause();
  world.frames(2);
  EXPECT_EQ(steps, 1);
  EXPECT_TRUE(handle.isRunning());
  handle.resume();
  world.frames();
  EXPECT_EQ(steps, 2);
}

Routine fail(int frames) {
  const Local local("fail");
  for (int i = 0; i < frames; ++i) co_await nextFrame;
  throw std::runtime_error("failure");
}
Routine catchFailure(int frames) {
  try {
    co_await fail(frames);
  } catch (const std::runtime_error& error) {
    trace += std::string("caught ") + error.what() + " ";
  }
  Ref<Worker> none;
  try {
    int asked = 0;
    // The first question only raises `asked` to 1 and is answered with false. The second, a frame
    // later, uses the empty reference and throws, so the exception comes from the waiting and
    // still reaches this try block.
    co_await until([&] { return ++asked > 1 && none->steps > 0; });
  } catch (const MissingReference&) {
    trace += "condition ";
  }
}

TEST_F(Routines, exceptionReachesTheParentOrIsLoggedAndEverythingElseGoesOn) {
  std::string logged;
  setLogHook([&](std::string_view text, std::string_view, LogType type) {
    if (type == LogType::Exception) logged += std::string(text) + ";";
  });
  shared.start(catchFailure(0));
  const auto alone = makeWorker()->startRoutine(fail(1));
  int steps = 0;
  shared.start(count(steps));
  EXPECT_EQ(trace, "~fail caught failure ");
  EXPECT_EQ(logged, "");
  world.frames();
  // Both happen in the one frame: the failing condition is caught by its routine, while the
  // worker's routine has no parent to catch its error, so it is logged under the object's name.
  EXPECT_EQ(trace, "~fail caught failure condition ~fail ");
  EXPECT_EQ(logged, "routine of \"worker\": failure;");
  EXPECT_FALSE(alone.isRunning());
  EXPECT_EQ(steps, 2);
  // The hook refers to the local `logged`, so it has to be removed before that string goes away.
  setLogHook({});
}

TEST_F(Routines, steppedByHandRunsOnlyThenAndHandsOutExceptions) {
  Routine routine = say("hand", 1);
  world.frames();
  EXPECT_EQ(trace, "");
  // step returns true while the routine still waits and false in the step that ends it, and after
  // that it keeps returning false without running anything.
  EXPECT_TRUE(routine.step());
  EXPECT_FALSE(routine.step());
  EXPECT_FALSE(routine.step());
  EXPECT_EQ(trace, "hand ~hand ");

  Routine waiting = wait(seconds(0.2f), "waited ");
  while (waiting.step()) world.frames();
  EXPECT_EQ(trace, "hand ~hand waited ");

  Routine failing = fail(1);
  EXPECT_TRUE(failing.step());
  // With no scheduler in between, the exception comes straight out of step. The routine counts as
  // ended from then on.
  EXPECT_THROW(failing.step(), std::runtime_error);
  EXPECT_FALSE(failing.step());
  EXPECT_FALSE(Routine().step());
}

Routine dropItself(Routine& self) {
  const Local local("dropped");
  // Empties the Routine that holds this very coroutine while it runs. As with a kill from inside,
  // the locals must live until the step reaches its next wait.
  self = {};
  trace += "rest ";
  co_await nextFrame;
  trace += "never ";
}

TEST_F(Routines, steppedByHandMayDropItself) {
  Routine self;
  // The call only creates the routine and runs none of its body, so `self` is filled by the time
  // step reaches the assignment.
  self = dropItself(self);
  EXPECT_FALSE(self.step());
  EXPECT_EQ(trace, "rest ~dropped ");
}

// Temporaries in a co_await expression that own memory: each must be destroyed exactly once.
struct Record {
  std::string name;
  std::vector<int> numbers;
};
Routine take(std::shared_ptr<int> shared, std::string text, std::vector<std::string> list) {
  co_await nextFrame;
  trace += text + std::to_string(shared.use_count()) + std::to_string(list.size()) + " ";
}
Routine takeRecord(Record record) {
  co_await nextFrame;
  trace += record.name + std::to_string(record.numbers.size()) + " ";
}
// The strings of 40 characters are too long to be stored in place, so a temporary destroyed twice
// would free its memory twice. The shared pointer's use count reveals copies that were never
// destroyed.
Routine awaitTemporaries(std::shared_ptr<int> shared) {
  co_await take(shared, std::string(40, 'x'), std::vector<std::string>(2, std::string(40, 'y')));
  co_await take(std::move(shared), "a literal that is too long to be kept in place ", {});
  const Record record{std::string(40, 'z'), {1, 2, 3}};
  co_await takeRecord(record);
  bool named = false;
  const std::function<bool()> condition = [&named, text = std::string(40, 'c')] { return named || text.empty(); };
  named = true;
  co_await until(condition);
  // Creating the child does not start it; it is moved into the await and takes its first step
  // there.
  Routine child = say("moved", 1);
  co_await std::move(child);
}

TEST_F(Routines, temporariesInAnAwaitAreDestroyedOnce) {
  const auto value = std::make_shared<int>(1);
  const auto handle = shared.start(awaitTemporaries(value));
  EXPECT_GT(value.use_count(), 1);
  // Four of the awaited routines need one frame each and the condition holds when first asked, so
  // five frames are enough.
  world.frames(5);
  EXPECT_FALSE(handle.isRunning());
  EXPECT_EQ(value.use_count(), 1);
  // Killed in its first wait, with the temporaries of that expression still alive; they have to go
  // as well, which brings the count back to 1.
  shared.start(awaitTemporaries(value)).kill();
  EXPECT_EQ(value.use_count(), 1);
}

TEST_F(Routines, delayedCallsRepeatAndEndWithTheirOwner) {
  const auto worker = makeWorker();
  int once = 0, often = 0;
  worker->callDelayed(0.2f, [&] { ++once; });
  // First called after 0.1 s and then every 0.2 s. With frames of 0.1 s, five frames bring calls
  // at 0.1, 0.3 and 0.5, while the call without an interval comes once. The next would be due at
  // 0.7, within the frames that follow the destruction.
  worker->callDelayed(
      0.1f, [&] { ++often; }, 0.2f);
  world.frames();
  EXPECT_EQ(once, 0);
  EXPECT_EQ(often, 1);
  world.frames(4);
  EXPECT_EQ(once, 1);
  EXPECT_EQ(often, 3);
  destroy(Ref<SceneObject>(worker->object()));
  world.frames(4);
  EXPECT_EQ(often, 3);
}

}  // namespace
