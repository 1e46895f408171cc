#pragma once

#include "engine/time/Routine.hpp"
#include "engine/time/RoutineHandle.hpp"

namespace engine {

class Behaviour;

// Steps routines once a frame, after the per-frame callbacks. Routines started here are not bound to an object's being
// active; those that a behaviour started (Behaviour::startRoutine) are another kind, which killAll never touches.
class Scheduler {
public:
  Scheduler();
  ~Scheduler();
  Scheduler(const Scheduler&) = delete;

  // The first step runs inside the call, the next one in the next frame.
  RoutineHandle start(Routine routine);
  void killAll();
  int runningCount() const;

  static Scheduler& shared();

private:
  friend struct RoutineTable;
  std::uint32_t id_;
};

}  // namespace engine
