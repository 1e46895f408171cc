#include "game/persistence/database/Database.hpp"

#include "engine/base/Registration.hpp"
#include "engine/time/Routine.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/persistence/database/DamagedFile.hpp"
#include "game/persistence/database/Schema.hpp"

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

// Waits until the job has ended, and for at least one frame: whether a job ends within the frame that queued it depends
// on chance, but the same inputs must give the same frames. The caller must hold the job.
engine::Routine finished(const Quennet::Database::Job* job) {
  do co_await engine::nextFrame;
  while (!job->isDone());
}

}  // namespace

bool Database::openDatabase() {
  if (openOrReplace(db, filepath, wasReplaced)) return true;
  startupError = 1;
  return false;
}

// --- schema

JobArray Database::updateFrom(std::int32_t version) {
  JobArray jobs{begin()};
  for (const SchemaStatement& statement : schema)
    if (statement.version == version + 1) jobs.push_back(makeJob<JobWriteDummy>(statement.text));
  jobs.push_back(commit());
  executeAsync(jobs);
  return jobs;
}

engine::Routine Database::load1() {
  do co_await engine::nextFrame;
  while (!startupDone);

  // Version 0 is a new file. Any other one without a version was damaged, and has been replaced.
  std::int32_t version = 0;
  const auto table =
      makeJob<JobReadString>("SELECT name FROM sqlite_master WHERE type='table' AND name='KeyValDevice';");
  executeAsync(table);
  co_await finished(table.get());
  bool known = table->done == JobDoneBase::Done;
  if (known && table->value == "KeyValDevice") {
    const auto stored = makeJob<JobReadString>("SELECT value FROM KeyValDevice WHERE key='Version';");
    executeAsync(stored);
    co_await finished(stored.get());
    known = stored->done == JobDoneBase::Done;
    version = parseNumber<std::int32_t>(stored->value).value_or(0);
  }

  bool failed = !known;
  while (!failed && version < DatabaseVersion) {
    const JobArray step = updateFrom(version);
    co_await finished(step.back().get());
    failed = step.back()->done != JobDoneBase::Done;
    if (!failed) ++version;
  }
  if (failed) Log::WriteError("updating from version " + std::to_string(version) + " failed ");

  const JobPtr configs = loadClientConfigs(true);
  co_await finished(configs.get());
}

// --- settings and accounts

engine::Routine Database::load2() {
  const auto settings = makeJob<ReadKeyValue>(KeyValue::tableKeyValDevice, 0);
  executeAsync(settings);
  const JobPtr accounts = loadAccounts(true);
  co_await finished(settings.get());
  co_await finished(accounts.get());
  co_await engine::nextFrame;  // `listAccounts` is filled only now

  // Data that could not be read may be intact. So nothing overwrites it, and this run keeps its progress in memory.
  const bool allRead = settings->done == JobDoneBase::Done && accounts->done == JobDoneBase::Done;
  if (!allRead) ShowStorageFailed();
  settingsDevice = std::make_shared<SettingSave>(0, settings->listData);
  if (allRead) {
    JobArray missing = settingsDevice->addMissingKeysToDatabase();
    if (!missing.empty()) executeAsync(std::move(missing));
  }

  const std::optional<std::string> selected = settingsDevice->get(KeyValueDevice::SelectedAccount);
  const auto accountId = parseNumber<std::int64_t>(selected);
  if (!listAccounts.empty()) {
    if (!accountId) Log::WriteError("int parse failed " + selected.value_or(""));
    selectAccount(accountId.value_or(1));
  } else {
    // If a repair could not save the account, its save data is still there, and the server gives a new account.
    const auto account = std::make_shared<AccountData>(0, "player", "", accountId.value_or(1));
    const KeyValuePtr setting = settingsDevice->getInstance(KeyValueDevice::SelectedAccount);
    setting->value = std::to_string(account->accountId);
    MainBase::account = account;
    if (allRead) {
      createAccount(account, true);
      executeAsync(makeJob<UpdateKeyValue>(setting, KeyValue::tableKeyValDevice));
    } else {
      listAccounts.push_back(account);
    }
  }

  co_await engine::until([this] { return allJobsDone(); });
  co_await engine::nextFrame;
}

}  // namespace Quennet::Database
