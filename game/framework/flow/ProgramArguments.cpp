/*
 * Turns the command line of a program into calls of its options' `take` functions, then runs the
 * program and maps the outcome to an exit code. runProgram answers --help first; otherwise
 * takeArguments and `run` share one try block, so a mistake in the arguments and a failure of the
 * run are both printed in one line. Options act in the order in which they are given, so those
 * before a mistake have already taken effect when it is reported.
 */
#include "game/framework/flow/ProgramArguments.hpp"

#include "game/framework/config/SettingsFile.hpp"

#include <algorithm>
#include <iomanip>
#include <iostream>

namespace {

void printHelp(std::string_view name, std::string_view summary, const std::vector<ProgramOption>& options) {
  constexpr int helpColumn = 22;
  std::cout << "usage: " << name << " [OPTION]...\n" << summary << "\n\n" << std::left;
  for (const ProgramOption& option : options)
    std::cout << "  " << std::setw(helpColumn) << std::string(option.name) + ' ' + std::string(option.valueName)
              << option.help << '\n';
  std::cout << "  " << std::setw(helpColumn) << "--help"
            << "Print this and end\n";
}

void takeArguments(const std::vector<ProgramOption>& options, const std::vector<std::string>& arguments) {
  for (auto next = arguments.begin(); next != arguments.end();) {
    const std::string& name = *next++;
    // The whole argument must equal the name, so "--settings=x" is an unknown option; the value
    // has to be the next argument.
    const auto option = std::ranges::find(options, name, &ProgramOption::name);
    if (option == options.end()) throw BadArguments("unknown option \"" + name + "\"; --help lists them");
    if (option->valueName.empty())
      option->take("");
    else if (next == arguments.end())
      throw BadArguments(name + " needs a value");
    else
      option->take(*next++);
  }
}

}  // namespace

// The file name counted here has 24 characters, so a folder of 488 passes and one of 489 is
// refused.
std::filesystem::path usableDataFolder(const std::filesystem::path& folder) {
  constexpr std::size_t longestPath = 512;  // that the database's library takes, without symbolic links
  constexpr std::size_t longestName = std::string_view("/db.sqlite.fresh-journal").size();
  std::error_code error;
  const std::filesystem::path absolute = std::filesystem::absolute(folder);
  // The folder need not exist yet: the part that exists is resolved and the rest is appended. If
  // that fails, the unresolved path is measured instead.
  const std::filesystem::path real = std::filesystem::weakly_canonical(absolute, error);
  const std::size_t length = (error ? absolute : real).native().size();
  if (length + longestName > longestPath)
    throw BadArguments("the path of the data folder has " + std::to_string(length) +
                       " characters; the database takes " + std::to_string(longestPath - longestName));
  return absolute;
}

ProgramOption settingsOption() {
  return {"--settings", "FILE", "Change what is shipped: see README.md", [](const std::string& file) {
            try {
              SettingsFile::read(file);
            } catch (const std::runtime_error& error) {
              // Turns an unreadable settings file into a mistake in the arguments, so that the
              // exit code is 2 and not 1.
              throw BadArguments(error.what());
            }
          }};
}

int runProgram(std::string_view name,
    std::string_view summary,
    const std::vector<ProgramOption>& options,
    const std::vector<std::string>& arguments,
    const std::function<int()>& run) {
  if (std::ranges::find(arguments, "--help") != arguments.end()) {
    printHelp(name, summary, options);
    return 0;
  }
  try {
    takeArguments(options, arguments);
    return run();
  } catch (const std::exception& error) {
    std::cerr << name << ": " << error.what() << '\n';
    // The type decides, not the place: BadArguments thrown by `run` also gives 2.
    return dynamic_cast<const BadArguments*>(&error) ? 2 : 1;
  }
}
