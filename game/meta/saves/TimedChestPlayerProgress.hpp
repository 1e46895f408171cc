#pragma once

#include "game/meta/saves/JsonSaveObject.hpp"
#include "game/meta/tables/Rarity.hpp"
#include "game/meta/tables/StatType.hpp"
#include "game/util/time/DateTime.hpp"

#include <vector>

namespace PlayerProgress {

// A slot for a training bag.
struct TimedChestEntry {
  std::string chest;    // "RUN_TRAINING_BAG_EPIC"; empty: free
  std::string started;  // UTC time stamp; empty until the training begins
  FIELDS(chest, started)
  bool operator==(const TimedChestEntry&) const = default;

  static std::string Key(StatType stat, Rarity rarity);

  bool IsEmpty() const { return chest.empty(); }
  bool IsStarted() const { return !started.empty(); }
  // Returns the present time if the stamp is unreadable.
  DateTime Started() const;
  // Both return `NONE` if `chest` does not name one.
  Rarity GetRarity() const;
  StatType GetStatType() const;
};

// Slots count from 0.
struct TimedChestValue {
  static constexpr std::string_view TIMED_CHEST_DISPLAY = "Timed Chest";
  static constexpr std::int32_t MAX = 4;

  std::uint8_t commonGetCount = 0;  // first bags, which the tutorial needs, that were given
  std::vector<TimedChestEntry> entries = std::vector<TimedChestEntry>(MAX);
  FIELDS(commonGetCount, entries)

  void Reset() { *this = {}; }
  void Mend() { entries.resize(MAX); }

  // Puts the bag into the first free slot. Does nothing if all slots are full.
  void Add(std::string key);
  void Collect(std::int32_t slot) { entries.at(slot) = {}; }
  void StartTimeChest(std::int32_t slot, std::string timeStamp) { entries.at(slot).started = std::move(timeStamp); }

  const std::string& GetChest(std::int32_t slot) const { return entries.at(slot).chest; }
  bool GetEmpty(std::int32_t slot) const { return entries.at(slot).IsEmpty(); }
  bool GetIsStarted(std::int32_t slot) const { return entries.at(slot).IsStarted(); }
  // Returns the zero date if the stamp is empty or unreadable.
  DateTime GetStarted(std::int32_t slot) const {
    return DateTime::parse(entries.at(slot).started).value_or(DateTime{});
  }
  Rarity GetRarity(std::int32_t slot) const { return entries.at(slot).GetRarity(); }
  StatType GetStatType(std::int32_t slot) const { return entries.at(slot).GetStatType(); }
  bool GetHasEmptySlot() const;
  bool GetIsAllSlotsEmpty() const;

  void AddCommonGetCount() { ++commonGetCount; }
  std::int32_t GetCommonGetCount() const { return commonGetCount; }
};

// The training bags.
class TimedChestPlayerProgress : public JsonSaveObject<TimedChestValue> {
public:
  std::string_view KEY() const override { return "Timed Chest"; }
  FIELDS(value)
};

}  // namespace PlayerProgress
