/*
 * Keeps the settings of the device or of one account in memory and builds the database jobs that
 * read, insert and update their rows. Rows loaded by ReadKeyValue go into the SettingSave
 * constructor, which gives each slot from 1 up one shared KeyValue. `set` only edits and flags
 * that object; `saveChanged` turns the flags into UpdateKeyValue jobs. An update finds its row by
 * rowid, so a new setting first needs the insert from `addMissingKeysToDatabase`.
 */
#include "game/persistence/tables/SettingSave.hpp"

#include "game/framework/core/Log.hpp"
#include "game/persistence/database/DatabaseBase.hpp"

#include <algorithm>

namespace Quennet::Database {

namespace {

std::string slotName(std::int64_t userID, std::int32_t slot) {
  return userID != 0 ? engine::nameOf(static_cast<KeyValueUser>(slot))
                     : engine::nameOf(static_cast<KeyValueDevice>(slot));
}

std::string_view tableOf(std::int64_t userID) {
  return userID != 0 ? KeyValue::tableKeyValUser : KeyValue::tableKeyValDevice;
}

}  // namespace

// Rows are matched by key, so their order does not matter, and the first of two equal keys wins. A
// matched row is shared with the caller, not copied. For the device `max` is 5: slots 1 to 4 are
// filled and slot 0 stays null, which `numChanged` has to check.
SettingSave::SettingSave(std::int64_t userID, const std::vector<KeyValuePtr>& rows)
    : userID(userID),
      max(userID != 0 ? engine::toInt(KeyValueUser::COUNT) : engine::toInt(KeyValueDevice::COUNT)),
      values(max) {
  for (std::int32_t slot = 1; slot < max; ++slot) {
    const std::string key = slotName(userID, slot);
    const auto row = std::find_if(rows.begin(), rows.end(), [&key](const KeyValuePtr& row) { return row->key == key; });
    values[slot] = row != rows.end() ? *row : std::make_shared<KeyValue>();
    values[slot]->key = key;
  }
}

bool SettingSave::inRange(std::int32_t slot, std::string_view caller) const {
  if (slot >= 1 && slot < max) return true;
  std::string message("SettingSave ");
  message.append(caller).append(" oob ").append(std::to_string(slot)).append(" max ").append(std::to_string(max));
  Log::WriteError(message);
  return false;
}

std::optional<std::string> SettingSave::get(std::int32_t slot) const {
  return inRange(slot, "get") ? values[slot]->value.get() : std::nullopt;
}

KeyValuePtr SettingSave::getInstance(std::int32_t slot) const {
  return inRange(slot, "getInstance") ? values[slot] : nullptr;
}

void SettingSave::set(std::int32_t slot, std::string text) {
  if (!inRange(slot, "set")) return;
  KeyValue& row = *values[slot];
  if (row.value == text) return;
  row.value = std::move(text);
  row._changed = true;
}

std::int32_t SettingSave::numChanged() const {
  const auto isChanged = [](const KeyValuePtr& row) { return row && row->_changed; };
  return static_cast<std::int32_t>(std::count_if(values.begin(), values.end(), isChanged));
}

void SettingSave::saveChanged(JobArray& listOut) {
  // The flag is cleared when the job is built, not when it has run. A later `set` flags the row
  // again, so it gets another update.
  for (std::int32_t slot = 1; slot < max; ++slot)
    if (std::exchange(values[slot]->_changed, false))
      listOut.push_back(makeJob<UpdateKeyValue>(values[slot], tableOf(userID)));
}

JobArray SettingSave::saveChanged() {
  JobArray jobs{DatabaseBase::begin()};
  saveChanged(jobs);
  // The handler casts each entry to UpdateKeyValue, so the begin and commit jobs must stay out of
  // this list. Two changed settings give four jobs but two updates.
  const JobArray updates(jobs.begin() + 1, jobs.end());
  jobs.push_back(DatabaseBase::commit());
  jobs.back()->onDone = [updates](const Job& last) {
    if (last.done == JobDoneBase::Done) return;
    for (const JobPtr& update : updates) {
      KeyValue& row = *static_cast<UpdateKeyValue&>(*update).d;
      row._changed = row.rowid != 0;  // without a row it would always fail
    }
  };
  return jobs;
}

JobArray SettingSave::addMissingKeysToDatabase() {
  JobArray jobs;
  for (std::int32_t slot = 1; slot < max; ++slot) {
    const KeyValuePtr& row = values[slot];
    if (row->rowid != 0) continue;
    // The transaction is opened at the first missing row, so the list stays empty if there is
    // none.
    if (jobs.empty()) jobs.push_back(DatabaseBase::begin());
    // Bypasses `set`, because the insert itself stores an empty text and needs no update after it.
    if (!row->value.get()) row->value = std::string();
    const auto job = makeJob<CreateKeyValue>(row, userID);
    job->onDone = takeRowid<CreateKeyValue>;
    jobs.push_back(job);
  }
  if (!jobs.empty()) jobs.push_back(DatabaseBase::commit());
  return jobs;
}

ReadKeyValue::ReadKeyValue(std::string_view table, std::int64_t accountId)
    : Job(ID::ReadKeyValue, READ),
      statement("SELECT rowid, key, value FROM " + std::string(table) +
                (accountId != 0 ? " WHERE accountId = " + std::to_string(accountId) : "") + ";"),
      accountId(accountId) {}

void ReadKeyValue::_readValues() {
  auto row = std::make_shared<KeyValue>();
  row->rowid = readInt64();
  row->key = readString();
  row->value = readString();
  listData.push_back(std::move(row));
}

// `d` must be declared before `statement`, which reads the key through `d` after `row` was moved
// from.
CreateKeyValue::CreateKeyValue(KeyValuePtr row, std::int64_t accountId)
    : Job(ID::CreateKeyValue, WRITE_ONLY),
      d(std::move(row)),
      accountId(accountId),
      statement(accountId != 0 ? "INSERT INTO KeyValUser (accountId, key, value) VALUES (" + std::to_string(accountId) +
                                     ", '" + d->key + "', '');"
                               : "INSERT INTO KeyValDevice (key, value) VALUES ('" + d->key + "', '');") {
  returnRowid = -1;
}

UpdateKeyValue::UpdateKeyValue(KeyValuePtr row, std::string_view table)
    : Job(ID::UpdateKeyValue, WRITE_ONLY),
      d(std::move(row)),
      statement("UPDATE " + std::string(table) + " SET key = ?, value = ? WHERE rowid = ?;") {}

// The order follows the question marks in the statement. The rowid is read only now, so it may
// arrive after the job was built.
void UpdateKeyValue::_writeValues() {
  writeString(d->key);
  writeString(d->value.get().value_or(""));
  writeRowid(d->rowid);
}

}  // namespace Quennet::Database
