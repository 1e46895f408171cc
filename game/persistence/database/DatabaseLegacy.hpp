#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/persistence/database/SQLite.hpp"

#include <any>
#include <atomic>
#include <memory>
#include <optional>
#include <thread>

// An older form of the database, whose jobs carry their statement and values as data. Nothing uses it any more. A
// subclass would have to set `_instance` and call `startThread` when it is created.
class DatabaseLegacy : public engine::Behaviour {
public:
  // The id of a job tells its kind: up to `idMultistageEnd` a multistage job, then below `idNamedEnd` a named one,
  // otherwise a plain statement.
  static constexpr std::int32_t idMultistageEnd = 10000;
  static constexpr std::int32_t idNamedEnd = 20000;

  struct Job {
    explicit Job(std::string statement = {}) : statement(std::move(statement)) {}
    explicit Job(std::int32_t id) : id(id) {}
    // Runs the job now if nobody has run it.
    ~Job();
    Job(const Job&) = delete;

    bool errors = false;
    std::string statement;
    std::optional<SQLite::Row> binds;
    std::optional<std::vector<SQLite::Row>> results;  // nullopt for a write
    std::atomic<bool> done = false;
    std::int32_t id = ++idCounter;
    std::any customData;
    std::int64_t rowid = 0;  // any value but 0 requests the id of the new row

    static inline std::atomic<std::int32_t> idCounter = idNamedEnd;
  };
  using JobPtr = std::shared_ptr<Job>;

  static inline std::atomic<DatabaseLegacy*> _instance = nullptr;

  // Callable from any thread. `getFinishedJobs` returns the jobs that the thread has run.
  void executeAsync(JobPtr job);
  void executeAsync(std::vector<JobPtr> jobs);
  void getFinishedJobs(std::vector<JobPtr>& finished);
  bool allJobsDone();
  bool allWritesDone();
  // Runs the jobs at once, on the calling thread.
  void execute(Job& job);
  void execute(const std::vector<JobPtr>& jobs);

  std::string filepath;
  std::atomic<bool> startupDone = false;
  std::atomic<std::int32_t> startupError = 0;

  void onQuit() override;
  void onDestroy() override { onQuit(); }

protected:
  virtual bool openDatabase() = 0;
  virtual void executeMultistage(Job& job) = 0;
  virtual void namedJobFinished(Job& job) = 0;
  virtual std::string idToString(std::int32_t id) = 0;
  virtual void quitting() = 0;

  void startThread();
  SQLite db;

private:
  static constexpr int threadSleepMillis = 500;  // the pause between two passes

  void threadFunction();
  void joinThread();
  void checkJobs();
  void run_noLock(Job& job);

  std::thread dbThread;
  std::atomic<bool> runThread = true;
  std::atomic<bool> threadEnded = false;

  std::mutex mutex;  // guards the members below
  std::vector<JobPtr> listJobsWaiting;
  std::vector<std::vector<JobPtr>> listJobsWaiting_transaction;
  std::vector<JobPtr> listJobsDone;
  std::size_t jobsRunning = 0;
};
