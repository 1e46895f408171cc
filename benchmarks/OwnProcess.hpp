#pragma once

#include <sys/wait.h>
#include <unistd.h>
#include <cstdlib>
#include <optional>

// What `run` answers in a process of its own, for a process has one game. The answer is plain data.
template <class Run> auto inOwnProcess(Run run) -> std::optional<decltype(run())> {
  int ends[2];
  if (pipe(ends) != 0) return std::nullopt;
  if (fork() == 0) {
    const auto result = run();
    std::_Exit(write(ends[1], &result, sizeof result) != sizeof result);
  }
  close(ends[1]);
  decltype(run()) result{};
  const bool answered = read(ends[0], &result, sizeof result) == sizeof result;
  close(ends[0]);
  wait(nullptr);
  return answered ? std::optional(result) : std::nullopt;
}
