#include "game/util/bytes/AsyncPuzzleSolver.hpp"

#include "game/util/bytes/SHA512PuzzleSolver.hpp"

#include <utility>

namespace DataUtils {

AsyncPuzzleSolver::AsyncPuzzleSolver(
    std::string constString_, std::string baseString_, std::string chalStringB64_, std::int32_t max_)
    : constString(std::move(constString_)),
      baseString(std::move(baseString_)),
      chalStringB64(std::move(chalStringB64_)),
      max(max_) {}

void AsyncPuzzleSolver::ThreadFunction() {
  iters = solveSHA512Puzzle(chalStringB64, constString, baseString, max, &keepalive);
}

}  // namespace DataUtils
