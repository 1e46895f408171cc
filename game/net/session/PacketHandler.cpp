/*
 * Joins the session with the server to the rest of the game. What arrives is mostly kept as
 * waiting state, and `onFrame` acts on it once the game is ready: runs wait in `ghostPacks`, save
 * data in `events`, configurations behind `needToApplyClientConfigs` and the update notice behind
 * `updateNoticeWaits`. Runs are parsed on the receiving thread and cross to the frame only through
 * `ghostPacks`. Applying the configurations for the first time also starts the download of runs,
 * unless a flag in them disables it.
 */
#include "game/net/session/PacketHandler.hpp"

#include "engine/base/Log.hpp"
#include "engine/base/Registration.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/config/Settings.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/Loading.hpp"
#include "game/framework/flow/Main.hpp"
#include "game/framework/resources/ResLoad.hpp"
#include "game/level/LevelController.hpp"
#include "game/meta/screens/home/Teacher.hpp"
#include "game/net/connection/NetworkClient.hpp"
#include "game/net/discovery/GatewayList.hpp"
#include "game/net/packets/OtherGamesPackets.hpp"
#include "game/net/packets/SessionPackets.hpp"
#include "game/net/session/CountryCodes.hpp"
#include "game/opponents/ghosts/GhostPool.hpp"
#include "game/persistence/database/DatabaseBase.hpp"
#include "game/persistence/save/DataHandlerBase.hpp"
#include "game/persistence/tables/GhostData.hpp"
#include "game/ui/menus/PopupType.hpp"
#include "game/ui/screens/GUIPanels.hpp"
#include "game/ui/text/Loc.hpp"
#include "game/ui/text/LocalizationUIElement.hpp"
#include "game/ui/text/TextIds.hpp"
#include "game/util/Tools.hpp"
#include "game/util/bytes/Base64.hpp"

COMPONENT(PacketHandler, NetworkPacketHandler);

namespace {

using Network::ClientConfigs;
using Network::Packet;
using Network::PacketID;

std::string versionAndId(const ClientConfig& row) {
  return std::to_string(row.version.get()) + " id " + std::to_string(row.id.get());
}

// A withdrawn row (id or version below 1) clears the overrides, and so does a row of the known
// version without data. A row with any other version leaves the present texts as they are and is
// only logged.
void applyTranslations(const ClientConfig& row, const Bytes& data) {
  const bool withdrawn = row.id.get() < 1 || row.version.get() < 1;
  const bool known = row.version == ClientConfig::translationsVersion;
  if (withdrawn || known) {
    Loc::instance->setLangOverridesText(withdrawn || !data ? "" : std::string(data->begin(), data->end()));
    Loc::instance->loadLangOverrides();
    LocalizationUIElement::refreshAll();
  }
  if (withdrawn || !known) Log::WriteError("Translations not applied. version " + versionAndId(row));
}

// Accepts only version 1 with a valid id; for anything else the present values stay. The position
// in the data is the index of the value.
void applyIntValues(const ClientConfig& row, const Bytes& bytes) {
  if (row.id.get() < 1 || row.version.get() != 1) return;
  ByteData data(bytes);
  ClientConfigIntValues& values = Main::instance->ccIntValues;
  // Each value takes 4 bytes and the division rounds down: 10 bytes give 2 values, and the last 2
  // bytes are ignored.
  values.ensureCapacity(data.len / 4);
  for (std::int32_t index = 0; index < data.len / 4; ++index) values.setInt(index, data.readInt32());
}

// A race must keep the tuning with which it began.
bool mayApplyConfigs() {
  // `officeServerTest` lifts only the condition on the state. The session must have been opened
  // once in any case.
  const GAMESTATE state = MainBase::instance->gameState();
  return DataHandlerBase::_instance->_sessionOpenOnce &&
         (state == GAMESTATE::DatabaseLoad || state == GAMESTATE::Init || state == GAMESTATE::MainMenu ||
             SettingsBase::_instance->featuresAssetBase->officeServerTest);
}

// Returns true once the menu is fully open. While it opens, it closes all screens, and would close a popup, too.
bool menuStands() {
  return MainBase::instance->gameState() == GAMESTATE::MainMenu && !MainBase::instance->menuIsLoading &&
         !LoadingBase::_instance;
}

void showUpdateNotice() {
  // Read only when the notice is shown. `onFrame` gets here only if no configurations are waiting,
  // so received ones have had their turn before the flag counts.
  const bool forced = ResLoad::instance->GeneralConfigs->CheckFlag(GeneralConfigsAsset::BOOLEANFLAGS::ForcedUpdate);
  GUIPanels::instance->ShowGUIPopupAsync(PopupType::UpdateAvailable,
      Loc::getString(Loc::ID::txt_update_is_available),
      Loc::getString(Loc::ID::txt_a_new_version_of_the_game_is_available),
      {},
      {},
      forced);
}

// Stores a run unless the race already has enough of them. The job `stored`, which runs first, counts them in the
// database. The counts in memory are no use here: the next pack may arrive before the last one is stored.
class StoreDownloadedRun final : public Quennet::Database::CreateGhostData {
public:
  StoreDownloadedRun(std::shared_ptr<const Quennet::Database::GhostData> run,
      std::shared_ptr<const Quennet::Database::CountGhostData> stored)
      : CreateGhostData(std::move(run)),
        stored(std::move(stored)) {}

protected:
  // The total is read here and not in the constructor, because `stored` has not run yet when the
  // jobs are built. All runs of a pack share this one count, so they are judged alike.
  bool isOutdated() override { return stored->total() >= GhostPack::mostRuns; }

private:
  // Shared, so that the finished count lives as long as a job that still has to read it.
  const std::shared_ptr<const Quennet::Database::CountGhostData> stored;
};

}  // namespace

