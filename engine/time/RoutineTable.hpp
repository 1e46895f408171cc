#pragma once

#include "engine/time/Routine.hpp"

namespace engine {

// All routines that schedulers and behaviours have started, and the chains of routines that wait for one another.
struct RoutineTable {
  // Stands for the scheduler of routines that a behaviour has started.
  static constexpr std::uint32_t owned = 0;

  static RoutineHandle start(Routine routine, std::uint32_t scheduler, ObjectSlot owner = {});
  static void killAll(std::uint32_t scheduler);
  static int runningCount(std::uint32_t scheduler);
  static void stepFrame();
  static void endEverything();

  static bool isRunning(RoutineHandle handle);
  static bool kill(RoutineHandle handle);
  static void setPaused(RoutineHandle handle, bool paused);
  // Ends the present wait of the routine, so that it goes on in the coming step.
  static void wake(RoutineHandle handle);
  // Notes that another routine waits for this one.
  static void await(RoutineHandle handle);

  // Runs a chain to its next wait, or does nothing while the present wait is not over. Returns false when the chain has
  // ended.
  static bool advance(RoutinePromise& outermost);
  // Ends a routine at any place in its chain. The routine that waits for it goes on.
  static void end(RoutinePromise& routine);
  // Destroys a routine and those that it waits for, the innermost first, as an exception would unwind them.
  static void destroy(RoutinePromise& routine);
  static void endTied(ObjectSlot component, bool ownedOnly);

private:
  static void step(std::size_t position);
  static void remove(std::size_t position);
};

}  // namespace engine
