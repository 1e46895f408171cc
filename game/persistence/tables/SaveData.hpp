#pragma once

#include "game/persistence/database/Job.hpp"

#include <string>

namespace Quennet::Database {

// A copy of the player's save data, as the database and the server store it.
struct SaveData {
  std::int64_t accountId = 0;        // the owner
  std::int32_t version = 0;          // the version of the blob; 0: there is no save data
  std::int32_t timestamp = 0;        // when the blob was made, in seconds since 1970 (UTC)
  std::int32_t generationCount = 0;  // the copy with the higher count is the newer one
  Bytes rawData;                     // the blob
  Bytes hash;                        // the hash of the blob and its version

  // Part of every hash: 11 characters, which must be the same wherever a hash is made or checked, also on the server.
  // The settings may replace it before the first save data is read.
  static inline std::string salt = "k7R-dune#04";
};

// Reads the account's save data and loads it into the player's UserDataBase. The callback does the loading, one frame
// after `done` is set or in `DatabaseBase::checkFinishedJobs`. Ends with CustomCheckFailed if the hash does not match.
class ReadSaveData : public Job, public SaveData {
public:
  explicit ReadSaveData(std::int64_t accountId);
  // Returns false and logs the difference if the hash does not match.
  static bool CheckHash(std::int32_t version, const Bytes& saveData, const Bytes& hash);
  std::string getStatement() override;

protected:
  void _readValues() override;
  void _writeValues() override { writeInt64(accountId); }

private:
  void load() const;
};

// Replaces the account's save data. If a newer one was written since the database was opened, writes nothing and ends
// as Done. If `mayReplace` is false, writes nothing and ends with CustomCheckFailed.
class UpdateSaveData : public Job, public SaveData {
public:
  UpdateSaveData(std::int64_t accountId,
      std::int32_t version,
      std::int32_t timestamp,
      std::int32_t generationCount,
      Bytes rawData);
  bool mayReplace = true;
  // Returns 64 bytes.
  static Bytes GenerateHash(const Bytes& saveData, std::int32_t version);
  std::string getStatement() override;

protected:
  void _readValues() override {}
  void _writeValues() override;
  bool isOutdated() override;
  void wasWritten() override;
};

}  // namespace Quennet::Database
