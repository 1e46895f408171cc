#pragma once

#include "engine/time/Routine.hpp"
#include "engine/time/RoutineHandle.hpp"

namespace engine {

class Behaviour;

// Steps routines once a frame, after all `onFrame` calls. Routines that are started here go on when an object becomes
// inactive. Those that a behaviour has started with Behaviour::startRoutine belong to no scheduler, and `killAll`
// leaves them alone.
class Scheduler {
public:
  Scheduler();
  ~Scheduler();
  Scheduler(const Scheduler&) = delete;

  // Runs the first step at once. The next step follows in the next frame.
  RoutineHandle start(Routine routine);
  void killAll();
  int runningCount() const;

  static Scheduler& shared();

private:
  friend struct RoutineTable;
  std::uint32_t id_;
};

}  // namespace engine
