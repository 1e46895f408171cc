#pragma once

#include "game/persistence/database/Job.hpp"

#include <string>

namespace Quennet::Database {

// A copy of the save-value store, as the database and the server keep it.
struct SaveData {
  std::int64_t accountId = 0;        // whose it is
  std::int32_t version = 0;          // of the blob; 0: there is none
  std::int32_t timestamp = 0;        // UTC seconds when the blob was made
  std::int32_t generationCount = 0;  // the higher one is the newer copy
  Bytes rawData;                     // the blob
  Bytes hash;                        // of the blob and its version

  // Part of every hash: 11 characters, the same for all that write or check one, the server included. The settings may
  // replace it before the first save data is read.
  static inline std::string salt = "k7R-dune#04";
};

// Reads the account's save data and hands it to the store: by its callback, which follows `done` in the next frame or
// in DatabaseBase::checkFinishedJobs. Ends with CustomCheckFailed when the hash does not match.
class ReadSaveData : public Job, public SaveData {
public:
  explicit ReadSaveData(std::int64_t accountId);
  // What does not match is logged.
  static bool CheckHash(std::int32_t version, const Bytes& saveData, const Bytes& hash);
  std::string getStatement() override;

protected:
  void _readValues() override;
  void _writeValues() override { writeInt64(accountId); }

private:
  void load() const;
};

// Replaces the account's save data. One that is older than what was written since the database was opened writes
// nothing and ends as done; one that may not replace what is stored ends with CustomCheckFailed.
class UpdateSaveData : public Job, public SaveData {
public:
  UpdateSaveData(std::int64_t accountId,
      std::int32_t version,
      std::int32_t timestamp,
      std::int32_t generationCount,
      Bytes rawData);
  bool mayReplace = true;
  // 64 bytes.
  static Bytes GenerateHash(const Bytes& saveData, std::int32_t version);
  std::string getStatement() override;

protected:
  void _readValues() override {}
  void _writeValues() override;
  bool isOutdated() override;
  void wasWritten() override;
};

}  // namespace Quennet::Database
