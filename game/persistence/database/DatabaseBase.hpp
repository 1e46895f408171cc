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

// The local database. Every read and write is a job that runs on the database thread. Arrays of jobs run in the order
// in which they were queued, and so do single jobs. An array runs before all single jobs that were queued after it. A
// read that fails is tried twice more; a write is not.
class DatabaseBase : public engine::Behaviour {
public:
  using Job = Quennet::Database::Job;
  using JobDoneBase = Quennet::Database::JobDoneBase;
  using SettingSave = Quennet::Database::SettingSave;

  // Usable from any thread. Null before the database is created and after the application has quit.
  static inline std::atomic<DatabaseBase*> _instance = nullptr;

  // --- callable from any thread

  void executeAsync(JobPtr job);
  JobPtr executeAsync(std::string statement);
  // If a job fails, the array is rolled back, and that job and all after it end with ExecuteFail. So the last job tells
  // how a transaction has ended.
  void executeAsync(JobArray jobs);
  static JobPtr begin();
  static JobPtr commit();
  // Run the job at once on the calling thread: after the job that is running now, but before all queued jobs. `done` is
  // set on return. Return true if the job ended as Done.
  bool executeSelect(Job& job) { return execute(job); }
  bool executeNonSelect(Job& job) { return execute(job); }
  bool executeNonSelect(std::string statement);
  // For jobs that run further statements. The caller must hold the database lock.
  bool executeSelect_noLock(Job& job) { return execute_noLock(job); }
  bool executeNonSelect_noLock(Job& job) { return execute_noLock(job); }
  // Returns true if no job is queued, running or waiting for its callback.
  bool allJobsDone() const { return jobsOpen == 0; }
  // Shows a blocking dialog, only once, if `code` means a damaged file, a full disk or a file that cannot be opened.
  void ShowError(int code);
  // Shows the same dialog for any other reason that keeps progress from being stored. A failed save does this itself.
  void ShowStorageFailed();
  // Call this before data in the file is refused and overwritten. Returns false if the copy fails.
  bool keepCopy(const std::string& reason);

  // --- main thread only

  // Returns when all queued jobs have ended. Does not call their callbacks.
  void waitForJobs();
  // Calls the callbacks of the jobs that have ended. `onFrame` does this, too.
  void checkFinishedJobs();
  // Drops every table and quits the application.
  void CleanDatabase();
  engine::Routine ClearDatabaseWithoutQuitting();
  // If true, the end of the application leaves the database open, and other code must call `OnApplicationQuitExternal`
  // after the last save.
  bool applicationQuitExternalControl = false;
  // Called when the application ends. Stops the database unless `applicationQuitExternalControl` is true.
  void HandleQuit();
  // Runs the queued jobs, for at most 5 s, and closes the file.
  void OnApplicationQuitExternal();

  std::atomic<bool> startupDone = false;  // the thread has tried to open the file
  std::atomic<std::int32_t> startupError = 0;
  // The file was damaged, and a new one took over what could be read. Set before `startupDone`.
  bool wasReplaced = false;
  std::string filepath;
  SQLite db;
  // The generation count of the last save written for each account in this run. Guarded by the database lock.
  std::map<std::int64_t, std::int32_t> savedGenerations;

  std::shared_ptr<SettingSave> settingsDevice;  // null until start-up has read it

  // --- configurations from the server, in memory since start-up. `execute` queues the returned job at once

  std::vector<ClientConfigPtr> listClientconfig;
  ClientConfigPtr findClientConfig(std::string_view name) const;
  JobPtr loadClientConfigs(bool execute);
  // `findClientConfig` finds the new row from now on.
  JobPtr createClientconfig(ClientConfigPtr row, bool execute);
  JobPtr updateClientconfig(ClientConfigPtr row, bool execute);

  // --- accounts. `execute` works as above

  std::vector<AccountPtr> listAccounts;
  JobPtr loadAccounts(bool execute);
  JobPtr createAccount(AccountPtr account, bool execute);
  // Stores the account. If its row could not be inserted before, inserts it now.
  JobPtr updateAccount(AccountPtr account, bool execute);
  JobPtr saveAccount(AccountPtr account, bool execute);
  // Sets `MainBase::account` to the account with this id, or to the first one. There must be an account.
  void selectAccount(std::int64_t accountId);

  void onCreate() override;
  void onFrame() override;
  void onQuit() override { HandleQuit(); }
  void onDestroy() override { OnApplicationQuitExternal(); }

protected:
  // Called on the database thread. Returns true if the file is open; otherwise `startupError` must be 1.
  virtual bool openDatabase() = 0;
  // Called as the last step of the quit.
  virtual void quitting() = 0;
  // Called before the thread starts.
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
  void JobDone_ReadClientConfig(Job& job);
  void JobDone_ReadAccounts(Job& job);

  std::thread dbThread;
  std::atomic<bool> errorMessageShown = false;
  std::atomic<bool> abandonJobs = false;  // the application quits and has waited long enough
  // A failure has ended the open transaction, so every further statement would be committed at once. Guarded by the
  // database lock.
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
