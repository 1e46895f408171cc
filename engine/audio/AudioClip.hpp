#pragma once

#include "engine/content/Asset.hpp"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace engine {

// The samples of a sound. They never change, so the audio thread may read them.
struct SoundData {
  int sampleRate = 44100;
  int channels = 1;
  std::vector<std::int16_t> samples;  // of all channels in turn: left, right, left and so on

  std::size_t frameCount() const { return samples.size() / static_cast<std::size_t>(channels); }
};

// A sound. It is completely in memory once it is loaded.
class AudioClip : public AssetObject {
public:
  AudioClip() = default;
  explicit AudioClip(SoundData data);
  // Reads a wave file of 8, 16, 24 or 32 bit or float samples with one or two channels; anything else throws
  // std::runtime_error.
  static Asset<AudioClip> fromWave(std::span<const std::uint8_t> file);

  // In seconds.
  float length() const;
  int sampleRate() const { return data_->sampleRate; }
  int channels() const { return data_->channels; }
  const std::vector<std::int16_t>& samples() const { return data_->samples; }
  const std::shared_ptr<const SoundData>& data() const { return data_; }

private:
  std::shared_ptr<const SoundData> data_ = std::make_shared<SoundData>();
};

}  // namespace engine
