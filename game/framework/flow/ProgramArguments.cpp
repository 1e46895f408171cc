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

ProgramOption settingsOption() {
  return {"--settings", "FILE", "Change what is shipped: see README.md", [](const std::string& file) {
            try {
              SettingsFile::read(file);
            } catch (const std::runtime_error& error) {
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
    return dynamic_cast<const BadArguments*>(&error) ? 2 : 1;
  }
}
