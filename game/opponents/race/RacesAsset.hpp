#pragma once

#include "game/framework/config/SerializedConfigAsset.hpp"
#include "game/level/track/Site.hpp"

#include <cstdint>
#include <string>
#include <vector>

// The races of the game, in the order in which they unlock.
class RacesAsset : public SerializedConfigAsset {
public:
  // Texts that hold a value for each round, or several ids, separate them by ", ".
  struct Race {
    std::string raceID;
    std::string name;             // as the home screen shows it
    Site site{};                  // where it starts; None: where its location does
    std::string PreviewImage;     // a sprite, or empty
    std::string levelBackground;  // empty: the usual one
    std::string guideBefore;      // the guide to show first, unless it has been seen
    std::string location;         // theme and music
    bool isShuffleBlock = false;  // each round shuffles a block group of its own
    std::int32_t blockCountPerRound = 0;
    std::string blockGroupId;  // without shuffling
    std::int32_t likesRequirement = 0;
    std::string blockGroup_round1;
    std::string blockGroup_round2;
    std::string blockGroup_round3;
    std::string _playerCounts;         // the player included
    std::string _qualifyingPositions;  // how many qualify
    bool Used = false;                 // other players' runs are fetched for it
    std::string _gadgetRecommendations;
    FIELDS(raceID,
        name,
        site,
        PreviewImage,
        levelBackground,
        guideBefore,
        location,
        isShuffleBlock,
        blockCountPerRound,
        blockGroupId,
        likesRequirement,
        blockGroup_round1,
        blockGroup_round2,
        blockGroup_round3,
        _playerCounts,
        _qualifyingPositions,
        Used,
        _gadgetRecommendations)

    // The texts above as lists, by round. A piece that is no whole number throws std::invalid_argument.
    const std::vector<std::int32_t>& PlayerCounts() const;
    const std::vector<std::int32_t>& QualifyingPositions() const;
    const std::vector<std::string>& GadgetRecommendations() const;

    // From a line of the table's sheet: as it is laid out now (nine cells at least), and as it was in version 1.7.0.
    static Race Create(const std::vector<std::string>& cells);
    static Race Create_1_7_0(const std::vector<std::string>& cells);

    // What the local pool holds of other players' runs; not stored.
    std::int32_t nonSeedDataGhostCount = 0;
    std::int32_t nonSeedDataGhostUniqueSpotsCount = 0;
    std::int64_t largestTimestamp = 0;  // of the last pack received

    // Filled at their first use.
    mutable std::vector<std::int32_t> playerCounts;
    mutable std::vector<std::int32_t> qualifyingPositions;
    mutable std::vector<std::string> gadgetRecommendations;
  };

  struct Location {
    Site site{};
    std::vector<Race> races;
    FIELDS(site, races)
  };

  std::vector<Location> Locations;
  FIELDS(Locations)

  // The game plays those of the first location.
  const std::vector<Race>& playedRaces() const { return Locations.at(0).races; }
  // Among the played races; -1 when there is none.
  std::int32_t GetRaceIndex(std::string_view raceID) const;
  // An empty row, with a warning, when there is none.
  Race GetRace(std::string_view raceID) const;
  // The names of the blocks of a round, in their order; all indexes from 0. A shuffled race draws them anew each time,
  // except where runs are replayed or bots record them: a run fits only the track that it was made on.
  std::vector<std::string> GetRaceBlocks(std::int32_t locationIndex, std::int32_t raceIndex, std::int32_t round) const;
};
