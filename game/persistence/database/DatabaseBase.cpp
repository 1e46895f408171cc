/*
 * Runs SQL jobs on one background thread and returns their results to the main thread. A queued
 * job waits under `waitingMutex`, runs under `db.myLock` and moves to `jobsDone` under
 * `doneMutex`; a later frame collects it and calls its callback. `jobsOpen` counts it from
 * queueing to collection. Synchronous calls skip the queues and share only `db.myLock` with the
 * thread. The path must be set before the thread starts, and the thread must have ended before the
 * file is closed.
 */
#include "game/persistence/database/DatabaseBase.hpp"

#include "engine/app/Application.hpp"
#include "engine/base/Registration.hpp"
#include "engine/content/Preferences.hpp"
#include "engine/time/Clocks.hpp"
#include "engine/time/Routine.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/persistence/database/DamagedFile.hpp"
#include "game/util/Tools.hpp"

#include <algorithm>
#include <chrono>
#include <exception>

namespace Quennet::Database {

COMPONENT(DatabaseBase, engine::Behaviour);

// --- life

void DatabaseBase::onCreate() {
  _instance = this;
  SetDatabasePath();
  init();
  dbThread = std::thread([this] { threadFunction(); });
}

void DatabaseBase::SetDatabasePath() {
  std::string folder = Tools::getPersistentDataPath();
  if (folder.empty()) folder = engine::System::persistentFolder().string();
  if (folder.empty()) Log::WriteError("Both the persistent data path and its fallback are empty");
  filepath = folder + "/db.sqlite";
}

void DatabaseBase::onFrame() {
  // With a fixed clock, the same inputs must give the same frames, however fast the disk is.
  if (engine::Clocks::isFixed() && dbThread.joinable()) waitForJobs();
  checkFinishedJobs();
  // The rest of the player's progress is in the preferences.
  if (engine::Preferences::writingFailed()) ShowStorageFailed();
}

void DatabaseBase::HandleQuit() {
  if (!applicationQuitExternalControl) OnApplicationQuitExternal();
}

void DatabaseBase::OnApplicationQuitExternal() {
  stopThread();
  // Quitting and destruction both lead here. The second call finds no thread to join and returns
  // before it closes the file again.
  if (_instance != this) return;
  _instance = nullptr;
  db.close();
  quitting();
}

void DatabaseBase::stopThread() {
  using namespace std::chrono_literals;
  if (!dbThread.joinable()) return;
  std::unique_lock lock(waitingMutex);
  runThread = false;
  threadResetEvent.notify_all();
  const auto ended = [this] { return threadEnded; };
  if (!threadEndedEvent.wait_for(lock, 5s, ended)) {
    Log::WriteError("terminating database thread");
    // Jobs that have not begun now fail at once. Otherwise each interrupt would only make room for
    // the next queued statement.
    abandonJobs = true;
    // Interrupts repeatedly, because a new statement may begin just after one was interrupted.
    do db.interrupt();
    while (!threadEndedEvent.wait_for(lock, 10ms, ended));
  }
  lock.unlock();
  dbThread.join();
}

// --- the database thread

void DatabaseBase::threadFunction() {
  if (MainBase::IsMainThread()) Log::WriteError("should not be main thread");
  if (openDatabase()) startupError = 0;
  {
    // The lock keeps `waitForJobs` from missing the notification between its test and its sleep.
    const std::scoped_lock lock(doneMutex);
    startupDone = true;
  }
  jobsDoneEvent.notify_all();

  std::unique_lock lock(waitingMutex);
  for (bool last = false; !last;) {
    threadResetEvent.wait(
        lock, [this] { return !runThread || !jobsWaiting.empty() || !jobsWaiting_transaction.empty(); });
    // Read before the pass, so that jobs queued before the stop still get a last run.
    last = !runThread;
    // `threadFunc_checkJobs` locks this mutex itself, and queueing must not wait for the disk.
    lock.unlock();
    threadFunc_checkJobs();
    lock.lock();
  }
  threadEnded = true;
  threadEndedEvent.notify_all();
}

void DatabaseBase::threadFunc_checkJobs() {
  JobArray jobs;
  std::vector<JobArray> arrays;
  {
    // Both queues are taken under one lock. With two, a single job could be taken without an array
    // that was queued before it.
    const std::scoped_lock lock(waitingMutex);
    jobs.swap(jobsWaiting);
    arrays.swap(jobsWaiting_transaction);
  }
  for (JobArray& array : arrays) runArray(std::move(array));
  for (JobPtr& job : jobs) {
    {
      const std::scoped_lock lock(db.myLock);
      run_noLock(*job, true);
    }
    publish({std::move(job)});
  }
}

void DatabaseBase::runArray(JobArray jobs) {
  {
    // Held for the whole array, so that no synchronous call gets a statement into the open
    // transaction.
    const std::scoped_lock lock(db.myLock);
    transactionLost = false;
    for (std::size_t i = 0; i < jobs.size(); ++i) {
      if (!jobs[i] || (run_noLock(*jobs[i], false) && !transactionLost)) continue;
      Log::WriteError(
          "transaction failed. Doing rollback. Position " + std::to_string(i) + "/" + std::to_string(jobs.size() - 1));
      // If A fails in BEGIN, A, B, COMMIT, positions 1 to 3 get ExecuteFail and BEGIN keeps its
      // result. `i` then equals the size, which also ends the outer loop.
      for (; i < jobs.size(); ++i)
        if (jobs[i]) jobs[i]->failure = JobDoneBase::ExecuteFail;
      JobWriteDummy rollback("ROLLBACK;");
      // If the failure has already ended the transaction, there is nothing left to roll back.
      if (!transactionLost && !executeNonSelect_noLock(rollback)) break;
      for (const JobPtr& job : jobs)
        if (job) job->returnRowid = 0;  // the rollback has removed the new rows
    }
    // `jobsOpen` does not count null entries, so they must not reach `jobsDone` either.
    std::erase(jobs, nullptr);
    // Only now is it certain that no write of the array is rolled back.
    if (std::ranges::none_of(jobs, &Job::failed))
      for (const JobPtr& job : jobs) job->wasWritten();
  }
  publish(std::move(jobs));
}

// Sets `done` while holding the lock, so that the next `checkFinishedJobs` finds every job whose `done` is set.
void DatabaseBase::publish(JobArray jobs) {
  {
    const std::scoped_lock lock(doneMutex);
    for (JobPtr& job : jobs) {
      // Stays valid after the move: `jobsDone` owns the job, and the lock keeps the main thread
      // from collecting it.
      Job& published = *job;
      jobsDone.push_back(std::move(job));
      finish(published);
    }
  }
  jobsDoneEvent.notify_all();
}

void DatabaseBase::finish(Job& job) {
  if (job.id == ID::UpdateSaveData && job.failed()) ShowStorageFailed();
  job.finish();
}

// --- running jobs

bool DatabaseBase::run_noLock(Job& job, bool alwaysCall) {
  try {
    if (abandonJobs)
      job.failure = JobDoneBase::ExecuteFail;
    else
      execute_noLock(job);
    // A nonzero value asks for the id of the new row. It is read before the lock is released,
    // because the next insert on this connection changes it.
    if (!job.failed() && job.returnRowid != 0) job.returnRowid = SQLite::sqlite3_last_insert_rowid(db._conn);
    // With `alwaysCall` false, a failed job's threaded callback is not called at all, since
    // `checkFinishedJobs` skips threaded ones.
    if (job.onDoneThreaded && job.onDone && (alwaysCall || !job.failed())) {
      // The callback may set another one, for the main thread.
      const Job::OnDoneDelegate call = std::exchange(job.onDone, nullptr);
      call(job);
    }
  } catch (const std::exception& exception) {
    Log::WriteError(std::string("DB exception ") + exception.what() + "\n" + engine::currentExceptionStack());
    job.failure = JobDoneBase::ExecuteFail;
  }
  return !job.failed();
}

bool DatabaseBase::execute_noLock(Job& job) {
  job.database = this;
  if (!db.isOpen()) {
    job.failure = JobDoneBase::DatabaseNotOpen;
    return false;
  }
  // An outdated job counts as a success, although nothing is executed.
  if (job.isOutdated()) return true;

  // SQLite turns autocommit off from BEGIN until the transaction ends, so zero means that one is
  // open.
  const bool inTransaction = !SQLite::sqlite3_get_autocommit(db._conn);
  if (!inTransaction) transactionLost = false;
  Job::Attempt attempt;
  for (int attemptsLeft = job.read ? 3 : 1; attemptsLeft > 0; --attemptsLeft) {
    attempt = job.attempt(db._conn);
    const bool ended = SQLite::sqlite3_get_autocommit(db._conn);
    if (attempt.failure == JobDoneBase::NotDone) {
      // Inside a transaction, `runArray` reports the write after the whole array has succeeded.
      if (!job.read && ended) job.wasWritten();
      return !job.failed();
    }
    // Some failures end the transaction. Another attempt would then run outside it.
    transactionLost = inTransaction && ended;
    // SQLITE_ERROR is 1 and would come again with the same statement. A read that meets
    // SQLITE_BUSY, which is 5, gets up to three attempts.
    if (transactionLost || attempt.code <= SQLite::SQLITE_ERROR) break;
  }
  Log::WriteError(attempt.message);
  // Set only after the last attempt, so a read that succeeds on its second one does not count as
  // failed.
  job.failure = attempt.failure;
  if (isDamage(attempt.code)) noteDamage(filepath);
  ShowError(attempt.code);
  return false;
}

bool DatabaseBase::execute(Job& job) {
  {
    const std::scoped_lock lock(db.myLock);
    run_noLock(job, true);
  }
  // Needs no `doneMutex`, because this job never enters `jobsDone`. For the same reason,
  // `checkFinishedJobs` does not call its callback.
  finish(job);
  return !job.failed();
}

bool DatabaseBase::executeNonSelect(std::string statement) {
  JobWriteDummy job(std::move(statement));
  return execute(job);
}

void DatabaseBase::ShowError(int code) {
  if (code == SQLite::SQLITE_CORRUPT || code == SQLite::SQLITE_FULL || code == SQLite::SQLITE_CANTOPEN)
    ShowStorageFailed();
}

bool DatabaseBase::keepCopy(const std::string& reason) {
  const std::scoped_lock lock(db.myLock);
  return keepCopyOf(filepath, reason);
}

void DatabaseBase::ShowStorageFailed() {
  if (errorMessageShown.exchange(true)) return;
  MainBase::CallOnMainThread([] { MainBase::instance->ShowStorageFailed(); });
}

// --- queue

void DatabaseBase::executeAsync(JobPtr job) {
  // Counted before it is queued. Otherwise the thread could finish the job first, and
  // `allJobsDone` could return true too early.
  ++jobsOpen;
  {
    const std::scoped_lock lock(waitingMutex);
    jobsWaiting.push_back(std::move(job));
  }
  threadResetEvent.notify_all();
}

JobPtr DatabaseBase::executeAsync(std::string statement) {
  JobPtr job = makeJob<JobWriteDummy>(std::move(statement));
  executeAsync(job);
  return job;
}

void DatabaseBase::executeAsync(JobArray jobs) {
  // An array of BEGIN, null and COMMIT adds 2, as many as `runArray` publishes.
  jobsOpen += static_cast<std::int32_t>(std::ssize(jobs) - std::count(jobs.begin(), jobs.end(), nullptr));
  {
    const std::scoped_lock lock(waitingMutex);
    jobsWaiting_transaction.push_back(std::move(jobs));
  }
  threadResetEvent.notify_all();
}

JobPtr DatabaseBase::queueWhen(bool execute, JobPtr job) {
  // If `execute` is false, the caller must queue the job, for example as part of an array.
  if (execute) executeAsync(job);
  return job;
}

JobPtr DatabaseBase::begin() { return makeJob<JobWriteDummy>("BEGIN;"); }
JobPtr DatabaseBase::commit() { return makeJob<JobWriteDummy>("COMMIT;"); }

void DatabaseBase::waitForJobs() {
  std::unique_lock lock(doneMutex);
  // With three open jobs and one in `jobsDone`, this goes on waiting. Equal numbers mean that
  // nothing is queued or running.
  jobsDoneEvent.wait(lock, [this] { return startupDone && jobsOpen == static_cast<std::int32_t>(jobsDone.size()); });
}

void DatabaseBase::checkFinishedJobs() {
  JobArray finished;
  {
    const std::scoped_lock lock(doneMutex);
    if (jobsDone.empty()) return;
    finished.swap(jobsDone);
    // Lowered together with the swap, so that the numbers `waitForJobs` compares still match if a
    // callback calls it.
    jobsOpen -= static_cast<std::int32_t>(finished.size());
  }
  // Runs without the lock, so callbacks may queue jobs while the thread publishes others.
  for (const JobPtr& job : finished) {
    if (!job->onDone || job->onDoneThreaded) continue;
    try {
      job->onDone(*job);
    } catch (const std::exception& exception) {
      Log::WriteException(exception);
    }
  }
}

// --- clearing

void DatabaseBase::CleanDatabase() { executeAsync(makeJob<DestroyAllTables>(true)); }

engine::Routine DatabaseBase::ClearDatabaseWithoutQuitting() {
  Log::WriteDebug("Clearing database because ongoing version differs");
  // Published as the last of its array, so once it has ended, the other jobs have, too.
  const JobPtr last = commit();
  executeAsync({begin(), makeJob<DestroyAllTables>(false), last});
  do co_await engine::nextFrame;
  while (!last->isDone());
}

}  // namespace Quennet::Database
