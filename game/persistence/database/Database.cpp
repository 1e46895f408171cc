#include "game/persistence/database/Database.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/persistence/database/DamagedFile.hpp"

#include <charconv>

namespace Quennet::Database {

COMPONENT(Database, DatabaseBase);

namespace {

template <class Number> std::optional<Number> parseNumber(const std::optional<std::string>& text) {
  Number number;
  if (!text) return std::nullopt;
  const auto [end, error] = std::from_chars(text->data(), text->data() + text->size(), number);
  return error == std::errc() && end == text->data() + text->size() ? std::optional(number) : std::nullopt;
}

// To be awaited by who holds the job.
template <class T> auto finished(const std::shared_ptr<T>& job) {
  return engine::until([waiting = job.get()] { return waiting->isDone(); });
}

JobArray transaction(std::initializer_list<const char*> statements) {
  JobArray jobs{DatabaseBase::begin()};
  for (const char* const statement : statements) jobs.push_back(makeJob<JobWriteDummy>(statement));
  jobs.push_back(DatabaseBase::commit());
  return jobs;
}

}  // namespace

bool Database::openDatabase() {
  if (openOrReplace(db, filepath)) return true;
  startupError = 1;
  return false;
}

// --- schema

// From nothing: whatever stood in the file goes.
JobArray Database::updateToVersion1(std::int32_t& version) {
  version = 1;
  JobArray jobs = transaction({"CREATE TABLE KeyValDevice (key TEXT, value TEXT);",
      "INSERT INTO KeyValDevice (key, value) VALUES('Version', '1');",
      "INSERT INTO KeyValDevice (key, value) VALUES('SelectedAccount', '1');",
      "CREATE TABLE Accounts (name TEXT, password TEXT, accountId BIGINT);",
      "CREATE TABLE ClientConfig(version INT, id INT, name TEXT, data TEXT);",
      "CREATE TABLE KeyValUser (accountId BIGINT, key TEXT, value TEXT);",
      "CREATE TABLE SaveData (accountId BIGINT, version INT, timestamp INT, generationCount INT, rawData BLOB, "
      "hash BLOB, PRIMARY KEY(accountId));"});
  jobs.insert(jobs.begin() + 1, makeJob<DestroyAllTables>(false));
  executeAsync(jobs);
  return jobs;
}

JobArray Database::UpdateToVersion2(std::int32_t& version) {
  version = 2;
  JobArray jobs = transaction({"CREATE TABLE UploadToServer (dataType INT, rawData BLOB, extraText TEXT);",
      "CREATE TABLE GhostData (multiplayerVersion INT, arenaId INT, qualifierId INT, spot INT, timestamp INT, "
      "score INT, distance INT, characterId INT, runId BIGINT, rawData BLOB);",
      "CREATE INDEX idx_GhostData_arenaId_spot ON GhostData (arenaId, spot);",
      "UPDATE KeyValDevice SET value = '2' WHERE key = 'Version';"});
  executeAsync(jobs);
  return jobs;
}

JobArray Database::UpdateToVersion3(std::int32_t& version) {
  version = 3;
  JobArray jobs = transaction({"DELETE FROM GhostData;",
      "CREATE UNIQUE INDEX idx_GhostData_runId ON GhostData (runId);",
      "UPDATE KeyValDevice SET value = '3' WHERE key = 'Version';"});
  executeAsync(jobs);
  return jobs;
}

engine::Routine Database::load1() {
  co_await engine::until([this] { return startupDone.load(); });

  // Version 0 rebuilds the file from nothing, so a failed read must never lead there.
  std::int32_t version = 0;
  const auto table =
      makeJob<JobReadString>("SELECT name FROM sqlite_master WHERE type='table' AND name='KeyValDevice';");
  executeAsync(table);
  co_await finished(table);
  bool known = table->done == JobDoneBase::Done;
  if (known && table->value == "KeyValDevice") {
    const auto stored = makeJob<JobReadString>("SELECT value FROM KeyValDevice WHERE key='Version';");
    executeAsync(stored);
    co_await finished(stored);
    known = stored->done == JobDoneBase::Done;
    version = std::max(0, parseNumber<std::int32_t>(stored->value).value_or(0));
  }

  bool failed = !known;
  while (!failed && version < DatabaseVersion) {
    std::int32_t reached = 0;
    const JobArray step = version == 0   ? updateToVersion1(reached)
                          : version == 1 ? UpdateToVersion2(reached)
                                         : UpdateToVersion3(reached);
    co_await finished(step.back());
    failed = step.back()->done != JobDoneBase::Done;
    if (!failed) version = reached;
  }
  if (failed) Log::WriteError("updating from version " + std::to_string(version) + " failed ");

  const JobPtr configs = loadClientConfigs(true);
  co_await finished(configs);
}

// --- settings and accounts

engine::Routine Database::load2() {
  const auto settings = makeJob<ReadKeyValue>(KeyValue::tableKeyValDevice, 0);
  executeAsync(settings);
  const JobPtr accounts = loadAccounts(true);
  co_await finished(settings);
  co_await finished(accounts);
  co_await engine::nextFrame;  // now listAccounts is filled

  // What could not be read may well be there: then nothing is written over it, and this run plays from memory.
  const bool allRead = settings->done == JobDoneBase::Done && accounts->done == JobDoneBase::Done;
  settingsDevice = std::make_shared<SettingSave>(0, settings->listData);
  if (allRead) {
    JobArray missing = settingsDevice->addMissingKeysToDatabase();
    if (!missing.empty()) executeAsync(std::move(missing));
  }

  if (!listAccounts.empty()) {
    const std::optional<std::string> selected = settingsDevice->get(KeyValueDevice::SelectedAccount);
    const auto accountId = parseNumber<std::int64_t>(selected);
    if (!accountId) Log::WriteError("int parse failed " + selected.value_or(""));
    selectAccount(accountId.value_or(1));
  } else {
    const auto account = std::make_shared<AccountData>(0, "player", "", 1);
    const KeyValuePtr selected = settingsDevice->getInstance(KeyValueDevice::SelectedAccount);
    selected->value = std::to_string(account->accountId);
    MainBase::account = account;
    if (allRead) {
      createAccount(account, true);
      executeAsync(makeJob<UpdateKeyValue>(selected, KeyValue::tableKeyValDevice));
    } else {
      listAccounts.push_back(account);
    }
  }

  co_await engine::until([this] { return allJobsDone(); });
  co_await engine::nextFrame;
}

}  // namespace Quennet::Database
