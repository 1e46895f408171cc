/*
 * Starts a program with its output and its log sent to two files in a folder of its own, waits for
 * its end and returns both texts with the exit code.
 */
#include "tests/program/RunProgram.hpp"

#include "engine/base/Files.hpp"
#include "tests/support/TestFolder.hpp"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <system_error>

static std::string textIn(const std::filesystem::path& file) {
  const auto bytes = *engine::readFile(file);
  return {bytes.begin(), bytes.end()};
}

Outcome runProgram(const std::filesystem::path& program, std::vector<std::string> arguments) {
  // By convention a program's first argument is its own name.
  arguments.insert(arguments.begin(), program);
  std::vector<char*> pointers;
  // These point into the strings, so arguments must not change before the program is started.
  for (std::string& argument : arguments) pointers.push_back(argument.data());
  pointers.push_back(nullptr);

  const TestFolder folder;
  const std::filesystem::path output = folder.path / "output", log = folder.path / "log";
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  // Files, unlike pipes, cannot fill up and block the program while waitpid() waits.
  posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, output.c_str(), O_WRONLY | O_CREAT, 0600);
  posix_spawn_file_actions_addopen(&files, STDERR_FILENO, log.c_str(), O_WRONLY | O_CREAT, 0600);
  pid_t process = 0;
  const int error = posix_spawnp(&process, program.c_str(), &files, nullptr, pointers.data(), environ);
  posix_spawn_file_actions_destroy(&files);
  if (error != 0) throw std::system_error(error, std::generic_category(), program);

  int status = 0;
  waitpid(process, &status, 0);
  return {WIFEXITED(status) ? WEXITSTATUS(status) : -1, textIn(output), textIn(log)};
}
