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

// The track that each location of the races plays: "XFiles/Audio/LocationToMusicAsset".
class LocationToMusicAsset : public engine::ConfigAsset {
public:
  std::vector<LocationToMusic> locationToMusics;
  FIELDS(locationToMusics)

  // Case does not count. An empty row for an unknown location.
  LocationToMusic Get(std::string_view location) const;
};
