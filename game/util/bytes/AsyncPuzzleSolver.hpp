#pragma once

#include "game/framework/core/ThreadedJob.hpp"

#include <atomic>
#include <cstdint>
#include <string>

namespace DataUtils {

// Runs `solveSHA512Puzzle` on a thread of its own.
class AsyncPuzzleSolver : public ThreadedJob {
public:
  AsyncPuzzleSolver(std::string constString, std::string baseString, std::string chalStringB64, std::int32_t max);
  ~AsyncPuzzleSolver() override { stop(); }
  void Abort() override { keepalive = 0; }

  // The number found, or 0. Read it only once the job is done.
  std::int32_t iters = 0;
  // Set this to 0 to stop the search.
  std::atomic<std::uint8_t> keepalive = 1;

protected:
  void ThreadFunction() override;

private:
  const std::string constString, baseString, chalStringB64;
  const std::int32_t max;
};

}  // namespace DataUtils
