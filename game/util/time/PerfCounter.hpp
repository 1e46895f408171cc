#pragma once

#include <chrono>
#include <cstdint>

// A stopwatch. It starts when it is constructed.
class PerfCounter {
public:
  void reset() { start_ = std::chrono::steady_clock::now(); }
  void Reset() { reset(); }
  std::int64_t millis() const { return micros() / 1000; }
  // These two also count whole milliseconds only.
  float millisf() const { return static_cast<float>(millis()); }
  float seconds() const { return static_cast<float>(millis()) / 1000; }
  std::int64_t micros() const {
    return std::chrono::duration_cast<std::chrono::microseconds>(std::chrono::steady_clock::now() - start_).count();
  }

private:
  std::chrono::steady_clock::time_point start_ = std::chrono::steady_clock::now();
};
