#pragma once

#include "engine/scene/Component.hpp"
#include "engine/time/RoutineHandle.hpp"

#include <concepts>
#include <coroutine>
#include <cstddef>
#include <exception>
#include <type_traits>
#include <utility>

namespace engine {

struct RoutinePromise;

// A function that runs in steps over several frames. It waits with
//   co_await nextFrame;            co_await seconds(n);          co_await realSeconds(n);
//   co_await until(condition);     co_await otherRoutine(…);     co_await handle;
// Take arguments by value. A routine that is a member function of a component ends with that component, whoever steps
// it; work that must outlive its object is a free function that takes Refs.
//
// g++ 12 destroys temporaries in a co_await expression twice when they own memory: name a lambda with owning captures
// or a brace-made record on the line before.
class [[nodiscard]] Routine {
public:
  using promise_type = RoutinePromise;

  Routine() = default;
  Routine(Routine&& other) noexcept : frame_(std::exchange(other.frame_, {})) {}
  Routine& operator=(Routine&& other) noexcept;
  ~Routine() { reset(); }

  // Stepped by hand, by its owner: runs to its next wait. False when it is over; an exception comes out here.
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

}  // namespace detail

inline constexpr detail::NextFrame nextFrame;
// Scaled time.
constexpr detail::Seconds seconds(float seconds) { return {seconds, false}; }
constexpr detail::Seconds realSeconds(float seconds) { return {seconds, true}; }
// Asked once a frame; a condition that holds at once costs no frame.
template <class Condition> auto until(Condition&& condition) {
  if constexpr (std::is_lvalue_reference_v<Condition>) {
    return detail::Until{[](const void* c) -> bool {
                           return (*static_cast<std::remove_reference_t<Condition>*>(const_cast<void*>(c)))();
                         },
        &condition};
  } else {
    static_assert(std::is_trivially_destructible_v<Condition>,
        "name the condition on the line before: it captures something that owns memory");
    return detail::UntilOwned<Condition>{std::move(condition)};
  }
}

// What a suspended routine waits for.
struct RoutineWait {
  enum class Kind : std::uint8_t { Frame, Scaled, Real, Condition, Child, Handle };
  Kind kind = Kind::Frame;
  double until = 0;  // Scaled, Real: the clock's reading at which it goes on
  detail::Until condition{};
  RoutineHandle handle;
};

struct RoutinePromise {
  RoutinePromise() = default;
  // The compiler hands over the routine's arguments, for a member function the object first.
  template <class First, class... Rest> explicit RoutinePromise(const First& first, const Rest&...) {
    if constexpr (std::derived_from<First, Component>) {
      component = Ref<Component>(&first).slot();
      belongsToComponent = true;
    }
  }
  ~RoutinePromise();

  static void* operator new(std::size_t size);
  static void operator delete(void* frame, std::size_t size);

  Routine get_return_object() { return Routine(std::coroutine_handle<RoutinePromise>::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { exception = std::current_exception(); }

  // Suspends with `wait` set, or goes on at once.
  struct Waiter {
    bool ready;
    bool await_ready() const noexcept { return ready; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const noexcept {}
  };
  // Waits for a child and hands on what it threw.
  struct ChildWaiter {
    RoutinePromise* promise;
    bool ready;
    bool await_ready() const noexcept { return ready; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const { promise->finishChild(); }
  };
  template <class Condition> struct ConditionWaiter {
    RoutinePromise* promise;
    Condition condition;
    bool await_ready() { return condition(); }
    void await_suspend(std::coroutine_handle<>) {
      promise->wait.kind = RoutineWait::Kind::Condition;
      promise->wait.condition = {
          [](const void* c) -> bool { return (*static_cast<Condition*>(const_cast<void*>(c)))(); }, &condition};
    }
    void await_resume() const noexcept {}
  };

  Waiter await_transform(detail::NextFrame);
  Waiter await_transform(detail::Seconds);
  Waiter await_transform(detail::Until);
  template <class Condition> ConditionWaiter<Condition> await_transform(detail::UntilOwned<Condition> until) {
    return {this, std::move(until.condition)};
  }
  ChildWaiter await_transform(Routine&& child);
  Waiter await_transform(RoutineHandle handle);
  void finishChild();

  RoutineWait wait;
  std::coroutine_handle<RoutinePromise> child;
  std::exception_ptr exception;
  ObjectSlot component;
  bool belongsToComponent = false;
};

}  // namespace engine
