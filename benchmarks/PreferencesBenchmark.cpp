/*
 * Times a changed preference together with its flush, then the replacing of a second file with
 * bytes of about the same size, in turn within each iteration. The counters give the mean of each
 * and their ratio.
 */
#include "engine/base/Files.hpp"
#include "engine/content/Preferences.hpp"
#include "tests/support/TestWorld.hpp"

#include <benchmark/benchmark.h>

#include <chrono>

// A save of the preferences, which keeps the previous file, against replacing a file of the same bytes. Limit: 1.2
// times.

namespace {

using Clock = std::chrono::steady_clock;

void savePreferences(benchmark::State& state) {
  TestWorld world;
  // Forty records of 500 characters make the file at least 20,000 bytes long.
  for (int i = 0; i < 40; ++i) engine::Preferences::setText("record " + std::to_string(i), std::string(500, 'x'));
  engine::Preferences::flush();
  // Read once, before "number" exists, so the plain file lacks that one small entry.
  const auto bytes = engine::readFile(world.folder / "preferences.json");
  Clock::duration saving{}, replacing{};
  int number = 0;
  for (auto _ : state) {
    const auto start = Clock::now();
    // A new value each time gives the flush a change to store.
    engine::Preferences::setInt("number", ++number);
    if (!engine::Preferences::flush()) state.SkipWithError("could not write");
    const auto between = Clock::now();
    engine::replaceFile(world.folder / "plain.json", *bytes);
    saving += between - start;
    replacing += Clock::now() - between;
  }
  using Microseconds = std::chrono::duration<double, std::micro>;
  state.counters["us"] = Microseconds(saving).count() / number;
  state.counters["plain_us"] = Microseconds(replacing).count() / number;
  state.counters["ratio"] = Microseconds(saving) / Microseconds(replacing);
}
BENCHMARK(savePreferences)->Iterations(2000);

}  // namespace
