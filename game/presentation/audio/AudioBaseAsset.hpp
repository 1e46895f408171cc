#pragma once

#include "engine/content/Asset.hpp"
#include "game/presentation/audio/AudioClips.hpp"

#include <vector>

// The sounds that must play at once and are therefore loaded at the start.
class AudioBaseAsset : public engine::ConfigAsset {
public:
  std::vector<AudioEffectClips> effectClips;
  FIELDS(effectClips)
};
