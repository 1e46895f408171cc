#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/persistence/AccountData.hpp"
#include "game/persistence/ClientConfig.hpp"
#include "game/persistence/Job.hpp"
#include "game/persistence/SQLite.hpp"
#include "game/persistence/SettingSave.hpp"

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
  ~DatabaseBase() override;

  // --- any thread

  void executeAsync(JobPtr job);
  JobPtr executeAsync(std::string statement);
  // After a failure the array is rolled back, and the failed job and all behind it end with ExecuteFail: the last one
  // tells how a transaction went.
  void executeAsync(JobArray jobs);
  static JobPtr begin();
  static JobPtr commit();
  // Run at once on the calling thread, after what is running now but before what is queued; `done` is set on return.
  bool executeSelect(Job& job);
  bool executeNonSelect(Job& job);
  bool executeNonSelect(std::string statement);
  // For jobs that run further statements: the caller holds the database lock.
  bool executeSelect_noLock(Job& job);
  bool executeNonSelect_noLock(Job& job);
  // Nothing is queued, running or waiting for its callback.
  bool allJobsDone() const { return jobsOpen == 0; }
  // Shows a blocking dialog, once, for a damaged file, a full disk and a file that cannot be opened.
  void ShowError(int code);

  // --- main thread

  // Calls the callbacks of the jobs that have ended; every frame does so, too.
  void checkFinishedJobs();
  // Drops every table and quits the application.
  void CleanDatabase();
  engine::Routine ClearDatabaseWithoutQuitting();
  // Somebody else calls OnApplicationQuitExternal, after the last save.
  bool applicationQuitExternalControl = false;
  // Writes what is queued, for at most 5 s, and closes the file.
  void OnApplicationQuitExternal();

  std::atomic<bool> startupDone = false;  // opening the file was tried
  std::atomic<std::int32_t> startupError = 0;
  std::string filepath;
  SQLite db;
  // The newest save written for each account since the file was opened. For the holder of the database lock.
  std::map<std::int64_t, std::int32_t> savedGenerations;

  std::shared_ptr<SettingSave> settingsDevice;  // none before the start-up has read it
  void JobDone_CreateKeyValue(Job& job);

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
  JobPtr updateAccount(AccountPtr account, bool execute);
  JobPtr saveAccount(AccountPtr account, bool execute);
  // Makes it MainBase::account; the first one when there is none with this id. There must be an account.
  void selectAccount(std::int64_t accountId);

  void onCreate() override;
  void onFrame() override { checkFinishedJobs(); }
  void onQuit() override { HandleQuit(); }
  void onDestroy() override { HandleQuit(); }

protected:
  // On the database thread: true when the file is open, else startupError is 1.
  virtual bool openDatabase() = 0;
  // The last step of the quit.
  virtual void quitting() = 0;
  // Before the thread starts.
  virtual void init() = 0;
  virtual std::int32_t OngoingVersion() const { return 3; }

private:
  void SetDatabasePath();
  void HandleQuit();
  void stopThread();

  void threadFunction();
  bool threadFunc_checkJobs();
  void runArray(const JobArray& jobs);
  void runSingle(const JobPtr& job);
  void publish(const JobArray& jobs);
  bool executeAndCall_noLock(Job& job);
  bool executeLocked(Job& job);

  std::thread dbThread;
  std::atomic<bool> runThread = true;
  std::atomic<bool> abandonJobs = false;  // the quit has waited long enough
  std::atomic<bool> threadEnded = false;
  std::atomic<bool> errorMessageShown = false;
  bool transactionLost = false;  // a failure has ended the open transaction; guarded by the database lock

  std::mutex waitingMutex;  // of the next four
  std::condition_variable threadResetEvent;
  bool threadReset = false;
  JobArray jobsWaiting;
  std::vector<JobArray> jobsWaiting_transaction;

  std::mutex doneMutex;
  JobArray jobsDone;
  JobArray _jobsDone;
  std::atomic<std::int32_t> jobsOpen = 0;
};

}  // namespace Quennet::Database

using Quennet::Database::DatabaseBase;
