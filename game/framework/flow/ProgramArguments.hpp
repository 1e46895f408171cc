#pragma once

#include <charconv>
#include <filesystem>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// A mistake in the arguments, described in one line.
struct BadArguments : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// An option of a program. The arguments are parsed, and --help is printed, from a list of these.
struct ProgramOption {
  std::string_view name;
  std::string_view valueName;  // empty: the option has no value
  std::string_view help;
  std::function<void(const std::string& value)> take;  // may throw BadArguments
};

// Returns the data folder as an absolute path. Throws BadArguments if the path is too long for the database.
std::filesystem::path usableDataFolder(const std::filesystem::path& folder);

// The option "--settings FILE".
ProgramOption settingsOption();

// The main function of a program. Reads the arguments, then calls `run`; for --help it prints the summary and the
// options instead. An exception is printed in one line. The exit code is then 2 for BadArguments, and otherwise 1.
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