void PacketHandler::onCreate() {
  NetworkPacketHandler::onCreate();
  instance = this;
  // Only keeps the packet. `onFrame` applies it later through `applySaveData`.
  packetInfo(PacketID::SaveDataOlvex).handlerBefore = [this](const Packet& packet) {
    receiveSaveData(packet.as<PacketSaveDataOlvex>());
  };
  packetInfo(PacketID::Version).handlerAfter = [this](const Packet&) { startupDebug_firstPacketReceived = true; };
  packetInfo(PacketID::InfoValue).handlerAfter = [this](const Packet& packet) {
    if (packet.as<Network::PacketInfoValue>().infoType == Network::InfoType::GeoIPLookup) noteCountry();
  };
  // Nothing is left to do for these here. The runs in a SharedData packet have already been taken
  // on the receiving thread by `HandlePacketThreaded_SharedData`.
  for (const PacketID expected : {PacketID::ClaimPromoCode, PacketID::SharedData})
    packetInfo(expected).handlerAfter = [](const Packet&) {};
}

void PacketHandler::onStart() {
  _start();
  // Seeded before the search for a server begins, so the generator is ready when the first pack of
  // runs arrives.
  threadRandomGenerator = engine::MersenneTwister(MainBase::instance->randomSessionNumber);
  // With any value but 2, no connection is attempted: the error is logged and the game quits.
  if (NetworkClient::GeneralAssets_NetworkClientChanges_2 == 2) return startCheckingLoadBalancer();
  engine::logError("pull general assets");
  MainBase::quit();
}

void PacketHandler::onFrame() {
  _update();
  // `takeAll` hands over what the receiving thread has queued, so the database jobs are built
  // here, outside that thread.
  for (const GhostPack& pack : ghostPacks.takeAll()) AddGhostsFromSharedDataToDatabase(pack);
  // Waiting configurations hold back the update notice, even while they may not be applied yet. If
  // both wait, the notice comes in a later frame at the earliest.
  if (needToApplyClientConfigs) {
    if (mayApplyConfigs()) ApplyAllClientConfigsNow();
  } else if (updateNoticeWaits && menuStands() && !Teacher::IsHoldingInput()) {
    // Lowered first, so that one request shows one popup. A later `UpdateRequired` message raises
    // it again.
    updateNoticeWaits = false;
    showUpdateNotice();
  }
  if (events.unhandledSaveData) applySaveData();
}

// --- the connection

bool PacketHandler::isNetworkingEnabled() const { return SettingsBase::_instance->featuresAssetBase->networking; }

std::int64_t PacketHandler::getProjectUniqueId() const {
  return SettingsBase::_instance->generalAssetsSettings->network.projectId;
}

