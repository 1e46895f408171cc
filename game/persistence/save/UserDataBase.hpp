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

// Everything about the player that lasts: numbers, bit flags and the statistics of a lifetime. It travels as one blob.
// Main thread only. A slot that doesn't exist reads as 0, takes nothing and is logged, the first ten times.
class UserDataBase {
public:
  UserDataBase() = default;
  UserDataBase(const UserDataBase&) = delete;
  virtual ~UserDataBase() = default;

  // --- changes

  // Counts the changes, up to the highest number.
  std::int32_t generationCount = 0;
  void countGeneration();
  // The count of the blob that was made or loaded last.
  std::int32_t generationCountLoaded = 0;
  // While it is off, only the statistics count as changes.
  bool recordChanges = true;
  // The stored save data could not be read but may be whole: nothing is saved until a blob was loaded.
  bool storedDataUnread = false;
  bool mustBeSaved() const { return (generationCount != generationCountLoaded || changedAtTop) && !storedDataUnread; }

  // --- values. What is written passes the limits of the settings first; the modifiers return what is stored then.

  std::int32_t getInt(IntValues iv) const;
  void setInt(IntValues iv, std::int32_t value);
  std::int32_t modifyInt(IntValues iv, std::int32_t change);
  std::int64_t getLong(LongValues lv) const;
  void setLong(LongValues lv, std::int64_t value);
  std::int64_t modifyLong(LongValues lv, std::int64_t change);
  // The blob has a place for these two kinds, but the game keeps no value of them: every index is refused.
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
  // Adds a run's counters, times `multiplier`.
  void AddStats(const RuntimeStatisticsBase& runtimeStats, std::int32_t multiplier);

  // The user's GUID: see DataHandlerBase. Empty until then.
  std::string guidString;

  // --- the blob

  // From now on everything counts as saved. Nobody else holds the bytes.
  Bytes GenerateSaveData(std::int32_t& version);
  // Takes over a blob that is newer than the last one made or loaded; unsaved changes are lost. One that cannot be read
  // changes no value, but its count is taken. False when no value was taken.
  bool LoadSave(std::int32_t version, std::int32_t timestamp, std::int32_t generationCount, const Bytes& rawData);
  // The job that stores the blob for the current account. Without one, or without its version or time, it is made now.
  std::shared_ptr<Quennet::Database::UpdateSaveData> SaveToDatabase(
      std::int32_t version, std::int32_t timestamp, Bytes rawData, bool executeAsync);

protected:
  // The slot of IntValues that holds the flags 32 * word to 32 * word + 31.
  virtual std::int32_t flagSlot(std::int32_t word) const { return word + engine::toInt(IntValues::BooleanFlags1); }
  virtual bool LogFlagError() const { return LogError(); }
  // Takes one of the reports that are left.
  bool LogError() const;

private:
  template <class Values, class Kind>
  typename Values::value_type read(const Values& values, std::int32_t index, const Kind& kind) const;
  // What `changed` makes of the old value is stored, as far as the limits allow, and returned.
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
  bool changedAtTop = false;  // since the last blob, and the count could not tell
  mutable std::int32_t valueOutOfBoundsErrorsToLog = 10;
};
