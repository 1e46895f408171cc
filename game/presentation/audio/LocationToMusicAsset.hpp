#pragma once

#include "engine/content/Asset.hpp"
#include "game/presentation/audio/AudioClips.hpp"

#include <string>
#include <string_view>
#include <vector>

struct LocationToMusic {
  std::string location;
  BackgroundMusic music{};
  FIELDS(location, music)
};

// The track for each location of the races. The asset is "XFiles/Audio/LocationToMusicAsset".
class LocationToMusicAsset : public engine::ConfigAsset {
public:
  std::vector<LocationToMusic> locationToMusics;
  FIELDS(locationToMusics)

  // Ignores upper and lower case. Returns an empty row for an unknown location.
  LocationToMusic Get(std::string_view location) const;
};
