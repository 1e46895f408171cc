#pragma once

#include "engine/audio/AudioClip.hpp"

#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

namespace engine {

struct SoundSettings {
  float volume = 1;
  float pitch = 1;  // at 0 the sound rests
  bool loop = false;
};

// Turns the sounds that are under way into one stream. The game's thread sends changes, another thread mixes; the lock
// is held only while the list of changes passes from hand to hand.
class SoundMixer {
public:
  static constexpr int sampleRate = 44100;
  // At this frequency and above everything passes.
  static constexpr float openLowPass = 22000;

  // Nothing is sent until somebody mixes.
  void setListening(bool listening) { listening_ = listening; }
  void start(std::uint32_t sound, std::shared_ptr<const SoundData> data, const SoundSettings& settings);
  void change(std::uint32_t sound, const SoundSettings& settings);
  void stop(std::uint32_t sound);
  void setLowPass(float frequency);

  // Fills in the next samples, left and right by turns.
  void mix(std::span<float> stereo);

private:
  struct Change {
    enum class Kind : std::uint8_t { Start, Settings, Stop, LowPass } kind;
    std::uint32_t sound = 0;
    SoundSettings settings;
    float lowPass = 0;
    std::shared_ptr<const SoundData> data;
  };
  struct Voice {
    std::uint32_t sound;
    std::shared_ptr<const SoundData> data;
    SoundSettings settings;
    double position = 0;  // in frames of the clip
    float volume = 0;     // follows the wanted one quickly, but without a click
    bool ending = false;
  };

  void send(Change change);
  void take(Change& change);
  static bool play(Voice& voice, std::span<float> stereo);
  void filter(std::span<float> stereo);
  void limit(std::span<float> stereo);

  bool listening_ = false;
  std::mutex lock_;
  std::vector<Change> sent_;

  // The mixing thread's own.
  std::vector<Change> taken_;
  std::vector<Voice> voices_;
  float lowPass_ = 1;  // share of the way to the input that the filter goes with each sample
  float gain_ = 1;
  float filtered_[2][2] = {};
};

}  // namespace engine