void PacketHandler::handleMessages(const std::vector<Network::Message>& messages) {
  for (const Network::Message& message : messages) {
    // Uses `|=` so that a later message of another type does not clear a flag that is already set.
    updateNoticeWaits |= message.myType == Network::MessageType::UpdateRequired;
    startupDebug_handshakeStarted |= message.myType == Network::MessageType::ConnectOkStartHandshake;
  }
}

// Ends the running check and the old connection before the new search starts, so that the two do
// not overlap.
void PacketHandler::findAnotherServer() {
  NetworkClient::instance->stopCheckingNetwork();
  disconnect();
  startCheckingLoadBalancer();
}

// Another gateway may be open. If that one is in maintenance, too, all are, and asking again without a pause would only
// add load. It makes no difference whether a server accepted the login first.
void PacketHandler::serverInMaintenanceMode(const Network::PacketLoginClient&) {
  constexpr double secondsOfOneMaintenance = 60;
  const double now = engine::Time::unscaledTime();
  // `std::exchange` returns the previous time while storing the new one. The first announcement is
  // compared with minus infinity, so it causes no pause. After announcements at 100 s and 130 s
  // the difference is 30, and a pause follows; one at 200 s is 70 s later and causes none.
  pausesBeforeConnecting = now - std::exchange(lastMaintenance, now) < secondsOfOneMaintenance;
  findAnotherServer();
}

bool PacketHandler::closeConnectionAfterPing() {
  const auto finished = [this](std::int64_t ticks) { handlePingFinished_closeConnection(ticks); };
  // The special ticks value marks this ping as the one that closes the connection. Its answer
  // shows that the server has got as far as the packets sent before it.
  waitingForPingCloseConnection = sendPing(Network::PacketPing::PingTicks_closeConnection, finished, false);
  return waitingForPingCloseConnection;
}

void PacketHandler::handlePingFinished_closeConnection(std::int64_t ticks) {
  // An answer that arrives after `reset` has cleared the flag must not close the connection that
  // is in use by then.
  if (!waitingForPingCloseConnection) return;
  // The answer to a different ping is only logged, and the wait goes on.
  if (ticks != Network::PacketPing::PingTicks_closeConnection)
    return Log::WriteError("wrong ticks received " + std::to_string(ticks));
  waitingForPingCloseConnection = false;
  findAnotherServer();
}

void PacketHandler::reset() {
  _reset();
  waitingForPingCloseConnection = false;
}

// Tests the latest step first, because flags of earlier steps stay set. The two startup flags are
// never cleared, so once a first packet was noted the result stays at 7 or above, even after a
// reconnect. The value 6 is not used.
std::int32_t PacketHandler::connectingToServerProgress() const {
  if (clientConfigsReceived) return 10;
  if (clientConfigsRequested) return 9;
  if (saveReceived) return 8;
  if (startupDebug_firstPacketReceived) return 7;
  if (startupDebug_handshakeStarted) return 5;
  if (!gatewayList || !gatewayList->hasResolved()) return 1;
  // With a connection, 2 means that addresses are still being resolved and 3 that this is done.
  // Without one, 4 needs both a list and a running network check.
  if (gatewayList->connection()) return gatewayList->isResolving() ? 2 : 3;
  return gatewayList->hasList() && NetworkClient::instance->checkingNetworkStatus ? 4 : 2;
}

// --- sending

bool PacketHandler::SendPacket_SharedData(const PacketSharedData& packet, bool flush) {
  // Remembered only if sending is possible, so a packet that is lost does not replace the last
  // one.
  if (canSendPackets()) lastPacketSharedData = packet;
  return send(packet, flush);
}

bool PacketHandler::sendPacket_SaveChanges(const Network::PacketSaveChange& packet, bool flush) {
  return send(packet, flush);
}
bool PacketHandler::sendPacket_GetBossDifficulty(const Network::PacketGetBossDifficulty& packet, bool flush) {
  return send(packet, flush);
}
bool PacketHandler::sendPacket_BossPassed(const Network::PacketBossPassed& packet, bool flush) {
  return send(packet, flush);
}
bool PacketHandler::sendPacket_SaveDataItems(const Network::PacketSaveDataItems& packet, bool flush) {
  return send(packet, flush);
}

// --- the account and its save data

