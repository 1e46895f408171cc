#pragma once

#include <cstdint>

namespace engine {

// Refers to a started routine; a plain value, empty by default. Ask `isRunning`, never whether the handle is set: a
// routine may have ended before its caller has stored the handle. With an empty handle or an ended routine, every
// function does nothing.
class RoutineHandle {
public:
  bool isRunning() const;
  // Ends the routine and runs the destructors of its locals. A routine that is killed in the middle of its own step
  // finishes that step first. Returns whether the routine was running.
  bool kill() const;
  // A paused routine takes no steps until it is resumed.
  void pause() const;
  void resume() const;

  bool operator==(const RoutineHandle&) const = default;

private:
  friend class Scheduler;
  friend struct RoutineTable;
  std::uint32_t index_ = 0;
  std::uint32_t generation_ = 0;
};

}  // namespace engine
