#pragma once

#include "engine/content/Asset.hpp"
#include "game/meta/tables/Rarity.hpp"

#include <string>
#include <string_view>
#include <vector>

struct EventRace {
  std::string eventRaceID;
  std::string eventID;
  std::string unlockedBy;
  std::int32_t playerCount = 0;
  std::int32_t positionRangeToComplete = 0;  // the last place with which the race counts as completed
  std::string rewardGroup;
  std::string site;
  std::string skyBox;
  std::string blockGroup;
  std::string botGroup;
  // The range of the bots' power, in percent of the player's.
  std::int32_t botPowerRangeMinInPercent = 0;
  std::int32_t botPowerRangeMaxInPercent = 0;
  std::vector<Rarity> gadgetRarities;  // rarities of the bots' gadgets
  std::int32_t skillLevelIncrease = 0;
  std::int32_t skillLevelDecrease = 0;
  std::vector<std::string> gadgetRecommendations;
  FIELDS(eventRaceID,
      eventID,
      unlockedBy,
      playerCount,
      positionRangeToComplete,
      rewardGroup,
      site,
      skyBox,
      blockGroup,
      botGroup,
      botPowerRangeMinInPercent,
      botPowerRangeMaxInPercent,
      gadgetRarities,
      skillLevelIncrease,
      skillLevelDecrease,
      gadgetRecommendations)

  // Reads a row of a spreadsheet.
  static EventRace Create(const std::vector<std::string>& row);
};

// The races of all timed events.
class EventRacesAsset : public engine::ConfigAsset {
public:
  std::vector<EventRace> values;
  FIELDS(values)

  std::vector<EventRace> GetRaces(std::string_view eventID) const;
};