std::int64_t PacketHandler::getMainAccountId() const { return MainBase::account->accountId; }
std::string PacketHandler::getMainAccountPass() const { return MainBase::account->password; }

void PacketHandler::registerOk(const std::string& password) {
  events.changeAccount(userId, userNick, password);
  // `Loading` exists only for part of the run, so a registration outside of it is stored but not
  // noted there.
  if (Loading::instance) Loading::instance->newAccountCreated = true;
}

void PacketHandler::loginOk(const Network::PacketLoginClient&) { AddInternetAccessFlags(InternetAccessFlags::Login); }

void PacketHandler::loginFailed_wrongPass(const Network::PacketLoginClient&) {
  constexpr std::int64_t notRegistered = 1;
  // Stores id 1 and an empty password in place of the refused login, but keeps the player's name.
  events.changeAccount(notRegistered, MainBase::account->name, "");
}

void PacketHandler::receiveSaveData(const PacketSaveDataOlvex& packet) {
  // Without a valid user the packet is dropped before `saveReceived` is set, so the progress does
  // not move on and the login timeout keeps running.
  if (userId < VALID_USERID) return Log::WriteError("not logged in. Cannot receive saveData");
  saveReceived = true;
  ticksSaveDataReceived = Tools::getTicks();
  customTimeoutList.clearCustomTimeout(Network::CustomTimeout::Reason::TryLogin);
  events.handlePacket_SaveData(packet);
}

void PacketHandler::applySaveData() {
  UserDataBase& userData = *MainBase::UserDataInstance();
  const bool changed = events.applyPacketSaveData(userData);
  // Marks the save as changed, so that the server of a new account gets it in any case.
  if (registeredNow) userData.countGeneration();
  // Once the session is open, the settings are told in any case, with `changed` saying whether the
  // save was replaced. Before that, only a replaced save matters, and the loading code learns of
  // it through `saveChanged`.
  if (DataHandlerBase::_instance->_sessionOpenOnce)
    SettingsBase::_instance->saveDataLoaded(false, changed);
  else if (changed && LoadingBase::_instance)
    LoadingBase::_instance->saveChanged = true;
}

// --- the country

void PacketHandler::noteCountry() {
  // Must come first, because the first seen country below is taken from `isoCountryCode`.
  if (const std::string& forced = Settings::instance->features()->forceIsoCountryCode; !forced.empty())
    isoCountryCode = forced;
  UserDataBase& userData = *MainBase::UserDataInstance();
  // 0 means that no country was stored yet. The value is written only then: a player first seen in
  // DE who later connects from FR has `isoCountryCode` FR, but `firstSeenIsoCountryCode` stays DE.
  if (userData.getInt(IntValues::FirstSeenCountryCode) == 0) {
    userData.setInt(IntValues::FirstSeenCountryCode, Network::PackCountryCodeToInt(isoCountryCode));
    if (!userData.getIntFlag(IntValueFlag::Attribution_ConversionDataReceived))
      userData.setIntFlag(IntValueFlag::FirstSeenCountrySetBeforeFirstAnalyticsFlush, true);
  }
  firstSeenIsoCountryCode = Network::UnpackIntCountryCode(userData.getInt(IntValues::FirstSeenCountryCode));
}

PacketHandler::LateInitBool PacketHandler::IsUserFromCountry(std::string_view countryCode) const {
  // Until the country is known, the answer is neither yes nor no, so callers must not treat
  // `DonKnowYet` as `False`. The comparison is exact: "cn" does not match "CN".
  if (isoCountryCode.empty()) return LateInitBool::DonKnowYet;
  return isoCountryCode == countryCode ? LateInitBool::True : LateInitBool::False;
}

// --- configurations

std::string PacketHandler::clientConfigTypeToString(ClientConfigs type) const { return engine::nameOf(type); }

void PacketHandler::_applyClientConfig(const ClientConfig& row) {
  const std::string name = row.name;
  const Bytes data = fromBase64(row.data.get());
  // The row's name must match the name of an enumerator. An unknown name becomes `None` and ends
  // in the logged default case.
  switch (engine::parse<ClientConfigs>(name).value_or(ClientConfigs::None)) {
    case ClientConfigs::GeneralConfigs: return ResLoad::instance->OverrideAsset(name, row.version.get(), data);
    case ClientConfigs::Translations: return applyTranslations(row, data);
    case ClientConfigs::IntValues: return applyIntValues(row, data);
    default: return Log::WriteError("unhandled ClientConfig " + name + " ver " + versionAndId(row));
  }
}

