#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/util/time/DateTime.hpp"

#include <cstdint>
#include <memory>
#include <vector>

namespace Quennet::Database {
class Job;
}

// What `DataHandlerBase::savePlayerData` does besides writing changed save data to the database.
struct SaveOptions {
  bool applicationQuit = false;    // disconnects from the server afterwards
  bool clearRuntimeStats = false;  // with `saveStats`: clears the statistics of the current run
  bool saveStats = false;          // first adds the current run to the lifetime statistics
  bool asyncSave = false;          // only queues the write, which is otherwise complete on return
  bool sendToServer = false;
  bool disconnectNetwork = false;  // as `applicationQuit`
};

// Owns the save data, decides when it is written to the database and sent to the server, and tracks the play session. A
// session ends when the application quits, or when the player was away for `waitingTime`. There is one instance for the
// whole run of the application.
class DataHandlerBase : public engine::Behaviour {
public:
  static inline engine::Ref<DataHandlerBase> _instance;

  std::unique_ptr<UserDataBase> userDataBase;

  // Writes the save data if it or the account has changed.
  virtual void savePlayerData(const SaveOptions& options = {});
  // Call this after a change of `MainBase::account`. Queues one transaction that stores the account, selects it for the
  // next start and stores the save data for it. If that fails, every later save tries the whole transaction again.
  void storeAccount();

  // --- the session

  void OpenSession();
  // Saves the player's data first.
  void CloseSession(bool applicationQuit);
  bool _sessionOpen = false;
  bool _sessionOpenOnce = false;  // there was a session in this run; set by whoever opens the first one
  std::int32_t sessionsAfterFullLaunch = 0;
  // In seconds since 1970 (UTC).
  std::int32_t fullLaunchEpoch = 0;
  std::int32_t sessionStartEpoch = 0;
  float waitingTime = 300;  // seconds of absence after which the session ends

  std::int32_t getSecondsSinceFirstLaunch() const;
  std::int32_t getHoursSinceFirstLaunch() const { return getSecondsSinceFirstLaunch() / 3600; }
  std::int32_t getDaysSinceFirstLaunch() const { return getSecondsSinceFirstLaunch() / 86400; }

  // --- after save data was loaded

  // Updates the save data from `currentVersion` to the version of the code. If the save data is of a later version,
  // logs an error and returns the version of the code; otherwise returns `currentVersion`.
  std::int32_t initUserData(std::int32_t currentVersion);
  // Gives the user a GUID if he has none. `UserDataBase::guidString` holds it as text.
  void CheckPluginUserIdInitialized();

  // --- set everything from `start` to `end`, both included

  void ResetIntValues(IntValues start, IntValues end, std::int32_t value);
  void ResetIntFlag(IntValueFlag start, IntValueFlag end, bool value);
  void ResetStatValues(RUNTIMESTAT start, RUNTIMESTAT end, std::int64_t value);

  bool IsNotificationPersmissionGiven() const;

  void onCreate() override;
  void onStart() override;
  void onPause(bool paused) override;
  void onFocus(bool focused) override;
  void onQuit() override;

protected:
  // --- implemented by the game

  virtual std::unique_ptr<UserDataBase> CreateUserData() { return std::make_unique<UserDataBase>(); }
  // The clocks for the sessions and the saves.
  virtual std::int32_t GetSecondsSinceEpoch() const;
  virtual DateTime GetUserLocalDateTime() const;
  // Both times are local.
  virtual void OpenSessionImpl(DateTime /*userDateTime*/, DateTime /*previousLogin*/) {}
  virtual void CloseSessionImpl(bool /*applicationQuit*/) {}
  virtual void savePlayerData_sendToServer(
      std::int32_t /*version*/, const Bytes& /*saveData*/, std::int32_t /*timestamp*/) {}
  virtual std::int32_t GetUserDataVersion() const { return 1; }
  // Updates the save data by one step, to `version`.
  virtual void UpdateUserDataToVersion(std::int32_t currentVersion, std::int32_t version);
  virtual void UpdateUserDataToVersion1() { CheckPluginUserIdInitialized(); }

private:
  void saveChanges(bool asyncSave, bool sendToServer);
  // Returns the transaction of `storeAccount`.
  std::vector<std::shared_ptr<Quennet::Database::Job>> withAccount(std::shared_ptr<Quennet::Database::Job> save);
  void resume();
  void LoadUserGuid();

  bool isAccountStored() const { return storedAccountChange == accountChanges; }
  std::int32_t accountChanges = 0;       // counts the calls of `storeAccount`
  std::int32_t storedAccountChange = 0;  // the last of them that is on the disk
  std::int64_t savedAccountId = 0;       // the account of the last save; 0 before the first save
  double timeWaitingToCloseSession = 0;  // when the player left, in real seconds since the program's start
};
