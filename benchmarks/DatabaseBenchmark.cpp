/*
 * Compares two ways to store one row: a job handed to the game's database, and its SQL text
 * prepared, bound and run directly with SQLite on a second file. Both benchmarks share one timing
 * loop and pass it two functions, one that makes the job and one that binds the same parameters by
 * hand. The bound columns must therefore follow the parameter order of the job's statement. The
 * counters give the mean time of each way and the ratio of the two.
 */
#include "engine/time/Scheduler.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/persistence/database/Database.hpp"
#include "game/persistence/save/UserData.hpp"
#include "game/persistence/tables/GhostData.hpp"
#include "game/persistence/tables/SaveData.hpp"
#include "tests/support/TestWorld.hpp"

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
  // The copy is taken once loading has ended, so that the plain file starts with the tables the
  // statements write to.
  std::filesystem::copy(world.folder / "db.sqlite", file);
  sqlite3_open(file.c_str(), &plain);

  Clock::duration oursTook{}, plainTook{};
  int number = 0;
  for (auto _ : state) {
    // Counts from 1 and never repeats within a benchmark, so each recorded run is stored under an
    // id of its own.
    ++number;
    const auto start = Clock::now();
    // Making the job counts towards our time, and so does the whole frame in which it is awaited.
    const JobPtr write = makeWrite(number);
    database->executeAsync(write);
    world.frames();  // waits without taking the processor from the other thread
    const auto between = Clock::now();
    sqlite3_stmt* statement = nullptr;
    // Prepared and finalized anew for each write, so the plain time includes parsing the SQL and
    // not just the step.
    sqlite3_prepare_v2(plain, write->getStatement().c_str(), -1, &statement, nullptr);
    bind(statement, number);
    const int code = sqlite3_step(statement);
    sqlite3_finalize(statement);
    const auto end = Clock::now();
    oursTook += between - start;
    plainTook += end - between;
    // The job has to be done after that single frame; one that is still waiting counts as a failed
    // write and ends the benchmark.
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
        // SQLite counts parameters from 1: the first eight are 0, the ninth is the run's id and
        // the tenth its bytes.
        for (int column = 1; column <= 8; ++column) sqlite3_bind_int(statement, column, 0);
        sqlite3_bind_int64(statement, 9, number);
        sqlite3_bind_blob(statement, 10, bytes->data(), static_cast<int>(bytes->size()), SQLITE_TRANSIENT);
      });
}
BENCHMARK(storeRecordedRun)->Iterations(1000);

void storeSaveData(benchmark::State& state) {
  MainBase::account = std::make_shared<AccountData>(1, "player", "", 1);
  UserData userData;
  // Fills the slots from 1 up to but not including MAX, each with seven times its number, so slot
  // 3 holds 21.
  for (int slot = 1; slot < engine::toInt(IntValues::MAX); ++slot) userData.setInt(IntValues(slot), slot * 7);
  std::int32_t version = 0;
  // Blob and hash are made once, outside the timed loop, so the plain side pays only for binding
  // and storing them. Of its parameters just the fourth, the number, changes from write to write.
  const Bytes blob = userData.GenerateSaveData(version);
  const Bytes hash = UpdateSaveData::GenerateHash(blob, version);
  compareWrites(
      state,
      [&](int number) {
        userData.setInt(IntValues::Likes, number);
        return userData.SaveToDatabase(0, 0, nullptr, false);
      },
      [&](sqlite3_stmt* statement, int number) {
        sqlite3_bind_int64(statement, 1, 1);
        sqlite3_bind_int(statement, 2, version);
        sqlite3_bind_int(statement, 3, 0);
        sqlite3_bind_int(statement, 4, number);
        sqlite3_bind_blob(statement, 5, blob->data(), static_cast<int>(blob->size()), SQLITE_TRANSIENT);
        sqlite3_bind_blob(statement, 6, hash->data(), static_cast<int>(hash->size()), SQLITE_TRANSIENT);
      });
  // The account is shared by the whole process, so it is taken away again before another benchmark
  // runs.
  MainBase::account = nullptr;
}
BENCHMARK(storeSaveData)->Iterations(1000);

}  // namespace
