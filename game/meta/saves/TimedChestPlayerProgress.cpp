/*
 * Builds and reads the keys of training bags and puts them into slots. A key has the stat before
 * its first underscore and the rarity after its last, and the two getters split it there.
 */
#include "game/meta/saves/TimedChestPlayerProgress.hpp"

#include "engine/base/LowerCase.hpp"
#include "game/util/Tools.hpp"
#include "game/util/text/StringExtensions.hpp"

#include <algorithm>

namespace PlayerProgress {

std::string TimedChestEntry::Key(StatType stat, Rarity rarity) {
  return stringExtensions::ToUpper(engine::nameOf(stat) + "_TRAINING_BAG_" + engine::nameOf(rarity));
}

DateTime TimedChestEntry::Started() const { return DateTime::parse(started).value_or(Tools::getDateTime()); }

Rarity TimedChestEntry::GetRarity() const {
  // Without an underscore, `rfind` returns `npos`; adding 1 wraps to 0, so the whole text is used.
  const std::string_view word = std::string_view(chest).substr(chest.rfind('_') + 1);
  if (word.empty()) return Rarity::NONE;
  // Only the first letter stays upper case: "EPIC" is parsed as "Epic".
  return engine::parse<Rarity>(word.front() + engine::lowerCase(word.substr(1))).value_or(Rarity::NONE);
}

StatType TimedChestEntry::GetStatType() const {
  return engine::parse<StatType>(engine::lowerCase(chest.substr(0, chest.find('_')))).value_or(StatType::NONE);
}

void TimedChestValue::Add(std::string key) {
  const auto free = std::ranges::find_if(entries, &TimedChestEntry::IsEmpty);
  // The empty time stamp marks the training as not yet begun.
  if (free != entries.end()) *free = {std::move(key), {}};
}

bool TimedChestValue::GetHasEmptySlot() const { return std::ranges::any_of(entries, &TimedChestEntry::IsEmpty); }

bool TimedChestValue::GetIsAllSlotsEmpty() const { return std::ranges::all_of(entries, &TimedChestEntry::IsEmpty); }

}  // namespace PlayerProgress
