/*
 * Moves accounts between the Accounts table and the list in memory, with one job for each read or
 * write. A write job shares its AccountData object with the caller, so it stores the values held
 * when it runs. Creating puts the account in the list first and takes over its rowid when the
 * insert is done. An insert that gave no rowid is marked on the account, and the next update then
 * inserts again.
 */
#include "game/persistence/tables/AccountData.hpp"

#include "game/framework/flow/MainBase.hpp"
#include "game/persistence/database/DatabaseBase.hpp"
#include "game/persistence/tables/ProtectedText.hpp"

#include <algorithm>

namespace Quennet::Database {

namespace {

// Swaps only the last part of the path, so "saves/game.db" gives "saves/db.key".
std::filesystem::path keyFileOf(const DatabaseBase& database) {
  return std::filesystem::path(database.filepath).replace_filename("db.key");
}

// The rowid has to be taken over first, because the flag is judged from it: 0 means that no row
// was stored.
void JobDone_CreateAccount(Job& job) {
  takeRowid<CreateAccount>(job);
  AccountData& inserted = *static_cast<CreateAccount&>(job).d;
  inserted.insertFailed = inserted.rowid == 0;
}

JobPtr insertOf(AccountPtr account) {
  const auto job = makeJob<CreateAccount>(std::move(account));
  job->onDone = JobDone_CreateAccount;
  return job;
}

}  // namespace

std::string ReadAccounts::getStatement() { return "SELECT rowid, name, password, accountId FROM Accounts;"; }

void ReadAccounts::_readValues() {
  auto account = std::make_shared<AccountData>();
  account->rowid = readInt64();
  account->name = readString();
  account->password = unprotectText(keyFileOf(*database), readString());
  account->accountId = readInt64();
  listData.push_back(std::move(account));
}

AccountJob::AccountJob(ID id, AccountPtr account) : Job(id, WRITE_ONLY), d(std::move(account)) { returnRowid = -1; }

void AccountJob::_writeValues() {
  const auto password = protectText(keyFileOf(*database), d->password.get());
  // Only nullopt is a failure; an empty password comes back as an empty string. The remaining
  // values are still written, so each placeholder gets one.
  if (!password) errors = 1;  // better not stored at all than in plain text
  writeString(d->name.get());
  writeString(password.value_or(""));
  writeInt64(d->accountId);
}

std::string CreateAccount::getStatement() {
  return "INSERT INTO Accounts (name, password, accountId) VALUES (?, ?, ?);";
}

std::string UpdateAccount::getStatement() {
  return "UPDATE Accounts SET name = ?, password = ?, accountId = ? WHERE rowid = ?;";
}

void UpdateAccount::_writeValues() {
  AccountJob::_writeValues();
  // The rowid belongs to the fourth placeholder, in the WHERE clause, so it must follow the three
  // values of the base class.
  writeRowid(d->rowid);
}

JobPtr DatabaseBase::loadAccounts(bool execute) {
  const auto job = makeJob<ReadAccounts>();
  job->onDone = [this](Job& job) { JobDone_ReadAccounts(job); };
  return queueWhen(execute, job);
}

void DatabaseBase::JobDone_ReadAccounts(Job& job) { listAccounts = static_cast<ReadAccounts&>(job).listData; }

JobPtr DatabaseBase::createAccount(AccountPtr account, bool execute) {
  listAccounts.push_back(account);
  return queueWhen(execute, insertOf(std::move(account)));
}

JobPtr DatabaseBase::updateAccount(AccountPtr account, bool execute) {
  // Clears the mark while testing it, so a failed insert is repeated once per update; if it fails
  // again, the callback sets the mark again. An UPDATE would not help here, as the account has no
  // row yet.
  if (std::exchange(account->insertFailed, false)) return queueWhen(execute, insertOf(std::move(account)));
  return saveAccount(std::move(account), execute);
}

JobPtr DatabaseBase::saveAccount(AccountPtr account, bool execute) {
  return queueWhen(execute, makeJob<UpdateAccount>(std::move(account)));
}

void DatabaseBase::selectAccount(std::int64_t accountId) {
  const auto account = std::find_if(listAccounts.begin(), listAccounts.end(), [accountId](const AccountPtr& account) {
    return account->accountId == accountId;
  });
  // An unknown id selects the first account, so the list must not be empty.
  MainBase::account = account != listAccounts.end() ? *account : listAccounts.front();
}

}  // namespace Quennet::Database
