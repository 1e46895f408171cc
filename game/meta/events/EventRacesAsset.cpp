/*
 * Turns spreadsheet rows into races and picks out the races of one event. Cells are read by
 * position, 0 to 14, so moving a column in the sheet means changing `Create`.
 */
#include "game/meta/events/EventRacesAsset.hpp"

#include "engine/base/Registration.hpp"
#include "game/meta/tables/TableRows.hpp"

ASSET(EventRacesAsset, engine::ConfigAsset);

EventRace EventRace::Create(const std::vector<std::string>& row) {
  const TableRows::Cells cells(row);
  std::vector<Rarity> rarities;
  // An unknown word becomes NONE and is not dropped, so the list keeps its length.
  for (const std::string& word : cells.words(11))
    rarities.push_back(engine::parse<Rarity>(word).value_or(Rarity::NONE));
  // Of the range in cell 4 only the upper end is kept, while cell 10 supplies both ends of the
  // bots' power.
  return {.eventRaceID = cells.text(0),
      .eventID = cells.text(1),
      .unlockedBy = cells.text(2),
      .playerCount = cells.integerOrZero(3),
      .positionRangeToComplete = cells.range(4).max,
      .rewardGroup = cells.text(5),
      .site = cells.text(6),
      .skyBox = cells.text(7),
      .blockGroup = cells.text(8),
      .botGroup = cells.text(9),
      .botPowerRangeMinInPercent = cells.range(10).min,
      .botPowerRangeMaxInPercent = cells.range(10).max,
      .gadgetRarities = std::move(rarities),
      .skillLevelIncrease = cells.integerOrZero(12),
      .skillLevelDecrease = cells.integerOrZero(13),
      .gadgetRecommendations = cells.words(14)};
}

std::vector<EventRace> EventRacesAsset::GetRaces(std::string_view eventID) const {
  return TableRows::all(values, TableRows::where(&EventRace::eventID, eventID));
}
