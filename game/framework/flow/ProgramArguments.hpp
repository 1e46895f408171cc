#pragma once

#include <charconv>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// What the caller did wrong, in one line.
struct BadArguments : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// A row of a program's table of options, from which both the parsing and --help come.
struct ProgramOption {
  std::string_view name;
  std::string_view valueName;  // empty: it takes no value
  std::string_view help;
  std::function<void(const std::string& value)> take;  // may throw BadArguments
};

// --settings FILE
ProgramOption settingsOption();

// A program's main: takes the arguments, then runs it; or prints the summary and the options for --help. An exception
// is told in one line and gives the exit code 1, BadArguments 2.
int runProgram(std::string_view name,
    std::string_view summary,
    const std::vector<ProgramOption>& options,
    const std::vector<std::string>& arguments,
    const std::function<int()>& run);

template <class Number> Number parseNumber(const std::string& text, Number least, const std::string& what) {
  Number value{};
  const char* const end = text.data() + text.size();
  const auto result = std::from_chars(text.data(), end, value);
  if (result.ec != std::errc() || result.ptr != end || !(value >= least))
    throw BadArguments(what + " must be a number from " + std::to_string(least) + " on, not \"" + text + "\"");
  return value;
}
