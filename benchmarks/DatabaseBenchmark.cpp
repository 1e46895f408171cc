#include "engine/time/Scheduler.hpp"
#include "game/persistence/Database.hpp"
#include "game/persistence/GhostData.hpp"
#include "tests/engine/TestWorld.hpp"

#include <benchmark/benchmark.h>
#include <sqlite3.h>

#include <chrono>

// Storing through the database's thread, against the same statement given to the library directly. Limit: 1.5 times.

using namespace Quennet::Database;

namespace {

using Clock = std::chrono::steady_clock;

// `makeWrite` gives the job that stores the value with a number, `bind` the parameters of the same statement. Both
// write in turn, each into a file of its own, so that a busy disk slows both alike.
void compareWrites(benchmark::State& state,
    const std::function<JobPtr(int number)>& makeWrite,
    const std::function<void(sqlite3_stmt* statement, int number)>& bind) {
  TestWorld world;
  const auto database = engine::SceneObject::create("db")->addComponent<Database>();
  const engine::RoutineHandle loading = engine::Scheduler::shared().start(database->load1());
  while (loading.isRunning()) world.frames();

  sqlite3* plain = nullptr;
  const std::string file = world.folder / "plain.sqlite";
  std::filesystem::copy(world.folder / "db.sqlite", file);
  sqlite3_open(file.c_str(), &plain);

  Clock::duration oursTook{}, plainTook{};
  int number = 0;
  for (auto _ : state) {
    ++number;
    const JobPtr write = makeWrite(number);
    const auto start = Clock::now();
    database->executeAsync(write);
    world.frames();  // waits without taking the processor from the other thread
    const auto between = Clock::now();
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(plain, write->getStatement().c_str(), -1, &statement, nullptr);
    bind(statement, number);
    const int code = sqlite3_step(statement);
    sqlite3_finalize(statement);
    const auto end = Clock::now();
    oursTook += between - start;
    plainTook += end - between;
    if (code != SQLITE_DONE || write->done != JobDoneBase::Done) state.SkipWithError("could not write");
  }
  sqlite3_close(plain);
  using Microseconds = std::chrono::duration<double, std::micro>;
  state.counters["us"] = Microseconds(oursTook).count() / number;
  state.counters["plain_us"] = Microseconds(plainTook).count() / number;
  state.counters["ratio"] = Microseconds(oursTook) / Microseconds(plainTook);
}

void storeRecordedRun(benchmark::State& state) {
  const Bytes bytes = makeBytes(30000);
  compareWrites(
      state,
      [&](int number) {
        return makeJob<CreateGhostData>(std::make_shared<GhostData>(GhostData{.runId = number, .rawData = bytes}));
      },
      [&](sqlite3_stmt* statement, int number) {
        for (int column = 1; column <= 8; ++column) sqlite3_bind_int(statement, column, 0);
        sqlite3_bind_int64(statement, 9, number);
        sqlite3_bind_blob(statement, 10, bytes->data(), static_cast<int>(bytes->size()), SQLITE_TRANSIENT);
      });
}
BENCHMARK(storeRecordedRun)->Iterations(1000);

}  // namespace
