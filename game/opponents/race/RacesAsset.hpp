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
};
