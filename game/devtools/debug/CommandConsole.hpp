#pragma once

#include "game/devtools/debug/Command.hpp"

#include <string_view>

// Runs typed lines. A line is the name of a command, in upper or lower case, and its arguments, separated by single
// spaces. It can only run the commands of its targets. If several commands have the same name, the first one runs.
class CommandConsole {
public:
  explicit CommandConsole(CommandTarget& target) : CommandConsole(std::vector{&target}) {}
  // If several targets are of the same class, only the first one counts.
  explicit CommandConsole(const std::vector<CommandTarget*>& targets);

  // Returns whether the command ran. `message` says what ran, or why nothing did.
  bool Invoke(std::string_view line, std::string& message) const;
  bool Invoke(std::string_view line) const;

  std::vector<std::string> GetMethodNames(std::string_view prefix) const;
  // For example "Gold <amount : int>".
  std::vector<std::string> GetMethodNamesAndParams(std::string_view prefix) const;

private:
  std::vector<Command> commands;
};
