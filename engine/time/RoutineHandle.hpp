#pragma once

#include <cstdint>

namespace engine {

// Names a started routine. A plain value, empty by default. Ask "is it running", never "is it set": a routine may be
// over before its caller has stored the handle. On an empty or ended routine every operation does nothing.
class RoutineHandle {
public:
  bool isRunning() const;
  // Ends it and runs the destructors of its locals; a routine killed inside its own step finishes that step first.
  // True when there was one to kill.
  bool kill() const;
  // Paused routines keep their place and take no steps.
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