void PacketHandler::ApplyAllClientConfigs() {
  NetworkPacketHandler::ApplyAllClientConfigs();
  // Comes after the rows, so that the tests work on assets which the rows may have overridden.
  ResLoad::instance->ApplyAbTests();
}

void PacketHandler::ClientConfigsApplied() {
  // Only the first call gets past this line. If the download is disabled at that time, later
  // configurations do not start it.
  if (std::exchange(ghostDatasChecked, true)) return;
  if (!ResLoad::instance->GeneralConfigs->CheckFlag2(GeneralConfigsAsset::BOOLEANFLAGS2::DisableGhostDataDownload))
    DownloadGhostDatasNow({});
}

// --- the runs of others

void PacketHandler::DownloadGhostDatasNow(std::vector<Network::LocationIdRaceId> raceIdsToCheck) {
  // Raised before the routine starts, so a second call returns at once. Its list of races is
  // dropped, not queued.
  if (std::exchange(ghostDataDownloadOngoing, true)) return;
  startRoutine(GhostPool::CheckAndDownloadGhostDatasFromServer(this, std::move(raceIdsToCheck)));
}

bool PacketHandler::HandlePacket_threaded(Network::Connection& connection, const Packet& packet) {
  if (packet.m_id == PacketID::SharedData) return HandlePacketThreaded_SharedData(packet.as<PacketSharedData>());
  return NetworkPacketHandler::HandlePacket_threaded(connection, packet);
}

// Runs on the receiving thread, because checking some hundred runs takes longer than a frame.
bool PacketHandler::HandlePacketThreaded_SharedData(const PacketSharedData& packet) {
  if (!packet.isGhostPack()) return false;
  if (packet._data->empty()) return true;
  // Touches no game state: a parsed pack goes into the inbox for `onFrame`. A pack that cannot be
  // parsed or holds no runs still returns true, but queues nothing.
  if (auto pack = GhostPack::ParseGhostsFromSharedDataPacket(packet); pack && !pack->runs.empty())
    ghostPacks.add(std::move(*pack));
  return true;
}

// Queues one batch that counts and then stores the runs, and after it a second count that updates
// the race in memory. A pack for an unknown race is dropped.
void PacketHandler::AddGhostsFromSharedDataToDatabase(const GhostPack& pack) {
  namespace Db = Quennet::Database;
  if (!GhostPool::findRace(pack.race)) return;
  const auto stored = GhostPool::makeCountJob(pack.race);
  // The order matters: the count must be finished before the first run asks for it, and all runs
  // lie between begin and commit.
  Db::JobArray jobs = {DatabaseBase::begin(), stored};
  for (const auto& run : pack.runs) {
    // 0 stands for a run without an id. It gets a random one before its job is made.
    if (run->runId == 0) run->runId = LevelController::GetRandomRunId(threadRandomGenerator);
    jobs.push_back(Db::makeJob<StoreDownloadedRun>(run, stored));
  }
  jobs.push_back(DatabaseBase::commit());
  DatabaseBase& database = *DatabaseBase::_instance.load();
  database.executeAsync(std::move(jobs));

  // The first count is older than the inserts, so a new one is queued behind the commit to include
  // them.
  const auto count = GhostPool::makeCountJob(pack.race);
  // Runs when the job is done, which may be much later. It therefore holds a `Ref` that can turn
  // out empty, and looks the race up again instead of keeping a pointer to it.
  count->onDone = [self = engine::Ref(this), ids = pack.race, timestamp = pack.timestamp](Db::Job& job) {
    RacesAsset::Race* const race = GhostPool::findRace(ids);
    if (!self || !race || job.failed()) return;
    const std::int32_t before = race->nonSeedDataGhostCount;
    GhostPool::noteCount(*race, static_cast<Db::CountGhostData&>(job));
    race->largestTimestamp = timestamp;
    // Adds only what the race gained, not the size of the pack: from 12 to 20 runs adds 8, and a
    // race that was already full adds 0.
    self->ghostsDownloadedCount += race->nonSeedDataGhostCount - before;
  };
  database.executeAsync(count);
}
