#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/persistence/database/Job.hpp"
#include "game/persistence/database/SQLite.hpp"
#include "game/persistence/tables/AccountData.hpp"
#include "game/persistence/tables/ClientConfig.hpp"
#include "game/persistence/tables/SettingSave.hpp"

#include <condition_variable>
#include <map>
#include <thread>

namespace Quennet::Database {

// The local database: every read and write is a job, run by a thread of its own. Arrays run in the order in which they
// were queued, single jobs likewise, and an array that was queued before a single job runs before it. A read that fails
// is tried twice more; a write is not.
class DatabaseBase : public engine::Behaviour {
public:
  using Job = Quennet::Database::Job;
  using JobDoneBase = Quennet::Database::JobDoneBase;
  using SettingSave = Quennet::Database::SettingSave;

  // For any thread; none before the creation and after the quit.
  static inline std::atomic<DatabaseBase*> _instance = nullptr;

  // --- any thread

  void executeAsync(JobPtr job);
  JobPtr executeAsync(std::string statement);
  // After a failure the array is rolled back, and the failed job and all behind it end with ExecuteFail: the last one
  // tells how a transaction went.
  void executeAsync(JobArray jobs);
  static JobPtr begin();
  static JobPtr commit();
  // Run at once on the calling thread, after what is running now but before what is queued; `done` is set on return.
  // True when it ended as Done.
  bool executeSelect(Job& job) { return execute(job); }
  bool executeNonSelect(Job& job) { return execute(job); }
  bool executeNonSelect(std::string statement);
  // For jobs that run further statements: the caller holds the database lock.
  bool executeSelect_noLock(Job& job) { return execute_noLock(job); }
  bool executeNonSelect_noLock(Job& job) { return execute_noLock(job); }
  // Nothing is queued, running or waiting for its callback.
  bool allJobsDone() const { return jobsOpen == 0; }
  // Shows a blocking dialog, once, for a damaged file, a full disk and a file that cannot be opened.
  void ShowError(int code);
  // The same dialog, for whatever else keeps progress from being stored. A save that fails shows it by itself.
  void ShowStorageFailed();
  // Before something in the file is refused and overwritten. False when there is no copy.
  bool keepCopy(const std::string& reason);

  // --- main thread

  // Calls the callbacks of the jobs that have ended; every frame does so, too.
  void checkFinishedJobs();
  // Drops every table and quits the application.
  void CleanDatabase();
  engine::Routine ClearDatabaseWithoutQuitting();
  // The end of the application leaves the database open: somebody else calls OnApplicationQuitExternal after the last
  // save.
  bool applicationQuitExternalControl = false;
  // The application ends: stops the database, unless somebody else does.
  void HandleQuit();
  // Writes what is queued, for at most 5 s, and closes the file.
  void OnApplicationQuitExternal();

  std::atomic<bool> startupDone = false;  // opening the file was tried
  std::atomic<std::int32_t> startupError = 0;
  std::string filepath;
  SQLite db;
  // The newest save written for each account since the file was opened. For the holder of the database lock.
  std::map<std::int64_t, std::int32_t> savedGenerations;

  std::shared_ptr<SettingSave> settingsDevice;  // none before the start-up has read it

  // --- configurations from the server, in memory since the start-up. `execute` queues the job at once.

  std::vector<ClientConfigPtr> listClientconfig;
  ClientConfigPtr findClientConfig(std::string_view name) const;
  JobPtr loadClientConfigs(bool execute);
  // The new row is found from now on.
  JobPtr createClientconfig(ClientConfigPtr row, bool execute);
  JobPtr updateClientconfig(ClientConfigPtr row, bool execute);

  // --- accounts, likewise

  std::vector<AccountPtr> listAccounts;
  JobPtr loadAccounts(bool execute);
  JobPtr createAccount(AccountPtr account, bool execute);
  // Inserts an account whose row could not be created before.
  JobPtr updateAccount(AccountPtr account, bool execute);
  JobPtr saveAccount(AccountPtr account, bool execute);
  // Makes it MainBase::account; the first one when there is none with this id. There must be an account.
  void selectAccount(std::int64_t accountId);

  void onCreate() override;
  void onFrame() override;
  void onQuit() override { HandleQuit(); }
  void onDestroy() override { OnApplicationQuitExternal(); }

protected:
  // On the database thread: true when the file is open, else startupError is 1.
  virtual bool openDatabase() = 0;
  // The last step of the quit.
  virtual void quitting() = 0;
  // Before the thread starts.
  virtual void init() = 0;
  virtual std::int32_t OngoingVersion() const { return 3; }

private:
  friend class DestroyAllTables;

  void SetDatabasePath();
  void stopThread();

  void threadFunction();
  void threadFunc_checkJobs();
  void runArray(JobArray jobs);
  bool execute(Job& job);
  bool execute_noLock(Job& job);
  bool run_noLock(Job& job, bool alwaysCall);
  void publish(JobArray jobs);
  void finish(Job& job);
  JobPtr queueWhen(bool execute, JobPtr job);
  void waitForJobs();
  void JobDone_ReadClientConfig(Job& job);
  void JobDone_ReadAccounts(Job& job);

  std::thread dbThread;
  std::atomic<bool> errorMessageShown = false;
  std::atomic<bool> abandonJobs = false;  // the quit has waited long enough
  // A failure has ended the open transaction, so that whatever ran next would count at once. Guarded by the database
  // lock.
  bool transactionLost = false;

  std::mutex waitingMutex;  // guards the next six
  std::condition_variable threadResetEvent;
  std::condition_variable threadEndedEvent;
  bool runThread = true;
  bool threadEnded = false;
  JobArray jobsWaiting;
  std::vector<JobArray> jobsWaiting_transaction;

  std::mutex doneMutex;  // guards the next two
  std::condition_variable jobsDoneEvent;
  JobArray jobsDone;
  std::atomic<std::int32_t> jobsOpen = 0;
};

}  // namespace Quennet::Database

using Quennet::Database::DatabaseBase;
