#pragma once

#include "engine/time/Routine.hpp"

namespace engine {

// All started routines, whoever started them, and the chains of routines that wait for one another.
struct RoutineTable {
  // Owned routines belong to no scheduler and have this number.
  static constexpr std::uint32_t owned = 0;

  static RoutineHandle start(Routine routine, std::uint32_t scheduler, ObjectSlot owner = {});
  static void killAll(std::uint32_t scheduler);
  static int runningCount(std::uint32_t scheduler);
  static void stepFrame();
  static void endEverything();

  static bool isRunning(RoutineHandle handle);
  static bool kill(RoutineHandle handle);
  static void setPaused(RoutineHandle handle, bool paused);
  // It goes on in the coming step, whatever it waited for.
  static void wake(RoutineHandle handle);
  // Somebody waits for it.
  static void await(RoutineHandle handle);

  // Runs a chain up to its next wait, unless the present one is not over. False when it has ended.
  static bool advance(RoutinePromise& outermost);
  // Ends a routine wherever it stands in its chain; whoever waits for it goes on.
  static void end(RoutinePromise& routine);
  // With all that it waits for, innermost first, as an exception would unwind them.
  static void destroy(RoutinePromise& routine);
  static void endTied(ObjectSlot component, bool ownedOnly);

private:
  static void step(std::size_t position);
  static void remove(std::size_t position);
};

}  // namespace engine
