/*
 * Holds the player's numbers, flags and statistics in fixed arrays and converts them to and from
 * one blob. A write checks the slot, stores the value and raises `generationCount`; its distance
 * from `generationCountLoaded` shows that there is something to save. Making a blob closes that
 * distance, and loading one accepts only a higher generation than the last blob. Flags are bits
 * inside the int array, so writing one of those int slots as a number changes up to 32 flags.
 */
#include "game/persistence/save/UserDataBase.hpp"

#include "game/framework/config/SettingsBase.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/persistence/database/DatabaseBase.hpp"
#include "game/persistence/tables/SaveData.hpp"
#include "game/ui/menus/UIController.hpp"
#include "game/util/Tools.hpp"
#include "game/util/bytes/ByteFormat.hpp"

#include <algorithm>
#include <limits>
#include <type_traits>
#include <utility>

namespace {

// The types of numbers, with their names for the log and their limits in the settings.
template <class T> struct Kind {
  std::string_view name;
  // A pointer to the member function for T, so that the templates below can serve all four types.
  T (SaveValueLimitsAsset::*check)(std::int32_t index, T value) const;

  T limited(std::int32_t index, T value) const {
    const engine::Ref<SettingsBase> settings = SettingsBase::_instance;
    // Without settings or a limits asset, values are stored as they come.
    if (!settings || !settings->saveValueLimitsAsset) return value;
    return (*settings->saveValueLimitsAsset.*check)(index, value);
  }
};
constexpr Kind<std::int32_t> ints{"int", &SaveValueLimitsAsset::checkInt};
constexpr Kind<std::int64_t> longs{"long", &SaveValueLimitsAsset::checkLong};
constexpr Kind<float> floats{"float", &SaveValueLimitsAsset::checkFloat};
constexpr Kind<double> doubles{"double", &SaveValueLimitsAsset::checkDouble};

// Setting and modifying share `UserDataBase::change`, which expects a function from the old value
// to the new one. This one ignores the old value.
template <class T> auto replaceWith(T value) {
  return [value](T) { return value; };
}
// Integers are added as unsigned because signed overflow is undefined in C++: 2147483647 + 1
// becomes -2147483648. The limits are applied afterwards, to the wrapped number.
template <class T> auto add(T change) {
  return [change](T value) {
    if constexpr (std::is_floating_point_v<T>)
      return value + change;
    else  // wraps around at an overflow
      return static_cast<T>(static_cast<std::make_unsigned_t<T>>(value) + static_cast<std::make_unsigned_t<T>>(change));
  };
}

}  // namespace

// Each true result uses up one of the ten messages, which numbers and statistics share, so ask
// only when about to log. The counter is mutable because const reads log too.
bool UserDataBase::LogError() const {
  if (valueOutOfBoundsErrorsToLog <= 0) return false;
  --valueOutOfBoundsErrorsToLog;
  return true;
}

// Once the count is at its maximum, it can equal `generationCountLoaded` despite new changes.
// `changedAtTop` then keeps `mustBeSaved` true.
void UserDataBase::countGeneration() {
  if (generationCount < std::numeric_limits<std::int32_t>::max())
    ++generationCount;
  else
    changedAtTop = true;
}

// --- numbers

bool UserDataBase::hasSlot(std::size_t count, std::int32_t index, std::string_view kind) const {
  // Slot 0 is refused, so an array of one element has no usable slot.
  if (index > 0 && index < static_cast<std::int32_t>(count)) return true;
  if (LogError()) Log::WriteError(std::string(kind) + " value oob " + std::to_string(index));
  return false;
}

template <class Values, class Kind>
typename Values::value_type UserDataBase::read(const Values& values, std::int32_t index, const Kind& kind) const {
  return hasSlot(values.size(), index, kind.name) ? values[index] : 0;
}

template <class Values, class Kind, class Changed>
typename Values::value_type UserDataBase::change(
    Values& values, std::int32_t index, const Kind& kind, Changed changed) {
  // A refused write is not counted as a change, and its 0 is not a stored value.
  if (!hasSlot(values.size(), index, kind.name)) return 0;
  // The limits see the final result, so a modification is limited by its sum and not by its step.
  values[index] = kind.limited(index, changed(values[index]));
  countChange();
  return values[index];
}

