/*
 * Runs SQL jobs on a background thread, or at once on the caller's thread. Queued jobs wait in
 * lists; about twice a second the thread takes them all, runs them and moves them to the finished
 * list, which `getFinishedJobs` empties. Two locks share the work: `mutex` guards the lists and
 * the running count, `db.myLock` the connection. On quit the thread makes one last pass before the
 * database is closed.
 */
#include "game/persistence/database/DatabaseLegacy.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/core/Log.hpp"

#include <chrono>

COMPONENT(DatabaseLegacy, engine::Behaviour);

using namespace std::chrono_literals;

DatabaseLegacy::Job::~Job() {
  if (done) return;
  if (DatabaseLegacy* const database = _instance)
    database->execute(*this);
  else
    Log::WriteError("db instance is null");
  Log::WriteError("someone forgot to execute job! " + statement + std::to_string(id));
}

void DatabaseLegacy::executeAsync(JobPtr job) {
  const std::scoped_lock lock(mutex);
  listJobsWaiting.push_back(std::move(job));
}

void DatabaseLegacy::executeAsync(std::vector<JobPtr> jobs) {
  const std::scoped_lock lock(mutex);
  listJobsWaiting_transaction.push_back(std::move(jobs));
}

void DatabaseLegacy::getFinishedJobs(std::vector<JobPtr>& finished) {
  const std::scoped_lock lock(mutex);
  finished.insert(finished.end(), listJobsDone.begin(), listJobsDone.end());
  listJobsDone.clear();
}

bool DatabaseLegacy::allJobsDone() {
  // This takes and releases `mutex` itself, so it has to come before the lock below: one thread
  // cannot lock a std::mutex twice.
  if (!allWritesDone()) return false;
  const std::scoped_lock lock(mutex);
  return listJobsDone.empty();
}

bool DatabaseLegacy::allWritesDone() {
  const std::scoped_lock lock(mutex);
  return listJobsWaiting.empty() && listJobsWaiting_transaction.empty() && jobsRunning == 0;
}

void DatabaseLegacy::run_noLock(Job& job) {
  if (job.id <= idMultistageEnd) return executeMultistage(job);
  const SQLite::Row* const binds = job.binds ? &*job.binds : nullptr;
  job.errors = job.results ? !db.executeSelect_noLock(job.statement, binds, *job.results)
                           : !db.executeNonSelect_noLock(job.statement, binds);
  // The library keeps this id per connection, so it is read before the database lock is released
  // and another insert can replace it.
  if (job.rowid != 0 && db.isOpen()) job.rowid = SQLite::sqlite3_last_insert_rowid(db._conn);
}

void DatabaseLegacy::execute(Job& job) {
  const std::scoped_lock lock(db.myLock);
  run_noLock(job);
  if (job.id > idMultistageEnd && job.id < idNamedEnd) namedJobFinished(job);
  job.done = true;
}

void DatabaseLegacy::execute(const std::vector<JobPtr>& jobs) {
  const std::scoped_lock lock(db.myLock);
  for (const JobPtr& job : jobs) execute(*job);
}

void DatabaseLegacy::startThread() {
  dbThread = std::thread([this] { threadFunction(); });
}

void DatabaseLegacy::threadFunction() {
  const bool open = openDatabase();
  startupDone = true;
  if (open) startupError = 0;
  for (bool last = !open; !last;) {
    last = !runThread;  // what was queued before the quit is still written
    checkJobs();
    // Sleeps in slices of 10 ms, at most 50 of them, so that a quit is noticed after about one
    // slice.
    for (int slept = 0; slept < threadSleepMillis && runThread; slept += 10) std::this_thread::sleep_for(10ms);
  }
  threadEnded = true;
}

void DatabaseLegacy::checkJobs() {
  std::vector<std::vector<JobPtr>> groups;  // arrays first, then the single jobs
  {
    const std::scoped_lock lock(mutex);
    groups.swap(listJobsWaiting_transaction);
    for (JobPtr& job : listJobsWaiting) groups.push_back({std::move(job)});
    listJobsWaiting.clear();
    // Counts groups, not jobs: two arrays and three single jobs give 5. It is set under the lock
    // that empties the queues, so `allWritesDone` cannot mistake taken jobs for written ones.
    jobsRunning = groups.size();
  }
  for (std::vector<JobPtr>& group : groups) {
    {
      const std::scoped_lock lock(db.myLock);
      for (const JobPtr& job : group) run_noLock(*job);
    }
    const std::scoped_lock lock(mutex);
    for (JobPtr& job : group) {
      job->done = true;  // otherwise the destructor would run the job again
      listJobsDone.push_back(std::move(job));
    }
    --jobsRunning;
  }
}

void DatabaseLegacy::onQuit() {
  // `onDestroy` leads here too; the exchange lets just the first call through.
  if (!runThread.exchange(false)) return;
  if (dbThread.joinable()) joinThread();
  _instance = nullptr;
  db.close();
  quitting();
}

void DatabaseLegacy::joinThread() {
  // Waits up to 500 * 10 ms = 5 s. After that the interrupt is repeated, because it aborts just
  // what is running at that moment and the thread may start further statements.
  for (int i = 0; i < 500 && !threadEnded; ++i) std::this_thread::sleep_for(10ms);
  if (!threadEnded) Log::WriteError("terminating database thread");
  for (; !threadEnded; std::this_thread::sleep_for(10ms)) db.interrupt();
  dbThread.join();
}
