#pragma once

#include "game/persistence/database/Job.hpp"
#include "game/persistence/database/RowValue.hpp"

namespace Quennet::Database {

// The settings of the device; their names are the keys in the table.
ENUM(KeyValueDevice, std::int32_t, None, Version, SelectedAccount, Lang, GhostDataSeedVersion, COUNT)
// The settings of an account. This game has none.
ENUM(KeyValueUser, std::int32_t, None, COUNT)

// One stored setting.
class KeyValue {
public:
  static constexpr std::string_view tableKeyValDevice = "KeyValDevice";
  static constexpr std::string_view tableKeyValUser = "KeyValUser";

  RowValue<std::int64_t> rowid = 0;  // 0 until the row is stored
  std::string key;                   // never changes once the row is shared
  RowValue<std::optional<std::string>> value;
  bool _changed = false;  // since the last `saveChanged`
};
using KeyValuePtr = std::shared_ptr<KeyValue>;

// Holds the settings of one table in memory. Main thread only. KeyValueDevice numbers the slots. Access to a slot that
// does not exist is logged.
class SettingSave {
public:
  // `userID` 0 stands for the settings of the device.
  SettingSave(std::int64_t userID, const std::vector<KeyValuePtr>& rows);

  std::optional<std::string> get(std::int32_t slot) const;
  std::optional<std::string> get(KeyValueDevice slot) const { return get(engine::toInt(slot)); }
  KeyValuePtr getInstance(std::int32_t slot) const;
  KeyValuePtr getInstance(KeyValueDevice slot) const { return getInstance(engine::toInt(slot)); }
  void set(std::int32_t slot, std::string text);
  void set(KeyValueDevice slot, std::string text) { set(engine::toInt(slot), std::move(text)); }

  std::int32_t numChanged() const;
  // Return the jobs that store the changed settings; the caller must queue them. The first function returns a
  // transaction, and if that fails, the settings count as changed again. The second appends the jobs to `listOut`.
  JobArray saveChanged();
  void saveChanged(JobArray& listOut);
  // Returns a transaction that inserts a row for each slot without one. Empty if no row is missing.
  JobArray addMissingKeysToDatabase();

  const std::int64_t userID;
  const std::int32_t max;

private:
  bool inRange(std::int32_t slot, std::string_view caller) const;
  std::vector<KeyValuePtr> values;
};

class ReadKeyValue : public Job {
public:
  ReadKeyValue(std::string_view table, std::int64_t accountId);
  const std::string statement;
  const std::int64_t accountId;
  std::vector<KeyValuePtr> listData;
  std::string getStatement() override { return statement; }

protected:
  void _readValues() override;
  void _writeValues() override {}
};

// Inserts the row with an empty value.
class CreateKeyValue : public Job {
public:
  CreateKeyValue(KeyValuePtr row, std::int64_t accountId);
  const KeyValuePtr d;
  const std::int64_t accountId;
  const std::string statement;
  std::string getStatement() override { return statement; }

protected:
  void _readValues() override {}
  void _writeValues() override {}
};

// Writes the values that the row has when the job runs.
class UpdateKeyValue : public Job {
public:
  UpdateKeyValue(KeyValuePtr row, std::string_view table);
  const KeyValuePtr d;
  const std::string statement;
  std::string getStatement() override { return statement; }

protected:
  void _readValues() override {}
  void _writeValues() override;
};

}  // namespace Quennet::Database
