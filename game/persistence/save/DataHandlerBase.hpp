#pragma once

#include "engine/scene/Behaviour.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/util/time/DateTime.hpp"

#include <cstdint>
#include <memory>

// Owns the save data, decides when it is written to the database and sent to the server, and keeps the play session: it
// ends at the quit and after an absence of waitingTime. There is one for the whole run of the application.
class DataHandlerBase : public engine::Behaviour {
public:
  static inline engine::Ref<DataHandlerBase> _instance;

  std::unique_ptr<UserDataBase> userDataBase;

  // Writes the save data when anything in it or the account has changed. `saveStats` adds the current run to the
  // lifetime statistics first. With `asyncSave` the write is queued, else it is done on return.
  virtual void savePlayerData(bool applicationQuit,
      bool clearRuntimeStats,
      bool saveStats,
      bool asyncSave,
      bool sendToServer,
      bool disconnectNetwork);

  // --- the session

  void OpenSession();
  // Saves first.
  void CloseSession(bool applicationQuit);
  bool _sessionOpen = false;
  bool _sessionOpenOnce = false;  // in this run; set by whoever opens the first one
  std::int32_t sessionsAfterFullLaunch = 0;
  // UTC seconds.
  std::int32_t fullLaunchEpoch = 0;
  std::int32_t sessionStartEpoch = 0;
  float waitingTime = 300;  // seconds

  std::int32_t getSecondsSinceFirstLaunch() const;
  std::int32_t getHoursSinceFirstLaunch() const { return getSecondsSinceFirstLaunch() / 3600; }
  std::int32_t getDaysSinceFirstLaunch() const { return getSecondsSinceFirstLaunch() / 86400; }

  // --- after save data was loaded

  // Brings it from `currentVersion` to the version of the code. Another answer than `currentVersion` says that it was
  // of a later one.
  std::int32_t initUserData(std::int32_t currentVersion);
  // The user gets a GUID, once for all; UserDataBase::guidString shows it.
  void CheckPluginUserIdInitialized();

  // --- from `start` to `end`, both included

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
  // --- what the game adds

  virtual std::unique_ptr<UserDataBase> CreateUserData() { return std::make_unique<UserDataBase>(); }
  // The clocks of the sessions and the saves.
  virtual std::int32_t GetSecondsSinceEpoch() const;
  virtual DateTime GetUserLocalDateTime() const;
  // Local times.
  virtual void OpenSessionImpl(DateTime /*userDateTime*/, DateTime /*previousLogin*/) {}
  virtual void CloseSessionImpl(bool /*applicationQuit*/) {}
  virtual void savePlayerData_sendToServer(
      std::int32_t /*version*/, const Bytes& /*saveData*/, std::int32_t /*timestamp*/) {}
  virtual std::int32_t GetUserDataVersion() const { return 1; }
  // One step, from the version before.
  virtual void UpdateUserDataToVersion(std::int32_t currentVersion, std::int32_t version);
  virtual void UpdateUserDataToVersion1() { CheckPluginUserIdInitialized(); }

private:
  void saveChanges(bool asyncSave, bool sendToServer);
  void resume();
  void LoadUserGuid();

  std::int64_t savedAccountId = 0;       // for which the last save was made; 0 before the first
  double timeWaitingToCloseSession = 0;  // when the player left: real seconds since the start
};
