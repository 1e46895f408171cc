/*
 * Turns spreadsheet rows into difficulty records, in either of two column layouts, and looks
 * records up by a position that may lie outside the table.
 */
#include "game/meta/tables/DifficultyConfigAsset.hpp"

#include "engine/base/Registration.hpp"
#include "game/meta/tables/TableRows.hpp"
#include "game/util/Tools.hpp"

namespace GameSettings {

ASSET(DifficultyConfigAsset, engine::ConfigAsset);

DifficultyConfig DifficultyConfig::Create(const std::vector<std::string>& row) {
  const TableRows::Cells cells(row);
  RarityFlag rarities{};
  // Cell 5 can hold several words, which add up: "Common" and "Epic" give 1 + 4 = 5, EpicCommon.
  // Other words add nothing.
  for (const std::string& word : cells.words(5))
    for (const RarityFlag flag : {RarityFlag::Common, RarityFlag::Rare, RarityFlag::Epic})
      if (word == engine::nameOf(flag)) rarities = Tools::flagSet(rarities, flag);
  return {.botGroups = cells.text(2),
      .raceNumber = cells.integer(1),
      .maxPower = cells.integer(3),
      .minPower = cells.integer(4),
      .rarity = rarities,
      .botSkillLevelIncrease = cells.integer(6),
      .botSkillLevelDecrease = cells.integer(7)};
}

DifficultyConfig DifficultyConfig::Create_1_7_0(const std::vector<std::string>& row) {
  const TableRows::Cells cells(row);
  return {.racesUnlocked = cells.integerOrZero(1),
      .roundBotGroups = {cells.text(2), cells.text(3), cells.text(4)},
      .botGroups = cells.text(5)};
}

DifficultyConfig DifficultyConfigAsset::GetClamped(std::int32_t index) const {
  // Without this, the upper bound below would be -1, and `std::clamp` is undefined when it lies
  // under the lower one. With 10 rows, index 12 gives row 9.
  if (configs.empty()) return {};
  return configs[static_cast<std::size_t>(std::clamp(index, 0, static_cast<std::int32_t>(configs.size()) - 1))];
}

}  // namespace GameSettings
