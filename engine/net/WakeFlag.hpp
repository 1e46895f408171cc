#pragma once

#include <atomic>

namespace engine {

// A flag that one thread sets and others wait for, also while they wait for a socket.
class WakeFlag {
public:
  // Throws std::system_error if the system has no descriptor left.
  WakeFlag();
  ~WakeFlag();
  WakeFlag(const WakeFlag&) = delete;

  void set();
  // Called by the one thread that waits, before it looks for work.
  void reset();
  bool isSet() const { return isSet_; }
  // Returns false if the time is up before the flag is set.
  bool wait(int milliseconds) const;

  int descriptor() const { return descriptor_; }

private:
  int descriptor_;
  std::atomic<bool> isSet_ = false;
};

}  // namespace engine
