/*
 * Keeps the started routines in one list and steps those whose waits are over, at most once a
 * frame each. start() adds an entry and runs the first step at once; after that stepFrame() tests
 * the copied waits and calls step(), which lets advance() run the chain and then copies its new
 * wait or ends the entry. Ended entries stay as gaps until compact(), so that positions hold
 * during a frame.
 */
#include "engine/time/Scheduler.hpp"

#include "engine/base/Log.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/time/FrameSteps.hpp"
#include "engine/time/RoutineTable.hpp"
#include "engine/time/RunningList.hpp"
#include "engine/time/Time.hpp"

namespace engine {

namespace {

// A copy of what each started routine waits for. Most routines go on waiting, and so a frame reads only this list.
struct Started {
  RoutineWait wait;
  RoutinePromise* routine;
  std::uint32_t scheduler;
  std::int32_t steppedFrame;
  bool paused = false;
  bool awaited = false;
};

// Never freed, because static schedulers still use it when the program ends.
RunningList<Started>& started = *new RunningList<Started>();

// Set when a routine has ended for which another one waits. That one may go on in the same frame, although its turn is
// over.
bool awaitedEnded = false;

bool mayStep(std::size_t position, std::int32_t frame) {
  const Started& entry = started[position];
  return started.runs(position) && !entry.paused && entry.steppedFrame != frame;
}

Routine callAfter(float delay, std::function<void()> action, float interval) {
  // Suspends even with a delay of 0, so the action is not called inside start() but in a later
  // frame.
  co_await seconds(delay);
  action();
  while (interval > 0) {
    // Each interval counts from the frame of the last call: with 1 second and frames of 0.3
    // seconds the calls come 1.2 seconds apart, and a long frame brings one call, not several.
    co_await seconds(interval);
    action();
  }
}

}  // namespace

RoutineHandle RoutineTable::start(Routine routine, std::uint32_t scheduler, ObjectSlot owner) {
  if (!routine.frame_ || routine.frame_.done() || routine.frame_.promise().killed) return {};
  RoutinePromise& promise = std::exchange(routine.frame_, {}).promise();
  const auto name = started.add({{}, &promise, scheduler, 0});
  RoutineHandle handle;
  handle.index_ = name.index;
  handle.generation_ = name.generation;
  // Handle and tie are set before the first step, because the routine may be ended from inside it.
  promise.handle = handle;
  promise.owner.bind(promise, owner);
  step(started.size() - 1);
  return handle;
}

void RoutineTable::step(std::size_t position) {
  started[position].steppedFrame = Time::frameCount();
  RoutinePromise& routine = *started[position].routine;
  if (advance(routine)) {
    // Looked up again, because routines started during advance() may have moved the entries.
    started[position].wait = routine.innermost->wait;
  } else {
    // The entry goes first, so that destructors find the routine ended. If it was killed during
    // its own step, its entry has ended already and end() leaves it alone.
    remove(position);
    destroy(routine);
  }
}

void RoutineTable::remove(std::size_t position) {
  if (started[position].awaited) awaitedEnded = true;
  started.end(position);
}

void RoutineTable::stepFrame() {
  const std::int32_t frame = Time::frameCount();
  const double scaledTime = Time::time();
  const double realTime = Time::unscaledTime();
  // Routines started during the passes lie beyond `count`; they have had their step for this frame
  // in start().
  const std::size_t count = started.size();
  for (std::size_t position = 0; position < count; ++position) {
    if (!mayStep(position, frame)) continue;
    // Frame and Condition waits pass all three tests; advance() then calls the condition.
    const RoutineWait& wait = started[position].wait;
    if (wait.kind == RoutineWait::Kind::Scaled && scaledTime < wait.until) continue;
    if (wait.kind == RoutineWait::Kind::Real && realTime < wait.until) continue;
    if (wait.kind == RoutineWait::Kind::Handle && wait.handle.isRunning()) continue;
    step(position);
  }
  // If A stands before B in the list and waits for it, the first pass skips A and ends B, and the
  // second lets A go on in the same frame. That may end a routine awaited by others, hence the
  // loop.
  while (std::exchange(awaitedEnded, false)) {
    for (std::size_t position = 0; position < count; ++position) {
      const RoutineWait& wait = started[position].wait;
      if (wait.kind != RoutineWait::Kind::Handle || wait.handle.isRunning()) continue;
      if (mayStep(position, frame)) step(position);
    }
  }
  started.compact();
}

bool RoutineTable::isRunning(RoutineHandle handle) {
  return started.find({handle.index_, handle.generation_}) != started.none;
}

bool RoutineTable::kill(RoutineHandle handle) {
  const std::size_t position = started.find({handle.index_, handle.generation_});
  if (position == started.none) return false;
  RoutinePromise& routine = *started[position].routine;
  remove(position);
  if (routine.stepping) {
    // The frame is in use: advance() notices the marks, and step() then destroys it.
    routine.killed = routine.cutInside = true;
  } else {
    destroy(routine);
  }
  return true;
}

void RoutineTable::setPaused(RoutineHandle handle, bool paused) {
  const std::size_t position = started.find({handle.index_, handle.generation_});
  if (position != started.none) started[position].paused = paused;
}

void RoutineTable::wake(RoutineHandle handle) {
  const std::size_t position = started.find({handle.index_, handle.generation_});
  // A default wait is of kind Frame, which passes the wait tests in stepFrame().
  if (position != started.none) started[position].wait = {};
}

void RoutineTable::await(RoutineHandle handle) {
  const std::size_t position = started.find({handle.index_, handle.generation_});
  if (position != started.none) started[position].awaited = true;
}

void RoutineTable::killAll(std::uint32_t scheduler) {
  // Routines that are started while another one is destroyed here live on.
  const std::size_t count = started.size();
  for (std::size_t position = 0; position < count; ++position)
    if (started.runs(position) && started[position].scheduler == scheduler) kill(started[position].routine->handle);
}

int RoutineTable::runningCount(std::uint32_t scheduler) {
  int count = 0;
  for (std::size_t position = 0; position < started.size(); ++position)
    count += started.runs(position) && started[position].scheduler == scheduler;
  return count;
}

void RoutineTable::endEverything() {
  // The size is read anew in each round, so that routines started by destructors meanwhile are
  // ended too.
  for (std::size_t position = 0; position < started.size(); ++position)
    if (started.runs(position)) kill(started[position].routine->handle);
  started.compact();
}

void stepRoutines() { RoutineTable::stepFrame(); }

bool RoutineHandle::isRunning() const { return RoutineTable::isRunning(*this); }
bool RoutineHandle::kill() const { return RoutineTable::kill(*this); }
void RoutineHandle::pause() const { RoutineTable::setPaused(*this, true); }
void RoutineHandle::resume() const { RoutineTable::setPaused(*this, false); }

Scheduler::Scheduler() {
  // 0 marks the routines of behaviours, so the first scheduler gets 1.
  static std::uint32_t last = RoutineTable::owned;
  id_ = ++last;
}
Scheduler::~Scheduler() { killAll(); }

Scheduler& Scheduler::shared() {
  static auto& scheduler = *new Scheduler();
  return scheduler;
}

RoutineHandle Scheduler::start(Routine routine) { return RoutineTable::start(std::move(routine), id_); }
void Scheduler::killAll() { RoutineTable::killAll(id_); }
int Scheduler::runningCount() const { return RoutineTable::runningCount(id_); }

RoutineHandle Behaviour::startRoutine(Routine routine) {
  if (!object().activeInHierarchy()) {
    logWarning("A routine does not start on the inactive object " + name());
    return {};
  }
  // The slot becomes the owner tie by which stopAllRoutines() finds the routine, since behaviours
  // share one scheduler number.
  return RoutineTable::start(std::move(routine), RoutineTable::owned, slot());
}

void Behaviour::stopRoutine(RoutineHandle handle) { handle.kill(); }
void Behaviour::stopAllRoutines() { RoutineTable::endTied(slot(), true); }

RoutineHandle Behaviour::callDelayed(float delay, std::function<void()> action, float interval) {
  return startRoutine(callAfter(delay, std::move(action), interval));
}

}  // namespace engine
