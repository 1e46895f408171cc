#pragma once

#include "game/framework/flow/RuntimeStatisticsBase.hpp"
#include "game/persistence/save/SaveValues.hpp"
#include "game/util/bytes/ByteArray.hpp"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace Quennet::Database {
class UpdateSaveData;
}

// All lasting data about the player: numbers, flags and lifetime statistics. It is stored and sent as one blob. Main
// thread only. A slot that does not exist reads as 0 and ignores writes; the first ten such accesses are logged.
class UserDataBase {
public:
  UserDataBase() = default;
  UserDataBase(const UserDataBase&) = delete;
  virtual ~UserDataBase() = default;

  // --- changes

  // The number of changes. It stops at the highest number that the type can hold.
  std::int32_t generationCount = 0;
  void countGeneration();
  // The `generationCount` of the blob that was made or loaded last.
  std::int32_t generationCountLoaded = 0;
  // If false, only changes of the statistics are counted.
  bool recordChanges = true;
  // The stored save data could not be read but may be intact. Until the next start, nothing is saved, and no copy of
  // the server is taken.
  bool storedDataUnread = false;
  bool mustBeSaved() const { return (generationCount != generationCountLoaded || changedAtTop) && !storedDataUnread; }

  // --- values. The settings may limit what is written. The modify functions return the value that was stored

  std::int32_t getInt(IntValues iv) const;
  void setInt(IntValues iv, std::int32_t value);
  std::int32_t modifyInt(IntValues iv, std::int32_t change);
  std::int64_t getLong(LongValues lv) const;
  void setLong(LongValues lv, std::int64_t value);
  std::int64_t modifyLong(LongValues lv, std::int64_t change);
  // The blob has room for these two types, but the game has no such values, so every index is refused.
  float getFloat(std::int32_t fv) const;
  void setFloat(std::int32_t fv, float value);
  float modifyFloat(std::int32_t fv, float change);
  double getDouble(std::int32_t dv) const;
  void setDouble(std::int32_t dv, double value);
  double modifyDouble(std::int32_t dv, double change);

  bool getIntFlag(IntValueFlag flag) const;
  void setIntFlag(IntValueFlag flag, bool set);

  std::int64_t getStat(RUNTIMESTAT stat) const;
  void setStat(RUNTIMESTAT stat, std::int64_t value);
  // Adds the counters of a run, times `multiplier`.
  void AddStats(const RuntimeStatisticsBase& runtimeStats, std::int32_t multiplier);

  // The user's GUID as text. Empty until DataHandlerBase sets it.
  std::string guidString;

  // --- the blob

  // Makes a blob and marks everything as saved. Nothing else holds the returned bytes.
  Bytes GenerateSaveData(std::int32_t& version);
  // Loads a blob that is newer than the last one made or loaded; unsaved changes are lost. If the blob cannot be read,
  // no value changes, but its `generationCount` is taken. Returns false if no value was loaded.
  bool LoadSave(std::int32_t version, std::int32_t timestamp, std::int32_t generationCount, const Bytes& rawData);
  // Returns the job that stores the blob for the current account, and queues it if `executeAsync`. If `rawData` is
  // null, or `version` or `timestamp` is 0, makes a new blob.
  std::shared_ptr<Quennet::Database::UpdateSaveData> SaveToDatabase(
      std::int32_t version, std::int32_t timestamp, Bytes rawData, bool executeAsync);

protected:
  // The slot of IntValues that holds the flags 32 * word to 32 * word + 31.
  virtual std::int32_t flagSlot(std::int32_t word) const { return word + engine::toInt(IntValues::BooleanFlags1); }
  virtual bool LogFlagError() const { return LogError(); }
  // Returns true if an error may still be logged, and counts it.
  bool LogError() const;

private:
  template <class Values, class Kind>
  typename Values::value_type read(const Values& values, std::int32_t index, const Kind& kind) const;
  // Stores the result of `changed` for the old value, within the limits, and returns what was stored.
  template <class Values, class Kind, class Changed>
  typename Values::value_type change(Values& values, std::int32_t index, const Kind& kind, Changed changed);
  bool hasSlot(std::size_t count, std::int32_t index, std::string_view kind) const;
  bool hasFlag(IntValueFlag flag, std::string_view caller) const;
  bool hasStat(RUNTIMESTAT stat, std::string_view caller) const;
  void countChange() {
    if (recordChanges) countGeneration();
  }
  Bytes GenerateSaveData_v1() const;
  bool LoadSave_v1(const Bytes& rawData);

  std::array<std::int32_t, static_cast<std::size_t>(IntValues::MAX)> _intValues{};
  std::array<float, 1> _floatValues{};
  std::array<double, 1> _doubleValues{};
  std::array<std::int64_t, static_cast<std::size_t>(LongValues::MAX)> _longValues{};
  std::array<std::int64_t, static_cast<std::size_t>(RUNTIMESTAT::MAX)> _statValues{};
  bool changedAtTop = false;  // changed since the last blob, but `generationCount` was at its maximum
  mutable std::int32_t valueOutOfBoundsErrorsToLog = 10;
};
