#pragma once

#include <algorithm>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

struct Outcome {
  int exitCode;  // -1 after a signal
  std::string output;
  std::string log;  // its standard error

  bool says(std::string_view text) const { return log.find(text) != std::string::npos; }
  auto lines() const { return std::count(log.begin(), log.end(), '\n'); }
};

// Runs the program to its end, without a shell. Looks for it in PATH if its name has no folder.
Outcome runProgram(const std::filesystem::path& program, std::vector<std::string> arguments);