std::int32_t UserDataBase::getInt(IntValues iv) const { return read(_intValues, engine::toInt(iv), ints); }
void UserDataBase::setInt(IntValues iv, std::int32_t value) {
  change(_intValues, engine::toInt(iv), ints, replaceWith(value));
}
std::int32_t UserDataBase::modifyInt(IntValues iv, std::int32_t change) {
  // The parameter hides the member function of the same name, hence `this->`.
  return this->change(_intValues, engine::toInt(iv), ints, add(change));
}

std::int64_t UserDataBase::getLong(LongValues lv) const { return read(_longValues, engine::toInt(lv), longs); }
void UserDataBase::setLong(LongValues lv, std::int64_t value) {
  change(_longValues, engine::toInt(lv), longs, replaceWith(value));
}
std::int64_t UserDataBase::modifyLong(LongValues lv, std::int64_t change) {
  return this->change(_longValues, engine::toInt(lv), longs, add(change));
}

float UserDataBase::getFloat(std::int32_t fv) const { return read(_floatValues, fv, floats); }
void UserDataBase::setFloat(std::int32_t fv, float value) { change(_floatValues, fv, floats, replaceWith(value)); }
float UserDataBase::modifyFloat(std::int32_t fv, float change) {
  return this->change(_floatValues, fv, floats, add(change));
}

double UserDataBase::getDouble(std::int32_t dv) const { return read(_doubleValues, dv, doubles); }
void UserDataBase::setDouble(std::int32_t dv, double value) { change(_doubleValues, dv, doubles, replaceWith(value)); }
double UserDataBase::modifyDouble(std::int32_t dv, double change) {
  return this->change(_doubleValues, dv, doubles, add(change));
}

// --- flags

bool UserDataBase::hasFlag(IntValueFlag flag, std::string_view caller) const {
  // `LAST` is itself a valid flag, unlike `RUNTIMESTAT::MAX` in `hasStat`.
  if (flag > IntValueFlag::None && flag <= IntValueFlag::LAST) return true;
  if (LogFlagError())
    Log::WriteError(
        std::string(caller) + " flag oob " + std::to_string(engine::toInt(flag)) + " " + engine::nameOf(flag));
  return false;
}

bool UserDataBase::getIntFlag(IntValueFlag flag) const {
  if (!hasFlag(flag, "getIntFlag")) return false;
  const std::int32_t number = engine::toInt(flag);
  // Flag 70 is bit 6 of word 2, as 70 / 32 = 2 and 70 % 32 = 6. The slot is not checked again, so
  // an override of `flagSlot` must stay inside the int array for every valid flag.
  return Tools::flagContains(_intValues[flagSlot(number / 32)], Tools::intToFlag(number % 32));
}

void UserDataBase::setIntFlag(IntValueFlag flag, bool set) {
  if (!hasFlag(flag, "setIntFlag")) return;
  const std::int32_t number = engine::toInt(flag);
  // Goes past `change` and therefore past the limits: clamping a whole word would alter the other
  // flags in it. For that reason the change is counted here.
  std::int32_t& word = _intValues[flagSlot(number / 32)];
  const std::int32_t bit = Tools::intToFlag(number % 32);
  word = set ? Tools::flagSet(word, bit) : Tools::flagClear(word, bit);
  countChange();
}

// --- statistics

bool UserDataBase::hasStat(RUNTIMESTAT stat, std::string_view caller) const {
  if (stat > RUNTIMESTAT::None && stat < RUNTIMESTAT::MAX) return true;
  if (LogError()) Log::WriteError(std::string(caller) + " value oob " + Tools::numberAndName(stat));
  return false;
}

std::int64_t UserDataBase::getStat(RUNTIMESTAT stat) const {
  return hasStat(stat, "getStat") ? _statValues[engine::toInt(stat)] : 0;
}

