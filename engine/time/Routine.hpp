#pragma once

#include "engine/scene/Component.hpp"
#include "engine/time/RoutineHandle.hpp"

#include <concepts>
#include <coroutine>
#include <cstddef>
#include <cstdint>
#include <exception>
#include <type_traits>
#include <utility>

namespace engine {

struct RoutinePromise;

// A function that runs in steps over several frames. It waits with
//   co_await nextFrame;            co_await seconds(n);          co_await realSeconds(n);
//   co_await until(condition);     co_await otherRoutine(…);     co_await handle;
// Take arguments by value. A routine that is a member function of a component ends with that component, whoever steps
// it; work that must outlive its object is a free function that takes Refs. The captures of a lambda are stored in the
// lambda, not in the routine: a lambda that is itself a routine must exist until the routine ends, or take arguments
// instead.
//
// g++ 12 has a bug: an object that owns memory is destroyed twice if it is created inside the co_await expression, with
// braces, as a lambda with captures or by `a ? b : c`. Create it on the line before, or name the routine:
//   Routine child = load({path, options});
//   co_await std::move(child);
class [[nodiscard]] Routine {
public:
  using promise_type = RoutinePromise;

  Routine() = default;
  Routine(Routine&& other) noexcept : frame_(std::exchange(other.frame_, {})) {}
  Routine& operator=(Routine&& other) noexcept;
  ~Routine() { reset(); }

  // For a routine that its owner steps by hand. Runs it to its next wait, or does nothing while the present wait is not
  // over. Returns false when the routine has ended. An exception of the routine leaves this call.
  bool step();

private:
  friend struct RoutinePromise;
  friend struct RoutineTable;
  explicit Routine(std::coroutine_handle<RoutinePromise> frame) : frame_(frame) {}
  void reset();

  std::coroutine_handle<RoutinePromise> frame_;
};

namespace detail {

struct NextFrame {};
struct Seconds {
  float seconds;
  bool real;
};
struct Until {
  bool (*holds)(const void* condition);
  const void* condition;
};
template <class Condition> struct UntilOwned { Condition condition; };

template <class Condition> bool holds(const void* condition) {
  return (*static_cast<Condition*>(const_cast<void*>(condition)))();
}

}  // namespace detail

inline constexpr detail::NextFrame nextFrame;
// Waits in scaled time.
constexpr detail::Seconds seconds(float seconds) { return {seconds, false}; }
constexpr detail::Seconds realSeconds(float seconds) { return {seconds, true}; }
// Waits until `condition()` returns true. It is called once a frame; if it is true at once, the routine goes on in the
// same frame.
template <class Condition> auto until(Condition&& condition) {
  using Plain = std::remove_reference_t<Condition>;
  if constexpr (std::is_lvalue_reference_v<Condition> && !std::is_function_v<Plain>) {
    return detail::Until{detail::holds<Plain>, &condition};
  } else {
    using Owned = std::decay_t<Condition>;
    static_assert(std::is_trivially_destructible_v<Owned>,
        "name the condition on the line before: it captures something that owns memory");
    return detail::UntilOwned<Owned>{std::forward<Condition>(condition)};
  }
}

// What a suspended routine waits for.
struct RoutineWait {
  enum class Kind : std::uint8_t { Frame, Scaled, Real, Condition, Handle };
  RoutineWait() : until(0) {}

  Kind kind = Kind::Frame;
  union {
    double until;  // Scaled, Real: the time at which the routine goes on
    detail::Until condition;
    RoutineHandle handle;
  };
};

// Ties a routine to a component, so that the routine ends with it. The ties of one component form a linked list.
struct RoutineTie {
  RoutinePromise* routine = nullptr;
  ObjectSlot component;
  RoutineTie* previous = nullptr;
  RoutineTie* next = nullptr;

  void bind(RoutinePromise& promise, ObjectSlot slot);
  void release();
};

// The state of one routine. Routines that wait for one another form a chain. The outermost one has been started, or is
// stepped by hand; it knows the innermost one, which is the one that goes on next.
struct RoutinePromise {
  using Frame = std::coroutine_handle<RoutinePromise>;

  RoutinePromise() : innermost(this) {}
  // The compiler passes the arguments of the routine, and before them the object if it is a member function.
  template <class First, class... Rest> explicit RoutinePromise(const First& first, const Rest&...) : innermost(this) {
    // g++ 12 passes the object's type as a reference.
    if constexpr (std::derived_from<std::remove_cvref_t<First>, Component>) bindTo(first);
  }
  RoutinePromise(const RoutinePromise&) = delete;
  ~RoutinePromise();

  static void* operator new(std::size_t size);
  static void operator delete(void* frame, std::size_t size);

  Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { exception = std::current_exception(); }

  // Suspends the routine with `wait` set, or lets it go on at once if `ready`. When the routine goes on, it rethrows
  // what a child or a condition has thrown.
  struct Waiter {
    RoutinePromise* promise;
    bool ready;
    bool await_ready() const noexcept { return ready; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const {
      if (promise->child || promise->exception) promise->finishWait();
    }
  };
  template <class Condition> struct ConditionWaiter : Waiter {
    Condition condition;
    bool await_ready() { return condition(); }
    void await_suspend(std::coroutine_handle<>) {
      promise->wait.kind = RoutineWait::Kind::Condition;
      promise->wait.condition = {detail::holds<Condition>, &condition};
    }
  };

  Waiter await_transform(detail::NextFrame);
  Waiter await_transform(detail::Seconds);
  Waiter await_transform(detail::Until);
  template <class Condition> ConditionWaiter<Condition> await_transform(detail::UntilOwned<Condition> until) {
    return {{this, false}, until.condition};
  }
  Waiter await_transform(Routine&& child);
  Waiter await_transform(RoutineHandle handle);
  void finishWait();
  void bindTo(const Component& component);
  void logUntaken() const;

  RoutineWait wait;
  bool stepping = false;   // set in the outermost: a routine of the chain is running
  bool killed = false;     // takes no further step
  bool cutInside = false;  // set in the outermost: a routine of the chain was killed while one was running
  bool abandoned = false;  // its Routine object was destroyed while it was running
  RoutineHandle handle;    // set in the outermost if a scheduler or a behaviour has started it
  RoutinePromise* innermost;
  RoutinePromise* parent = nullptr;
  RoutinePromise* child = nullptr;
  std::exception_ptr exception;
  RoutineTie member;  // to the component whose member function it is
  RoutineTie owner;   // to the behaviour that has started it
};

}  // namespace engine
