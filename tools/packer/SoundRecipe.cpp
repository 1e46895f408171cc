#include "Recipes.hpp"

#include "engine/base/Math.hpp"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace {

ENUM(Wave, std::uint8_t, Sine, Triangle, Square, Saw, Noise)

// Seconds and hertz.
struct Tone {
  Wave wave = Wave::Sine;
  float start = 0;
  float duration = 0.2f;
  float frequency = 440;
  float toFrequency = 0;  // 0: it stays
  float volume = 0.5f;
  float attack = 0.005f;
  float release = 0.05f;
  float vibrato = 0;  // part of the frequency, six times a second
  FIELDS(wave, start, duration, frequency, toFrequency, volume, attack, release, vibrato)
};

struct SoundRecipe {
  std::vector<Tone> tones;
  std::int32_t sampleRate = 22050;
  float length = 0;  // 0: to the end of the last tone; shorter than that, it wraps around for loops
  FIELDS(tones, sampleRate, length)
};

float waveAt(Wave wave, double phase, std::uint32_t& random) {
  const float t = static_cast<float>(phase - std::floor(phase));
  switch (wave) {
    case Wave::Sine: return std::sin(t * 2 * engine::pi);
    case Wave::Triangle: return 1 - 4 * std::abs(t - 0.5f);
    case Wave::Square: return t < 0.5f ? 1.0f : -1.0f;
    case Wave::Saw: return 2 * t - 1;
    case Wave::Noise: random = random * 1664525u + 1013904223u; return static_cast<float>(random >> 8) / 8388608.0f - 1;
  }
  return 0;
}

void play(const Tone& tone, float rate, std::vector<float>& samples) {
  const auto count = static_cast<std::size_t>(tone.duration * rate);
  const auto first = static_cast<std::size_t>(tone.start * rate);
  const float to = tone.toFrequency > 0 ? tone.toFrequency : tone.frequency;
  std::uint32_t random = 1;
  double phase = 0;
  for (std::size_t i = 0; i < count; ++i) {
    const float time = static_cast<float>(i) / rate;
    const float envelope = std::min({1.0f,
        tone.attack > 0 ? time / tone.attack : 1.0f,
        tone.release > 0 ? (tone.duration - time) / tone.release : 1.0f});
    samples[(first + i) % samples.size()] += waveAt(tone.wave, phase, random) * envelope * tone.volume;
    // Pitch is heard in steps of equal ratio.
    const float pitch = tone.frequency * std::pow(to / tone.frequency, time / tone.duration);
    phase += pitch * (1 + tone.vibrato * std::sin(time * 6 * 2 * engine::pi)) / rate;
  }
}

// Two zero-padded bytes a sample, one channel.
std::vector<std::uint8_t> writeWave(const std::vector<float>& samples, std::uint32_t rate) {
  struct {
    char riff[4] = {'R', 'I', 'F', 'F'};
    std::uint32_t fileSize = 0;
    char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
    std::uint32_t formatSize = 16;
    std::uint16_t format = 1, channels = 1;
    std::uint32_t sampleRate = 0, bytesPerSecond = 0;
    std::uint16_t blockSize = 2, bits = 16;
    char data[4] = {'d', 'a', 't', 'a'};
    std::uint32_t dataSize = 0;
  } header;
  header.sampleRate = rate;
  header.bytesPerSecond = rate * 2;
  header.dataSize = static_cast<std::uint32_t>(samples.size() * 2);
  header.fileSize = header.dataSize + sizeof header - 8;
  std::vector<std::uint8_t> bytes(sizeof header + header.dataSize);
  std::memcpy(bytes.data(), &header, sizeof header);
  for (std::size_t i = 0; i < samples.size(); ++i) {
    const auto sample = static_cast<std::int16_t>(std::lround(engine::clamp(samples[i], -1, 1) * 32767));
    std::memcpy(&bytes[sizeof header + i * 2], &sample, 2);
  }
  return bytes;
}

}  // namespace

std::vector<std::uint8_t> makeSound(const engine::JsonValue& json) {
  SoundRecipe recipe;
  engine::readJson(json, &recipe, engine::recordInfo<SoundRecipe>(), {nullptr, true});
  float length = recipe.length;
  for (const Tone& tone : recipe.tones) {
    if (tone.frequency <= 0 || tone.duration <= 0 || tone.start < 0)
      json.fail("a tone needs a frequency and a duration");
    if (recipe.length <= 0) length = std::max(length, tone.start + tone.duration);
  }
  if (length <= 0 || length > 600 || recipe.sampleRate < 8000 || recipe.sampleRate > 48000)
    json.fail("a sound lasts up to 600 seconds at 8000 to 48000 samples a second");

  const float rate = static_cast<float>(recipe.sampleRate);
  std::vector<float> samples(static_cast<std::size_t>(std::ceil(length * rate)));
  for (const Tone& tone : recipe.tones) play(tone, rate, samples);
  return writeWave(samples, static_cast<std::uint32_t>(recipe.sampleRate));
}
