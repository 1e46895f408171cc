/*
 * Finds the music for a location by a linear search, in which the first of several matching rows
 * wins.
 */
#include "game/presentation/audio/LocationToMusicAsset.hpp"

#include "engine/base/LowerCase.hpp"
#include "engine/base/Registration.hpp"

ASSET(LocationToMusicAsset, engine::ConfigAsset);

LocationToMusic LocationToMusicAsset::Get(std::string_view location) const {
  for (const LocationToMusic& row : locationToMusics)
    if (engine::equalIgnoringCase(row.location, location)) return row;
  return {};
}
