#pragma once

#include "tests/support/TestDatabase.hpp"

#include <functional>

// What is left of a process that was killed while it used its database.
struct KilledProcess {
  std::filesystem::path folder;
  int reported = 0;  // the last number that it had reported

  // Runs `work` in a process of its own, again and again, with a started database, which `make` makes. Kills it
  // `microseconds` after its first report. To be called while no other thread runs.
  using Report = std::function<void(int)>;
  using Make = std::unique_ptr<TestDatabase> (*)();
  KilledProcess(
      int microseconds, const std::function<void(TestDatabase&, const Report&)>& work, Make make = [] {
        return std::make_unique<TestDatabase>();
      });
  ~KilledProcess();
  KilledProcess(const KilledProcess&) = delete;

  // Gives its files to a database before its start.
  void handOver(const TestDatabase& heir) const;
};
