#pragma once

#include "engine/base/Log.hpp"

#include <sstream>

namespace TupleDebugger {

// Logs a map or a list of pairs on one line, such as "{a, 1},{b, 2},".
void PrintDebug(const auto& pairs) {
  std::ostringstream line;
  for (const auto& [first, second] : pairs) line << '{' << first << ", " << second << "},";
  engine::log(engine::LogType::Info, line.str());
}

}  // namespace TupleDebugger
