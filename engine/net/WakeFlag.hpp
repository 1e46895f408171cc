#pragma once

#include <atomic>

namespace engine {

// A flag that one thread sets and others wait for, also while they wait for a socket.
class WakeFlag {
public:
  // Throws std::system_error when the system has no more to give.
  WakeFlag();
  ~WakeFlag();
  WakeFlag(const WakeFlag&) = delete;

  void set();
  // By the one thread that waits, before it looks for its work.
  void reset();
  bool isSet() const { return isSet_; }
  // False when the time is up first.
  bool wait(int milliseconds) const;

  int descriptor() const { return descriptor_; }

private:
  int descriptor_;
  std::atomic<bool> isSet_ = false;
};

}  // namespace engine