void UserDataBase::setStat(RUNTIMESTAT stat, std::int64_t value) {
  if (!hasStat(stat, "setStat")) return;
  _statValues[engine::toInt(stat)] = value;
  // Counts directly and not through `countChange`, so statistics are saved even while
  // `recordChanges` is false.
  countGeneration();
}

void UserDataBase::AddStats(const RuntimeStatisticsBase& runtimeStats, std::int32_t multiplier) {
  // Starts at 1 because slot 0 is not a valid statistic. The counter is widened before the
  // multiplication, so the product is formed in 64 bits. A negative multiplier subtracts the run.
  for (std::size_t stat = 1; stat < _statValues.size(); ++stat)
    _statValues[stat] += std::int64_t{runtimeStats.GetValue(static_cast<RUNTIMESTAT>(stat))} * multiplier;
  countGeneration();
}

// --- the blob

namespace {

// `LoadSave` refuses every other number, so a new format needs its own number and a branch there
// for old blobs.
constexpr std::int32_t blobVersion = 1;
// Limits loaded values, because the counters of runs are added to them.
constexpr std::int64_t largestStat = std::int64_t{1} << 62;

// The number of values of each type, then the values themselves.
struct SaveBlob {
  std::vector<std::int32_t> ints;
  std::vector<float> floats;
  std::vector<double> doubles;
  std::vector<std::int64_t> longs;
  std::vector<std::int64_t> stats;

  // Serves both directions, which keeps the order of reading and writing the same. Values are
  // stored by position without their names, so reordering the enumerators of the slots would
  // assign old saves to the wrong values.
  template <class Io> void format(Io& io) {
    std::array counts = {size(ints), size(floats), size(doubles), size(longs), size(stats)};
    io(counts);
    // When reading, the vectors are still empty. They must get their sizes before the loops, which
    // would otherwise read nothing.
    if constexpr (Io::reading) makeRoom(counts, io.data.len);
    for (auto& value : ints) io.varInt(value);
    for (auto& value : floats) io(value);
    for (auto& value : doubles) io(value);
    for (auto& value : longs) io.varInt(value);
    for (auto& value : stats) io.varInt(value);
  }

private:
  static std::int32_t size(const auto& values) { return static_cast<std::int32_t>(values.size()); }

  // The sizes are the fewest bytes one value can take: 1 for the variable-length integers, 4 for a
  // float, 8 for a double.
  void makeRoom(const std::array<std::int32_t, 5>& counts, std::int32_t length) {
    bool error = false;
    ints.resize(CheckInBounds(counts[0], "int", 1, length, error));
    floats.resize(CheckInBounds(counts[1], "float", 4, length, error));
    doubles.resize(CheckInBounds(counts[2], "double", 8, length, error));
    longs.resize(CheckInBounds(counts[3], "long", 1, length, error));
    stats.resize(CheckInBounds(counts[4], "stat", 1, length, error));
  }

  // Returns 0 for an impossible count. The rest of the data then does not fit either, so the caller notices at the end.
  // Only the first such count is logged.
  static std::int32_t CheckInBounds(std::int32_t count,
      const std::string& name,
      std::int32_t minElementSize,
      std::int32_t totalDataLength,
      bool& error) {
    using std::to_string;
    // Stops a damaged count from causing a huge allocation. The comparison is strict because the
    // counts take up bytes as well: in 100 bytes, 24 floats pass (96) and 25 do not (100). The
    // product is 64 bits wide so that a large count cannot overflow it.
    if (count >= 0 && std::int64_t{count} * minElementSize < totalDataLength) return count;
    if (std::exchange(error, true)) return 0;
    if (count < 0)
      Log::WriteError("Negative count " + name + " values " + to_string(count));
    else
      Log::WriteError("Element count too large to fit data. count " + to_string(count) + " elementSize " +
                      to_string(minElementSize) + " totalDataLength " + to_string(totalDataLength));
    return 0;
  }
};

template <class T, std::size_t N> std::vector<T> copy(const std::array<T, N>& values) {
  return {values.begin(), values.end()};
}
// Slots that `loaded` does not have keep their values. Loaded values without a slot are dropped.
template <class T, std::size_t N> void take(std::array<T, N>& values, const std::vector<T>& loaded) {
  // Taking the smaller size lets the number of slots change without a new format: 40 loaded values
  // fill the first 40 of 50 slots.
  std::copy_n(loaded.begin(), std::min(loaded.size(), N), values.begin());
}

}  // namespace

