#pragma once

#include <ctime>

// The processor time that this thread has used: unlike the clock, it stands still while other programs have the core.
inline double threadMicroseconds() {
  timespec now{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return static_cast<double>(now.tv_sec) * 1e6 + static_cast<double>(now.tv_nsec) / 1e3;
}
