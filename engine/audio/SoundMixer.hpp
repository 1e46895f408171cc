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
  float pitch = 1;  // 0 halts the sound
  bool loop = false;
};

// Mixes all sounds that are playing into one stream. The main thread sends changes, and the audio thread mixes. The
// lock is held only while the list of changes is handed over.
class SoundMixer {
public:
  static constexpr int sampleRate = 44100;
  // At this frequency in hertz and above, the low-pass filter lets everything through.
  static constexpr float openLowPass = 22000;

  // While this is off nobody calls `mix`, so changes are dropped instead of collected.
  void setListening(bool listening) { listening_ = listening; }
  void start(std::uint32_t sound, std::shared_ptr<const SoundData> data, const SoundSettings& settings);
  void change(std::uint32_t sound, const SoundSettings& settings);
  void stop(std::uint32_t sound);
  void setLowPass(float frequency);

  // Writes the next samples, left and right in turn.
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
    double position = 0;  // in samples of one channel
    float volume = 0;     // moves to the wanted volume quickly, but without a click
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

  // Used only by the thread that mixes.
  std::vector<Change> taken_;
  std::vector<Voice> voices_;
  float lowPass_ = 1;  // how far the filter moves towards the input with each sample, from 0 to 1
  float gain_ = 1;
  float filtered_[2][2] = {};
};

}  // namespace engine
