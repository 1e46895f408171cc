#pragma once

#include "engine/content/Asset.hpp"
#include "game/presentation/audio/AudioClips.hpp"

#include <vector>

// Lists the sounds that are loaded at the start, because they must play without a delay.
class AudioBaseAsset : public engine::ConfigAsset {
public:
  std::vector<AudioEffectClips> effectClips;
  FIELDS(effectClips)
};
