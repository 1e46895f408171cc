/*
 * Resumes chains of coroutines in which each waits for the next. A co_await goes through
 * await_transform, which notes a wait or links a child; advance() tests that wait and resumes the
 * innermost routine, whose end hands control back to its parent. A running frame cannot be
 * destroyed, so during a step end() and reset() mark routines instead, and advance() acts on the
 * marks once control is back. Ties, held in the promises and linked per component slot, let
 * endTied() find the routines of a component.
 */
#include "engine/time/Routine.hpp"

#include "engine/base/Log.hpp"
#include "engine/base/RecycledMemory.hpp"
#include "engine/time/FrameSteps.hpp"
#include "engine/time/RoutineTable.hpp"
#include "engine/time/Time.hpp"

#include <vector>

namespace engine {

namespace {

// The first tie of each component, by the index of the component's slot.
std::vector<RoutineTie*>& ties = *new std::vector<RoutineTie*>();

bool isOver(const RoutineWait& wait) {
  switch (wait.kind) {
    case RoutineWait::Kind::Frame: return true;
    case RoutineWait::Kind::Scaled: return Time::time() >= wait.until;
    case RoutineWait::Kind::Real: return Time::unscaledTime() >= wait.until;
    case RoutineWait::Kind::Condition: return wait.condition.holds(wait.condition.condition);
    case RoutineWait::Kind::Handle: return !wait.handle.isRunning();
  }
  return true;
}

// A condition that throws ends the wait, and the exception is rethrown in its routine.
bool mayGoOn(RoutinePromise& routine) {
  try {
    return isOver(routine.wait);
  } catch (...) {
    routine.exception = std::current_exception();
    return true;
  }
}

// Destroys `routine` with all that it waits for. The routine that waited for it becomes the innermost one and goes on.
void leaveToParent(RoutinePromise& outermost, RoutinePromise& routine) {
  RoutinePromise& parent = *routine.parent;
  // The links are mended before the frame goes, because destructors of its locals may run code
  // that looks at the chain. Without a child, the parent's co_await returns as if the routine had
  // ended normally.
  parent.child = nullptr;
  parent.wait = {};
  outermost.innermost = &parent;
  RoutineTable::destroy(routine);
}

RoutinePromise* firstKilled(RoutinePromise& outermost) {
  RoutinePromise* routine = &outermost;
  while (routine && !routine->killed) routine = routine->child;
  return routine;
}

}  // namespace

Routine& Routine::operator=(Routine&& other) noexcept {
  if (this != &other) {
    reset();
    frame_ = std::exchange(other.frame_, {});
  }
  return *this;
}

void Routine::reset() {
  if (!frame_) return;
  RoutinePromise& routine = std::exchange(frame_, {}).promise();
  if (routine.stepping) {
    // The frame is in use and stays until advance() has returned; `abandoned` then tells step() to
    // destroy it, as no Routine object owns it any more.
    routine.killed = routine.cutInside = routine.abandoned = true;
  } else {
    RoutineTable::destroy(routine);
  }
}

bool Routine::step() {
  if (!frame_) return false;
  RoutinePromise& routine = frame_.promise();
  if (routine.stepping) return true;
  if (routine.killed || frame_.done()) {
    reset();
    return false;
  }
  const bool running = RoutineTable::advance(routine);
  // The step may have destroyed this Routine object.
  const std::exception_ptr exception = std::exchange(routine.exception, {});
  // The exception has been taken out above, since the destructor of the promise logs one that it
  // still holds.
  if (routine.abandoned) RoutineTable::destroy(routine);
  if (exception && !running) std::rethrow_exception(exception);
  return running;
}

bool RoutineTable::advance(RoutinePromise& outermost) {
  enum class Next { GoesOn, Waits, Over };
  outermost.stepping = true;
  Next next = mayGoOn(*outermost.innermost) ? Next::GoesOn : Next::Waits;
  // One call can run several routines: when A waits for a new routine B that ends without waiting,
  // A runs, then B, then A again.
  do {
    if (next == Next::GoesOn) {
      RoutinePromise& routine = *outermost.innermost;
      const auto frame = RoutinePromise::Frame::from_promise(routine);
      // nextFrame and a child set no wait of their own and rely on this default of kind Frame.
      routine.wait = {};
      frame.resume();
      if (frame.done()) {
        outermost.innermost = routine.parent;
        next = routine.parent ? Next::GoesOn : Next::Over;
      } else if (routine.child) {
        // A child that was stepped by hand before may itself wait for others, so the chain
        // continues at its innermost routine.
        outermost.innermost = routine.child->innermost;
        next = mayGoOn(*outermost.innermost) ? Next::GoesOn : Next::Waits;
      } else {
        next = Next::Waits;
      }
    }
    // Asked again after each cut, because destructors run by leaveToParent() may mark further
    // routines. It also covers a condition that ended a routine while it was being tested, without
    // any resume.
    while (next != Next::Over && std::exchange(outermost.cutInside, false)) {
      RoutinePromise* const killed = firstKilled(outermost);
      if (killed == &outermost) {
        next = Next::Over;
      } else if (killed) {
        leaveToParent(outermost, *killed);
        next = Next::GoesOn;
      }
    }
  } while (next == Next::GoesOn);
  outermost.stepping = false;
  return next != Next::Over;
}

void RoutineTable::end(RoutinePromise& routine) {
  if (routine.killed) return;
  RoutinePromise* outermost = &routine;
  while (outermost->parent) outermost = outermost->parent;
  if (outermost != &routine && !outermost->stepping) {
    leaveToParent(*outermost, routine);
    // Clears the copy of the wait in the list of started routines; otherwise the parent would go
    // on only when the wait of the ended routine is over.
    wake(outermost->handle);
  } else if (outermost != &routine || !kill(routine.handle)) {
    routine.killed = outermost->cutInside =
        true;  // the step that is running notices it, or the next call of Routine::step
  }
}

void RoutineTable::destroy(RoutinePromise& routine) {
  // Set before any destructor runs, so that end() called from one returns at once.
  routine.killed = true;
  if (RoutinePromise* const child = std::exchange(routine.child, nullptr)) destroy(*child);
  RoutinePromise::Frame::from_promise(routine).destroy();
}

void RoutineTable::endTied(ObjectSlot component, bool ownedOnly) {
  const auto find = [&]() -> RoutineTie* {
    if (component.index >= ties.size()) return nullptr;
    const auto isMeant = [&](const RoutineTie& tie) {
      return tie.component.generation == component.generation && (!ownedOnly || &tie == &tie.routine->owner);
    };
    RoutineTie* tie = ties[component.index];
    while (tie && !isMeant(*tie)) tie = tie->next;
    return tie;
  };
  // Each round searches anew, since destructors run by end() may change the list. The tie is
  // released first: a running routine is only marked, and its tie would otherwise be found for
  // ever.
  while (RoutineTie* const tie = find()) {
    tie->release();
    end(*tie->routine);
  }
}

void RoutineTie::bind(RoutinePromise& promise, ObjectSlot slot) {
  if (slot.index == 0) return;
  routine = &promise;
  component = slot;
  // Slot 5 on an empty table makes room for indices 0 to 9. Doubling would make no room for index
  // 0, which has returned above.
  if (slot.index >= ties.size()) ties.resize(slot.index * std::size_t{2});
  RoutineTie*& first = ties[slot.index];
  next = first;
  if (next) next->previous = this;
  first = this;
}

void RoutineTie::release() {
  if (component.index == 0) return;
  (previous ? previous->next : ties[component.index]) = next;
  if (next) next->previous = previous;
  previous = next = nullptr;
  component = {};
}

void RoutinePromise::bindTo(const Component& component) {
  member.bind(*this, component.slot());
  killed = !member.routine;  // the component has been destroyed already
}

RoutinePromise::~RoutinePromise() {
  // step() and finishWait() take exceptions out. One that is still here, as after
  // RoutineTable::step, is logged while the ties can still name the component.
  if (exception) logUntaken();
  member.release();
  owner.release();
}

void RoutinePromise::logUntaken() const {
  const Object* const component = ObjectSlots::find((owner.routine ? owner : member).component);
  try {
    std::rethrow_exception(exception);
  } catch (...) {
    logCurrentException(
        component ? "routine of \"" + static_cast<const Component*>(component)->name() + "\"" : "routine");
  }
}

void* RoutinePromise::operator new(std::size_t size) { return takeMemory(size); }
void RoutinePromise::operator delete(void* frame, std::size_t size) { giveMemory(frame, size); }

RoutinePromise::Waiter RoutinePromise::await_transform(detail::NextFrame) { return {this, false}; }

RoutinePromise::Waiter RoutinePromise::await_transform(detail::Seconds duration) {
  // Slightly shorter, so that rounding errors in the sum of the frame lengths do not cost one more frame.
  const double length = duration.seconds * (1 - 1e-6);
  wait.kind = duration.real ? RoutineWait::Kind::Real : RoutineWait::Kind::Scaled;
  // At time 10, a wait of 1 second gives 10.999999. It counts from the present frame, not from
  // when the last wait was due.
  wait.until = (duration.real ? Time::unscaledTime() : Time::time()) + length;
  return {this, false};
}

RoutinePromise::Waiter RoutinePromise::await_transform(detail::Until until) {
  if (until.holds(until.condition)) return {this, true};
  wait.kind = RoutineWait::Kind::Condition;
  wait.condition = until;
  return {this, false};
}

RoutinePromise::Waiter RoutinePromise::await_transform(Routine&& routine) {
  if (!routine.frame_) return {this, true};
  child = &std::exchange(routine.frame_, {}).promise();
  child->parent = this;
  // The child may have ended before it was waited for.
  const bool over = child->killed || Frame::from_promise(*child).done();
  return {this, over};
}

RoutinePromise::Waiter RoutinePromise::await_transform(RoutineHandle awaited) {
  if (!awaited.isRunning()) return {this, true};
  RoutineTable::await(awaited);
  wait.kind = RoutineWait::Kind::Handle;
  wait.handle = awaited;
  return {this, false};
}

void RoutinePromise::finishWait() {
  if (child) {
    RoutinePromise& ended = *std::exchange(child, nullptr);
    // Taken out before the child is destroyed, or its destructor would log it. The child's locals
    // are gone before the parent sees the exception.
    const std::exception_ptr thrown = std::exchange(ended.exception, {});
    RoutineTable::destroy(ended);
    if (thrown) std::rethrow_exception(thrown);
  }
  if (exception) std::rethrow_exception(std::exchange(exception, {}));
}

bool hasRoutines(ObjectSlot component) { return component.index < ties.size() && ties[component.index]; }
void endRoutinesOf(ObjectSlot component) { RoutineTable::endTied(component, false); }
void endOwnedRoutinesOf(ObjectSlot behaviour) { RoutineTable::endTied(behaviour, true); }

}  // namespace engine
