/*
 * Runs the life of the player's save data: it creates the data, brings it up to the current
 * version, opens and closes sessions, and saves to the database and, with networking, to the
 * server. Pausing only notes the time; resuming decides whether the old session ends and a new one
 * begins, and quitting closes it at once. Every save goes through savePlayerData, which hands the
 * work to saveChanges if something must be stored. An account that is not stored yet is written in
 * one transaction with its save data, and counters tell which of its changes have reached the
 * database.
 */
#include "game/persistence/save/DataHandlerBase.hpp"

#include "engine/base/Hex.hpp"
#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/net/connection/NetworkClient.hpp"
#include "game/net/session/NetworkPacketHandler.hpp"
#include "game/persistence/database/DatabaseBase.hpp"
#include "game/persistence/tables/SaveData.hpp"
#include "game/util/Tools.hpp"
#include "game/util/bytes/ByteData.hpp"

#include <algorithm>
#include <chrono>
#include <exception>
#include <limits>
#include <thread>

COMPONENT(DataHandlerBase, engine::Behaviour);

namespace {

const FeatureOnOffAssetBase* features() {
  return SettingsBase::_instance ? SettingsBase::_instance->featuresAssetBase.get() : nullptr;
}
// Missing settings count as networking switched off.
bool networking() { return features() && features()->networking; }

// Drops the connection and sets the retry timer back to 0. `resume` later raises that timer so
// that the client need not wait.
void disconnect() {
  if (NetworkPacketHandler::instance) {
    NetworkPacketHandler::instance->disconnect();
    NetworkPacketHandler::instance->reset();
  }
  if (NetworkClient::instance) NetworkClient::instance->timeSinceLastConnectTry = 0;
}

// Waits up to 60 ms until the last data has been sent.
void waitForNetworkWrites() {
  if (!NetworkClient::instance) return;
  for (int i = 0; i < 60 && NetworkClient::instance->numWritesOngoing() > 0; ++i)
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

// Runs `step` and logs an exception: a failure must not keep the session from ending.
template <class Step> void tryTo(std::string_view name, Step step) {
  try {
    step();
  } catch (const std::exception& exception) {
    Log::WriteError(std::string(name) + " exception " + exception.what() + "\n" + engine::currentExceptionStack());
  }
}

// Converts a GUID between the order in which it is written and the order in which its bytes are stored.
std::array<std::uint8_t, 16> reordered(std::array<std::uint8_t, 16> guid) {
  // Reverses the first three groups of 4, 2 and 2 bytes and leaves the last 8 alone:
  // 00112233-4455-6677 becomes 33221100-5544-7766. Doing it twice restores the input, which is why
  // one function serves both directions.
  std::reverse(guid.begin(), guid.begin() + 4);
  std::reverse(guid.begin() + 4, guid.begin() + 6);
  std::reverse(guid.begin() + 6, guid.begin() + 8);
  return guid;
}

}  // namespace

void DataHandlerBase::onCreate() {
  _instance = this;
  // The derived class picks the concrete type, so `userDataBase` may be used only after this
  // point.
  userDataBase = CreateUserData();
  fullLaunchEpoch = Tools::getSecondsSinceEpoch();
}

void DataHandlerBase::onStart() {
  const engine::Ref<SettingsBase> settings = SettingsBase::_instance;
  // A missing or empty setting leaves the salt as it was.
  if (settings && settings->generalAssetsSettings && !settings->generalAssetsSettings->saveDataSalt.empty())
    Quennet::Database::SaveData::salt = settings->generalAssetsSettings->saveDataSalt;
}

std::int32_t DataHandlerBase::GetSecondsSinceEpoch() const { return Tools::getSecondsSinceEpoch(); }
DateTime DataHandlerBase::GetUserLocalDateTime() const { return Tools::getLocalDateTime(); }

// --- saving

void DataHandlerBase::savePlayerData(const SaveOptions& options) {
  if (!userDataBase) {
    Log::WriteError("NO USERDATA!!!!");
    return;
  }
  // Comes before the save data is generated, so that the statistics added here are part of it.
  if (options.saveStats)
    MainBase::instance->RuntimeStatisticsBaseValues->SaveAndClearRuntimeStatistics(options.clearRuntimeStats, false);
  // The player keeps his progress when the account changes, but nothing is stored for the new account yet.
  if (savedAccountId != 0 && savedAccountId != MainBase::account->accountId) userDataBase->countGeneration();
  // An account that is not stored yet forces a save even if no value has changed. This does not
  // apply while `storedDataUnread` is set; then only mustBeSaved decides.
  const bool accountWaits = !isAccountStored() && !userDataBase->storedDataUnread;
  if (userDataBase->mustBeSaved() || accountWaits) saveChanges(options.asyncSave, options.sendToServer && networking());
  // Settings are stored when they change; this tries again what failed then.
  if (DatabaseBase* const database = DatabaseBase::_instance;
      database && database->settingsDevice && database->settingsDevice->numChanged() > 0)
    database->executeAsync(database->settingsDevice->saveChanged());
  // Stays last, because the save above may have just sent a packet over this connection.
  if ((options.applicationQuit || options.disconnectNetwork) && networking()) disconnect();
}

void DataHandlerBase::saveChanges(bool asyncSave, bool sendToServer) {
  // From here on savePlayerData takes this account as the known one, so the same change of account
  // is counted once.
  savedAccountId = MainBase::account->accountId;
  std::int32_t version = 0;
  // Also fills in `version`. The server and the database get the same bytes, version and
  // timestamp, so the two copies can be compared.
  const Bytes saveData = userDataBase->GenerateSaveData(version);
  const std::int32_t timestamp = GetSecondsSinceEpoch();
  if (sendToServer) savePlayerData_sendToServer(version, saveData, timestamp);
  const auto job = userDataBase->SaveToDatabase(version, timestamp, saveData, false);
  DatabaseBase* const database = DatabaseBase::_instance;
  if (!database) return;
  if (!isAccountStored()) {
    // Alone, the save data would belong to an account that the next start does not know. Earlier changes of the account
    // may still be queued, and must not be written after this one.
    database->executeAsync(withAccount(job));
    // Waits for the queue instead of running the jobs directly, which keeps them behind the
    // earlier account changes and still finishes them before returning.
    if (!asyncSave) database->waitForJobs();
  } else if (asyncSave) {
    database->executeAsync(job);
  } else {
    database->executeNonSelect(*job);
  }
  // Gives the packet a short time to leave, since the caller may disconnect or the process may
  // stop right after this.
  if (sendToServer && !asyncSave) waitForNetworkWrites();
}

void DataHandlerBase::storeAccount() {
  // Must be raised before withAccount runs, because the commit remembers the number it finds
  // there.
  ++accountChanges;
  DatabaseBase::_instance.load()->executeAsync(withAccount(userDataBase->SaveToDatabase(0, 0, nullptr, false)));
}

// Wraps `save` in a transaction with the account and the selected account's id, so that either all
// three are stored or none. The database must exist, as it is used without a check.
Quennet::Database::JobArray DataHandlerBase::withAccount(Quennet::Database::JobPtr save) {
  namespace Db = Quennet::Database;
  DatabaseBase& database = *DatabaseBase::_instance.load();
  // Copies, because the next change must not get into this transaction, which does not have its save data. Only a new
  // row needs the account itself, to which it gives its id.
  const Db::AccountPtr& current = MainBase::account;
  const auto account = current->insertFailed ? current : std::make_shared<AccountData>(*current);
  const auto selected =
      std::make_shared<Db::KeyValue>(*database.settingsDevice->getInstance(Db::KeyValueDevice::SelectedAccount));
  selected->value = std::to_string(account->accountId);

  const Db::JobPtr last = DatabaseBase::commit();
  // Remembers the number of the change that this transaction contains, not the newest one. If
  // change 3 is queued and storeAccount makes it 4, this commit reports 3, and change 4 still
  // counts as waiting. After a failure the number stays as it was.
  last->onDone = [self = engine::Ref(this), change = accountChanges](const Db::Job& job) {
    if (job.done != Db::JobDoneBase::Done) return DatabaseBase::_instance.load()->ShowStorageFailed();
    // The handler may be gone by the time the job has run, so the reference is tested first.
    if (self) self->storedAccountChange = change;
  };
  // The jobs run in this order, so the begin must stay first and the commit last.
  return {DatabaseBase::begin(),
      database.updateAccount(account, false),
      Db::makeJob<Db::UpdateKeyValue>(selected, Db::KeyValue::tableKeyValDevice),
      std::move(save),
      last};
}

// --- the session

void DataHandlerBase::OpenSession() {
  // Only logs: a second call still starts a new session over the open one.
  if (_sessionOpen) Log::WriteError("Session already open");
  // The first session starts at the launch of the app, so the loading time belongs to it. Later
  // sessions start now.
  sessionStartEpoch = sessionsAfterFullLaunch == 0 ? fullLaunchEpoch : GetSecondsSinceEpoch();
  ++sessionsAfterFullLaunch;
  const DateTime userDateTime = GetUserLocalDateTime();
  // Must be read before the new login time overwrites it below, since OpenSessionImpl compares the
  // two days.
  const DateTime previousLogin = Tools::SecondsSinceEpochToDateTime(userDataBase->getInt(IntValues::Time_LastLogin));
  userDataBase->modifyInt(IntValues::SessionCount, 1);
  // Subtracts the current run, because the end of the last session has already added it.
  MainBase::instance->RuntimeStatisticsBaseValues->SaveAndClearRuntimeStatistics(false, true);
  _sessionOpen = true;
  userDataBase->setInt(IntValues::Time_SessionStart, sessionStartEpoch);
  // Stores local time, so a day changes at the player's own midnight.
  userDataBase->setInt(IntValues::Time_LastLogin, Tools::secondsSinceEpoch(userDateTime));
  Log::ExceptionsToLog = Log::maxReports;
  OpenSessionImpl(userDateTime, previousLogin);
  if (NetworkPacketHandler::instance)
    NetworkPacketHandler::instance->customTimeoutList.requestClientConfigsDisconnections = 0;
}

void DataHandlerBase::CloseSession(bool applicationQuit) {
  // Saving and closing are guarded separately, so if saving throws a standard exception,
  // CloseSessionImpl still runs. Saving goes first because CloseSessionImpl reads the statistics
  // that it adds up.
  tryTo("saveData", [&] {
    savePlayerData({.applicationQuit = applicationQuit,
        .clearRuntimeStats = applicationQuit,
        .saveStats = true,
        .sendToServer = true,
        .disconnectNetwork = true});
  });
  tryTo("closeSession", [&] { CloseSessionImpl(applicationQuit); });
  _sessionOpen = false;
}

std::int32_t DataHandlerBase::getSecondsSinceFirstLaunch() const {
  using Limits = std::numeric_limits<std::int32_t>;
  // Subtracts in 64 bits and then limits the result to 32. With a date of -2000000000 and a clock
  // at 1700000000 the difference is 3700000000, which becomes 2147483647 instead of wrapping. A
  // date in the future gives a negative result.
  const auto seconds = std::int64_t{Tools::getSecondsSinceEpoch()} - userDataBase->getInt(IntValues::InstallDate);
  return static_cast<std::int32_t>(std::clamp<std::int64_t>(seconds, Limits::min(), Limits::max()));
}

// --- leaving and coming back

void DataHandlerBase::onFocus(bool focused) {
  if (!focused) timeWaitingToCloseSession = engine::Time::now();
}

void DataHandlerBase::onPause(bool paused) {
  // The app may come back on another thread, so this is updated before anything else here runs.
  if (!paused) MainBase::mainThread = std::this_thread::get_id();
  if (networking() && NetworkPacketHandler::instance)
    NetworkPacketHandler::instance->internetAccessFlags = InternetAccessFlags::None;

  if (MainBase::instance->ignoresApplicationPause()) {
    // In this mode a pause neither closes the session nor starts the waiting time; it only saves.
    if (paused)
      savePlayerData({.sendToServer = true});
    else
      MainBase::instance->GetCurrentCultureString();
  } else if (paused) {
    // Closes nothing yet. A short interruption keeps its session, and `resume` measures how long
    // it took.
    timeWaitingToCloseSession = engine::Time::now();
  } else {
    resume();
  }
}

void DataHandlerBase::resume() {
  // A pause of exactly `waitingTime` already ends the session. The closing happens only now, after
  // the return, not when the app was left.
  if (_sessionOpen && engine::Time::now() - timeWaitingToCloseSession >= waitingTime) CloseSession(false);
  MainBase::instance->GetCurrentCultureString();
  // Does nothing more if the old session goes on, or if no session has been marked as opened
  // before; the first one is not opened from here.
  if (!_sessionOpenOnce || _sessionOpen) return;
  OpenSession();
  savePlayerData({.asyncSave = true, .sendToServer = true});
  // Lets the client connect at once.
  if (networking() && NetworkClient::instance) NetworkClient::instance->timeSinceLastConnectTry = 1000;
}

void DataHandlerBase::onQuit() {
  // Set before the steps below, so that code they call can already see that the app is ending.
  MainBase::quitting = true;
  if (MainBase::instance) MainBase::instance->menuIsLoading = true;
  if (_sessionOpen) CloseSession(true);
  if (networking() && NetworkClient::instance) NetworkClient::instance->onHold = true;
  // Comes after the session was closed, because closing it still needs the database for the last
  // save.
  if (DatabaseBase* const database = DatabaseBase::_instance) database->OnApplicationQuitExternal();
}

// --- after save data was loaded

std::int32_t DataHandlerBase::initUserData(std::int32_t currentVersion) {
  const std::int32_t target = GetUserDataVersion();
  // Nothing to upgrade; only the text form of the GUID has to be built.
  if (currentVersion == target) {
    LoadUserGuid();
    return currentVersion;
  }
  userDataBase->guidString.clear();
  // The upgrade steps set values that are not changes made by the player, so recording pauses
  // until the version is written.
  userDataBase->recordChanges = false;
  if (currentVersion > target) {
    Log::WriteError(
        "forcing save data version down from " + std::to_string(currentVersion) + " to " + std::to_string(target));
    currentVersion = target;
  }
  // Runs each missing step in order: from 1 to 3 it runs 2 and 3. A negative version counts as 0
  // and starts with step 1. After a forced step down the loop is empty, because it would start at
  // target + 1.
  for (std::int32_t version = std::max(currentVersion, 0) + 1; version <= target; ++version)
    UpdateUserDataToVersion(currentVersion, version);
  userDataBase->setInt(IntValues::Version, target);
  userDataBase->recordChanges = true;
  if (userDataBase->guidString.empty()) LoadUserGuid();
  // After an upgrade this is still the old version, not the target, so the caller can tell that
  // one took place. After a forced step down it is the target.
  return currentVersion;
}

void DataHandlerBase::UpdateUserDataToVersion(std::int32_t /*currentVersion*/, std::int32_t version) {
  if (version == 1) UpdateUserDataToVersion1();
}

void DataHandlerBase::CheckPluginUserIdInitialized() {
  // A first half of 0 means that the player has no id yet. The install date is set together with
  // the id, and only then.
  if (userDataBase->getLong(LongValues::PluginUserId1) == 0) {
    // Puts the new GUID into its stored order and splits the 16 bytes into two numbers.
    // LoadUserGuid joins them in the same order, so the two functions must change together.
    ByteData halves(copyBytes(reordered(engine::newGuid())));
    userDataBase->setLong(LongValues::PluginUserId1, halves.readInt64());
    userDataBase->setLong(LongValues::PluginUserId2, halves.readInt64());
    userDataBase->setInt(IntValues::Time_LastLogin, Tools::getSecondsSinceEpochNow());
    userDataBase->setInt(IntValues::InstallDate, Tools::getSecondsSinceEpoch());
    // Clears the text of the old id, which makes the next line build it from the new halves.
    userDataBase->guidString.clear();
  }
  if (userDataBase->guidString.empty()) LoadUserGuid();
}

void DataHandlerBase::LoadUserGuid() {
  ByteData halves = ByteData::writer(16);
  halves.writeInt64(userDataBase->getLong(LongValues::PluginUserId1));
  halves.writeInt64(userDataBase->getLong(LongValues::PluginUserId2));
  std::array<std::uint8_t, 16> stored;
  std::copy_n(halves.m_data->arr->begin(), stored.size(), stored.begin());

  std::string text = features() && (features()->officeServerTest || features()->lanNetworking) ? "-" : "";
  // Dashes go before bytes 4, 6, 8 and 10, which gives the usual groups of 8, 4, 4, 4 and 12
  // digits. The bytes are put back into written order first.
  for (int position = 0; const std::uint8_t byte : reordered(stored)) {
    if (position == 4 || position == 6 || position == 8 || position == 10) text += '-';
    engine::appendHex(text, byte);
    ++position;
  }
  userDataBase->guidString = text;
}

// --- single values

namespace {

// Includes `end`: from 3 to 5 it sets 3, 4 and 5, also numbers that have no name in the enum. If
// `start` is greater than `end`, it does nothing.
template <class E, class Set> void forEach(E start, E end, Set set) {
  for (auto number = engine::toInt(start); number <= engine::toInt(end); ++number) set(static_cast<E>(number));
}

}  // namespace

void DataHandlerBase::ResetIntValues(IntValues start, IntValues end, std::int32_t value) {
  forEach(start, end, [&](IntValues iv) { userDataBase->setInt(iv, value); });
}
void DataHandlerBase::ResetIntFlag(IntValueFlag start, IntValueFlag end, bool value) {
  forEach(start, end, [&](IntValueFlag flag) { userDataBase->setIntFlag(flag, value); });
}
void DataHandlerBase::ResetStatValues(RUNTIMESTAT start, RUNTIMESTAT end, std::int64_t value) {
  forEach(start, end, [&](RUNTIMESTAT stat) { userDataBase->setStat(stat, value); });
}

// Reads only the player's own setting in the save data and does not ask the system for its
// permission.
bool DataHandlerBase::IsNotificationPersmissionGiven() const {
  return !userDataBase->getIntFlag(IntValueFlag::NotificationsDisabled);
}
