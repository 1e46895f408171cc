#include "engine/audio/SoundMixer.hpp"

#include "engine/base/Math.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

namespace {

constexpr float loudest = 0.89f;          // 1 dB below full scale, because a loudspeaker's curve goes above the samples
constexpr float volumeStep = 1.0f / 256;  // a full change takes 6 ms

float sampleAt(const SoundData& data, std::size_t frame, std::size_t side) {
  const auto channels = static_cast<std::size_t>(data.channels);
  return static_cast<float>(data.samples[frame * channels + std::min(side, channels - 1)]) / 32768;
}

}  // namespace

void SoundMixer::start(std::uint32_t sound, std::shared_ptr<const SoundData> data, const SoundSettings& settings) {
  send({Change::Kind::Start, sound, settings, 0, std::move(data)});
}

void SoundMixer::change(std::uint32_t sound, const SoundSettings& settings) {
  send({Change::Kind::Settings, sound, settings, 0, nullptr});
}

void SoundMixer::stop(std::uint32_t sound) { send({Change::Kind::Stop, sound, {}, 0, nullptr}); }

void SoundMixer::setLowPass(float frequency) { send({Change::Kind::LowPass, 0, {}, frequency, nullptr}); }

void SoundMixer::send(Change change) {
  if (!listening_) return;
  const std::lock_guard guard(lock_);
  sent_.push_back(std::move(change));
}

void SoundMixer::take(Change& change) {
  if (change.kind == Change::Kind::LowPass) {
    lowPass_ = change.lowPass >= openLowPass
                   ? 1
                   : 1 - std::exp(-2 * pi * std::max(change.lowPass, 10.0f) / static_cast<float>(sampleRate));
    return;
  }
  if (change.kind == Change::Kind::Start) {
    voices_.push_back({change.sound, std::move(change.data), change.settings, 0, change.settings.volume, false});
    return;
  }
  for (Voice& voice : voices_) {
    if (voice.sound != change.sound) continue;
    if (change.kind == Change::Kind::Stop)
      voice.ending = true;
    else
      voice.settings = change.settings;
  }
}

void SoundMixer::mix(std::span<float> stereo) {
  {
    const std::lock_guard guard(lock_);
    std::swap(sent_, taken_);
  }
  for (Change& change : taken_) take(change);
  taken_.clear();

  std::fill(stereo.begin(), stereo.end(), 0.0f);
  std::erase_if(voices_, [&](Voice& voice) { return !play(voice, stereo); });
  filter(stereo);
  limit(stereo);
}

// Turns everything down when many loud sounds play at once, and gradually up again. Without it the sum would be cut off
// and crackle.
void SoundMixer::limit(std::span<float> stereo) {
  for (float& sample : stereo) {
    gain_ = std::min(gain_ + 0.5f / sampleRate, loudest / std::max(std::abs(sample), loudest));
    sample *= gain_;
  }
}

// Adds a sound to the stream. Returns false when the sound is over.
bool SoundMixer::play(Voice& voice, std::span<float> stereo) {
  const SoundData& data = *voice.data;
  const std::size_t frames = data.frameCount();
  if (frames == 0) return false;
  const double step = std::max(voice.settings.pitch, 0.0f) * static_cast<double>(data.sampleRate) / sampleRate;
  const float wanted = voice.ending || step == 0 ? 0 : voice.settings.volume;
  for (std::size_t i = 0; i + 1 < stereo.size(); i += 2) {
    const auto frame = static_cast<std::size_t>(voice.position);
    const float part = static_cast<float>(voice.position - static_cast<double>(frame));
    const std::size_t next = frame + 1 < frames ? frame + 1 : voice.settings.loop ? 0 : frame;
    for (std::size_t side = 0; side < 2; ++side) {
      const float here = sampleAt(data, frame, side);
      stereo[i + side] += (here + (sampleAt(data, next, side) - here) * part) * voice.volume;
    }
    voice.volume = moveTowards(voice.volume, wanted, volumeStep);
    if (voice.ending && voice.volume == 0) return false;
    voice.position += step;
    if (voice.position < static_cast<double>(frames)) continue;
    if (!voice.settings.loop) return false;
    voice.position = std::fmod(voice.position, static_cast<double>(frames));
  }
  return true;
}

// Two simple low-pass filters in a row. They also run while everything passes, so that they can start without a click.
void SoundMixer::filter(std::span<float> stereo) {
  for (std::size_t i = 0; i < stereo.size(); ++i)
    for (float& state : filtered_[i % 2])
      stereo[i] = state = lowPass_ == 1 ? stereo[i] : state + (stereo[i] - state) * lowPass_;
}

}  // namespace engine
