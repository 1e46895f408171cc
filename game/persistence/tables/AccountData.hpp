#pragma once

#include "game/persistence/database/Job.hpp"
#include "game/persistence/database/RowValue.hpp"

namespace Quennet::Database {

// An account on the server. The password is plain text in memory and encrypted in the file.
class AccountData {
public:
  AccountData() = default;
  AccountData(std::int64_t rowid, std::string name, std::string password, std::int64_t accountId)
      : rowid(rowid),
        name(std::move(name)),
        password(std::move(password)),
        accountId(accountId) {}

  RowValue<std::int64_t> rowid = 0;  // 0 until the row is stored
  RowValue<std::string> name;
  RowValue<std::string> password;
  RowValue<std::int64_t> accountId = 0;
  bool insertFailed = false;  // main thread only
};
using AccountPtr = std::shared_ptr<AccountData>;

class ReadAccounts : public Job {
public:
  ReadAccounts() : Job(ID::ReadAccounts, READ) {}
  std::vector<AccountPtr> listData;
  std::string getStatement() override;

protected:
  void _readValues() override;
  void _writeValues() override {}
};

// Writes the values that the account has when the job runs.
class AccountJob : public Job {
public:
  const AccountPtr d;

protected:
  AccountJob(ID id, AccountPtr account);
  void _readValues() override {}
  void _writeValues() override;
};

class CreateAccount : public AccountJob {
public:
  explicit CreateAccount(AccountPtr account) : AccountJob(ID::CreateAccount, std::move(account)) {}
  std::string getStatement() override;
};

class UpdateAccount : public AccountJob {
public:
  explicit UpdateAccount(AccountPtr account) : AccountJob(ID::UpdateAccount, std::move(account)) {}
  std::string getStatement() override;

protected:
  void _writeValues() override;
};

}  // namespace Quennet::Database

using Quennet::Database::AccountData;