Bytes UserDataBase::GenerateSaveData(std::int32_t& version) {
  version = blobVersion;
  // From here `mustBeSaved` is false until the next change, whether or not the bytes reach the
  // disk. Making a blob without storing it would hide unsaved changes.
  generationCountLoaded = generationCount;
  changedAtTop = false;
  return GenerateSaveData_v1();
}

Bytes UserDataBase::GenerateSaveData_v1() const {
  const SaveBlob blob{copy(_intValues), copy(_floatValues), copy(_doubleValues), copy(_longValues), copy(_statValues)};
  constexpr std::int32_t usualSize = 1100;
  ByteData data = ByteData::writer(usualSize);
  writeRecord(data, blob);
  return data.m_data->ToArray();
}

bool UserDataBase::LoadSave(
    std::int32_t version, std::int32_t /*timestamp*/, std::int32_t generationCount, const Bytes& rawData) {
  if (version != blobVersion) {
    Log::WriteError("Unsupported save data version " + std::to_string(version));
    return false;
  }
  // Compares with the last blob and not with the current count. If that blob was 10 and play has
  // raised the count to 13, a blob of 12 is still accepted and the count goes back to 12. In a new
  // object, a blob of generation 0 is refused.
  if (generationCount <= generationCountLoaded) {
    Log::WriteError("Tried to load same or older save data " + std::to_string(generationCount) + " loaded " +
                    std::to_string(generationCountLoaded));
    return false;
  }
  // Taken before the data is read, so that after an unreadable blob the next change gets a higher
  // number than that blob. Loading the same blob again is then refused.
  this->generationCount = generationCountLoaded = generationCount;
  changedAtTop = false;
  const bool taken = LoadSave_v1(rawData);
  if (UIController::instance) UIController::instance->UpdateEverything();
  return taken;
}

bool UserDataBase::LoadSave_v1(const Bytes& rawData) {
  ByteData data(rawData);
  SaveBlob blob;
  readRecord(data, blob);
  // Leftover bytes count as failure too, which is how a count replaced by 0 is noticed. The arrays
  // are touched only after this test, so a failed load leaves the values whole.
  if (!data.valid || data.pos != data.len) {
    Log::WriteError("LoadSave_v1 failed. valid " + std::string(data.valid ? "True" : "False") + " pos " +
                    std::to_string(data.pos) + " length " + std::to_string(data.len));
    return false;
  }
  take(_intValues, blob.ints);
  take(_floatValues, blob.floats);
  take(_doubleValues, blob.doubles);
  take(_longValues, blob.longs);
  take(_statValues, blob.stats);
  // Leaves room of 2^62 in both directions before adding runs could overflow 64 bits.
  for (std::int64_t& stat : _statValues) stat = std::clamp(stat, -largestStat, largestStat);
  return true;
}

std::shared_ptr<Quennet::Database::UpdateSaveData> UserDataBase::SaveToDatabase(
    std::int32_t version, std::int32_t timestamp, Bytes rawData, bool executeAsync) {
  // One missing part replaces all three, so that bytes, version and time belong together.
  if (!rawData || timestamp == 0 || version == 0) {
    rawData = GenerateSaveData(version);
    timestamp = Tools::getSecondsSinceEpoch();
  }
  // The job carries the present `generationCount`, so a ready-made blob must be passed in before
  // anything else changes. An account must be set.
  auto job = Quennet::Database::makeJob<Quennet::Database::UpdateSaveData>(
      MainBase::account->accountId, version, timestamp, generationCount, std::move(rawData));
  // Set before queueing, so that the queued job already has it.
  job->mayReplace = !storedDataUnread;
  // Without a database, or if `executeAsync` is false, the job is only returned, and running it is
  // up to the caller.
  if (DatabaseBase* const database = DatabaseBase::_instance; database && executeAsync) database->executeAsync(job);
  return job;
}
