// Each benchmark runs in a process of its own: a process has one game, and one that has had it cannot fork another.

#include "benchmarks/OwnProcess.hpp"

#include <benchmark/benchmark.h>

#include <cstdio>
#include <cstring>
#include <filesystem>
#include <string>
#include <vector>

namespace {

// Those that --benchmark_filter lets through; the library only prints them.
std::vector<std::string> chosenNames() {
  setenv("BENCHMARK_FILTER", benchmark::GetBenchmarkFilter().c_str(), 1);
  const std::string self = std::filesystem::read_symlink("/proc/self/exe");
  FILE* const list = popen(("BENCHMARK_LIST_TESTS=true '" + self + "'").c_str(), "r");
  std::vector<std::string> names;
  for (char name[256]; std::fscanf(list, " %255[^\n]", name) == 1;) names.emplace_back(name);
  pclose(list);
  return names;
}

std::size_t run(const std::string& name) {
  std::string pattern = "^";
  for (const char letter : name) {
    if (std::strchr(".()[]{}*+?|^$\\", letter)) pattern += '\\';
    pattern += letter;
  }
  const std::size_t count = benchmark::RunSpecifiedBenchmarks(pattern + "$");
  std::fflush(nullptr);
  return count;
}

}  // namespace

int main(int count, char** arguments) {
  benchmark::Initialize(&count, arguments);
  if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 2;
  if (std::getenv("BENCHMARK_LIST_TESTS")) return benchmark::RunSpecifiedBenchmarks() == 0;
  bool allRan = true;
  for (const std::string& name : chosenNames()) allRan &= inOwnProcess([&] { return run(name); }) == 1u;
  return allRan ? 0 : 1;
}
