/*
 * Reads and writes the save data of an account, together with a hash that shows whether the blob
 * and its version still belong together. Reading checks the hash row by row and then, in the
 * callback, loads the blob or decides what becomes of a row that cannot be used. Writing makes the
 * hash just before the row is stored. The database remembers the highest generation written for
 * each account, and an older save still in the queue is dropped by comparing with it.
 */
#include "game/persistence/tables/SaveData.hpp"

#include "engine/content/Preferences.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/persistence/database/DatabaseBase.hpp"
#include "game/persistence/save/UserDataBase.hpp"
#include "game/util/bytes/ByteData.hpp"
#include "game/util/bytes/Sha512.hpp"

#include <algorithm>

namespace Quennet::Database {

namespace {

std::string yesOrNo(bool value) { return value ? "True" : "False"; }

}  // namespace

ReadSaveData::ReadSaveData(std::int64_t accountId) : Job(ID::ReadSaveData, READ) {
  this->accountId = accountId;
  onDone = [this](Job&) { load(); };
}

void ReadSaveData::load() const {
  UserDataBase& userData = *MainBase::UserDataInstance();
  const bool whole = done == JobDoneBase::Done;
  // Nothing is stored for this account. That is normal for a new player, so a loss is shown only
  // if the database was replaced and there are already preferences.
  if (whole && !rawData) {
    const bool isNewPlayer = engine::Preferences::isEmpty();
    if (database->wasReplaced && !isNewPlayer) MainBase::instance->ShowProgressLost();
    return;
  }
  // A row of version 0 that has bytes, or one that LoadSave refuses, goes on below and is treated
  // as refused.
  if (whole && version != 0 && userData.LoadSave(version, timestamp, generationCount, rawData)) return;
  if (!whole)
    Log::WriteError(
        "Save data load failed " + std::to_string(engine::toInt(done.load())) + " errors " + std::to_string(errors));

  // A row that was refused is replaced, but never one that could not be read.
  const bool refused = whole || done == JobDoneBase::CustomCheckFailed;
  // The copy is attempted only for a refused row. If it fails, the row counts as unread and the
  // function returns before the save that would overwrite it.
  userData.storedDataUnread = !refused || !database->keepCopy("its save data was refused");
  if (userData.storedDataUnread) return database->ShowStorageFailed();
  // Without a save now, the next start would find the same loss again.
  userData.countGeneration();
  userData.SaveToDatabase(0, 0, nullptr, true);
  MainBase::instance->ShowProgressLost();
}

std::string ReadSaveData::getStatement() {
  return "SELECT version, timestamp, generationCount, rawData, hash FROM SaveData WHERE accountId = ?;";
}

void ReadSaveData::_readValues() {
  version = readInt32();
  timestamp = readInt32();
  generationCount = readInt32();
  rawData = readByteArray();
  hash = readByteArray();
  // Version 0 means that there is no save data, so its hash is not checked.
  if (version != 0 && !CheckHash(version, rawData, hash)) failure = JobDoneBase::CustomCheckFailed;
}

bool ReadSaveData::CheckHash(std::int32_t version, const Bytes& saveData, const Bytes& hash) {
  if (!saveData || !hash) {
    Log::WriteError("saveData null " + yesOrNo(!saveData) + " hash null " + yesOrNo(!hash));
    return false;
  }
  const Bytes expected = UpdateSaveData::GenerateHash(saveData, version);
  // Must come before the comparison, which reads as many bytes of the expected hash as the stored
  // one has.
  if (hash->size() != expected->size()) {
    Log::WriteError("ReadSaveData hash lengths mismatch. Expected " + std::to_string(expected->size()) + " got " +
                    std::to_string(hash->size()));
    return false;
  }
  const auto difference = std::mismatch(hash->begin(), hash->end(), expected->begin()).first;
  if (difference == hash->end()) return true;
  Log::WriteError("ReadSaveData hash not correct. Index " + std::to_string(difference - hash->begin()) +
                  " saveData.Length " + std::to_string(saveData->size()) + " version " + std::to_string(version));
  return false;
}

UpdateSaveData::UpdateSaveData(
    std::int64_t accountId, std::int32_t version, std::int32_t timestamp, std::int32_t generationCount, Bytes rawData)
    : Job(ID::UpdateSaveData, WRITE_ONLY),
      SaveData{accountId, version, timestamp, generationCount, std::move(rawData), nullptr} {}

std::string UpdateSaveData::getStatement() {
  // Replaces the row that has the same unique value, so the first save and later ones need only
  // this statement.
  return "INSERT OR REPLACE INTO SaveData (accountId, version, timestamp, generationCount, rawData, hash) "
         "VALUES (?, ?, ?, ?, ?, ?);";
}

void UpdateSaveData::_writeValues() {
  // The hash is null until here. It uses the salt of this moment, and rawData must not be null.
  hash = GenerateHash(rawData, version);
  writeInt64(accountId);
  writeInt32(version);
  writeInt32(timestamp);
  writeInt32(generationCount);
  writeByteArray(rawData);
  writeByteArray(hash);
}

// A queued save may still be waiting when a newer one is written at once.
bool UpdateSaveData::isOutdated() {
  // Setting the failure tells this refusal apart from an outdated save, which is skipped without
  // one.
  if (!mayReplace) {
    failure = JobDoneBase::CustomCheckFailed;
    return true;
  }
  const auto newest = database->savedGenerations.find(accountId);
  // If generation 12 was written, 11 is skipped, while 12 and 13 are written. An account without
  // an entry is never outdated.
  return newest != database->savedGenerations.end() && generationCount < newest->second;
}

void UpdateSaveData::wasWritten() {
  // A first write creates the entry with 0. The maximum keeps it from going back.
  std::int32_t& newest = database->savedGenerations[accountId];
  newest = std::max(newest, generationCount);
}

Bytes UpdateSaveData::GenerateHash(const Bytes& saveData, std::int32_t version) {
  // The order is size, version, salt, then the blob. Changing it or the salt would make all stored
  // hashes fail their check.
  ByteData header = ByteData::writer(30);
  header.writeInt32(static_cast<std::int32_t>(saveData->size()));
  header.writeInt32(version);
  header.writeString(salt);
  return copyBytes(Sha512().add(header.m_data->written()).add(*saveData).finish());
}

}  // namespace Quennet::Database
