#pragma once

#include "tests/persistence/TestDatabase.hpp"

#include <functional>

// What is left of a process that was killed while it used its database.
struct KilledProcess {
  std::filesystem::path folder;
  int reported = 0;  // the last number that it had reported

  // Runs `work` in a process of its own, with a started database, and kills it after `microseconds` from its first
  // report on. To be called while no other thread runs.
  using Report = std::function<void(int)>;
  KilledProcess(int microseconds, const std::function<void(TestDatabase&, const Report&)>& work);
  ~KilledProcess();
  KilledProcess(const KilledProcess&) = delete;

  // Gives its files to a database that isn't started yet.
  void handOver(const TestDatabase& heir) const;
};
