#pragma once

#include "game/devtools/debug/Command.hpp"

#include <string_view>

// Runs typed lines: a name in any case, and behind single spaces its arguments. It reaches nothing but the commands of
// its targets; of several with one name the first.
class CommandConsole {
public:
  explicit CommandConsole(CommandTarget& target) : CommandConsole(std::vector{&target}) {}
  // Of several targets of one class the first.
  explicit CommandConsole(const std::vector<CommandTarget*>& targets);

  // Whether it ran; the message tells what did, or why not.
  bool Invoke(std::string_view line, std::string& message) const;
  bool Invoke(std::string_view line) const;

  std::vector<std::string> GetMethodNames(std::string_view prefix) const;
  // "Gold <amount : int>"
  std::vector<std::string> GetMethodNamesAndParams(std::string_view prefix) const;

private:
  std::vector<Command> commands;
};
