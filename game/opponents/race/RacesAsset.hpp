#pragma once

#include "game/framework/config/SerializedConfigAsset.hpp"
#include "game/level/track/Site.hpp"

#include <cstdint>
#include <string>
#include <vector>

// The races of the game, in the order in which they are unlocked.
class RacesAsset : public SerializedConfigAsset {
public:
  // Texts with several values (one for each round, or several ids) separate them by ", ".
  struct Race {
    std::string raceID;
    std::string name;             // shown on the home screen
    Site site{};                  // the site where it starts; `None`: the site of its location
    std::string PreviewImage;     // name of a sprite, or empty
    std::string levelBackground;  // empty: the default background
    std::string guideBefore;      // id of the guide that is shown before the race, unless the player has seen it
    std::string location;         // selects theme and music
    bool isShuffleBlock = false;  // each round uses its own block group, shuffled
    std::int32_t blockCountPerRound = 0;
    std::string blockGroupId;  // used if the blocks are not shuffled
    std::int32_t likesRequirement = 0;
    std::string blockGroup_round1;
    std::string blockGroup_round2;
    std::string blockGroup_round3;
    std::string _playerCounts;         // including the player
    std::string _qualifyingPositions;  // number of runners that qualify
    bool Used = false;                 // runs of other players are downloaded for this race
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

    // The texts above as lists with one entry for each round. A part that is not an integer throws
    // std::invalid_argument.
    const std::vector<std::int32_t>& PlayerCounts() const;
    const std::vector<std::int32_t>& QualifyingPositions() const;
    const std::vector<std::string>& GadgetRecommendations() const;

    // These create a race from a row of the spreadsheet: in its present layout (at least nine cells), and in that of
    // version 1.7.0.
    static Race Create(const std::vector<std::string>& cells);
    static Race Create_1_7_0(const std::vector<std::string>& cells);

    // The runs of other players in the local database. Not stored with the race.
    std::int32_t nonSeedDataGhostCount = 0;
    std::int32_t nonSeedDataGhostUniqueSpotsCount = 0;
    std::int64_t largestTimestamp = 0;  // newest time stamp of the last package received

    // Filled when they are first used.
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

  // Returns the races of the first location, which are the ones that the game plays.
  const std::vector<Race>& playedRaces() const { return Locations.at(0).races; }
  // Returns the index among the played races, or -1 if there is no race with this id.
  std::int32_t GetRaceIndex(std::string_view raceID) const;
  // Returns an empty race and logs a warning if there is no race with this id.
  Race GetRace(std::string_view raceID) const;
  // Returns the names of the blocks of a round, in their order. All indexes start at 0. A shuffled race draws the
  // blocks anew each time, except if runs are replayed or bots record them, because a run only fits the track on which
  // it was recorded.
  std::vector<std::string> GetRaceBlocks(std::int32_t locationIndex, std::int32_t raceIndex, std::int32_t round) const;
};
