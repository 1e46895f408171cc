#include "Recipes.hpp"

#include "engine/base/Math.hpp"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstring>
#include <map>
#include <sstream>

namespace {

// For Noise, the frequency is the one above which it is damped.
ENUM(Wave, std::uint8_t, Sine, Triangle, Square, Saw, Noise)

// Times are in seconds, frequencies in hertz.
struct Tone {
  Wave wave = Wave::Sine;
  float start = 0;
  float duration = 0.2f;
  float frequency = 440;
  float toFrequency = 0;  // the frequency at the end; 0: it does not change
  float volume = 0.5f;
  float attack = 0.005f;
  float release = 0.05f;
  float vibrato = 0;  // share of the frequency, six times a second
  float decay = 0;    // seconds in which it falls to about a third, like a plucked string; 0: it does not fall
  float cutOff = 0;   // frequencies above this are damped; 0: none
  FIELDS(wave, start, duration, frequency, toFrequency, volume, attack, release, vibrato, decay, cutOff)
};

// One voice of a piece of music. Each word of `notes` is a step: a note such as "F#4" or "Bb2", a chord such as
// "C4+E4", "x" for the tone at its own frequency, "-" to hold the last one, or "." for a rest. "|" has no effect and
// only structures the text. If the recipe has a length, the notes repeat until it is full.
struct Tune {
  Tone tone;           // starts when the tune does; a change of frequency keeps its ratio
  float step = 0.25f;  // seconds
  std::string notes;
  FIELDS(tone, step, notes)
};

struct SoundRecipe {
  std::vector<Tone> tones;
  std::vector<Tune> tunes;
  float pitch = 1;   // factor for every frequency, to make several versions of a sound
  float volume = 1;  // factor for every volume, to make several sounds equally loud
  std::int32_t sampleRate = 22050;
  float length = 0;  // 0: until the last tone ends; what is longer continues at the beginning, for loops
  FIELDS(tones, tunes, pitch, volume, sampleRate, length)
};

// Returns 0 if `note` is not a note.
float frequencyOf(std::string_view note) {
  constexpr std::string_view scale = "C D EF G A B";
  const std::size_t semitone = note.empty() ? scale.npos : scale.find(note.front());
  const std::string_view sign = note.size() == 3 ? note.substr(1, 1) : "";
  if (semitone == scale.npos || note.size() != 2 + sign.size() || !std::isdigit(note.back())) return 0;
  if (!sign.empty() && sign != "#" && sign != "b") return 0;
  const int fromA4 = static_cast<int>(semitone) + (sign == "#") - (sign == "b") - 9 + (note.back() - '4') * 12;
  return 440 * std::exp2(static_cast<float>(fromA4) / 12);
}

void addTones(const Tune& tune, float loopLength, std::vector<Tone>& tones) {
  std::vector<std::string> words;
  std::istringstream notes(tune.notes);
  for (std::string word; notes >> word;)
    if (word != "|") words.push_back(word);
  const std::size_t steps = loopLength > 0 && !words.empty() ? std::lround(loopLength / tune.step) : words.size();

  std::size_t sounding = tones.size();  // the first tone of the last chord
  for (std::size_t i = 0; i < steps; ++i) {
    const std::string& word = words[i % words.size()];
    if (word == "-") {
      for (std::size_t held = sounding; held < tones.size(); ++held) tones[held].duration += tune.step;
      continue;
    }
    sounding = tones.size();
    std::istringstream chord(word == "." ? "" : word);
    for (std::string note; std::getline(chord, note, '+');) {
      Tone& tone = tones.emplace_back(tune.tone);
      tone.start += static_cast<float>(i) * tune.step;
      if (note != "x") tone.frequency = frequencyOf(note);
      tone.toFrequency *= tone.frequency / tune.tone.frequency;
    }
  }
}

constexpr std::size_t periodSize = 2048;
using Period = std::vector<float>;  // the samples of one period, and the first one again

// Adds up the harmonics of a wave, which are whole multiples of its frequency. Those above half the sample rate must be
// left out, because they would be heard as false notes.
Period makePeriod(Wave wave, int harmonics) {
  static const std::vector<float> sine = [] {
    std::vector<float> samples(periodSize);
    for (std::size_t i = 0; i < periodSize; ++i)
      samples[i] = std::sin(static_cast<float>(i) * 2 * engine::pi / periodSize);
    return samples;
  }();
  const auto volumeOf = [wave](int harmonic) {
    const auto n = static_cast<float>(harmonic);
    const bool odd = harmonic % 2 == 1;
    switch (wave) {
      case Wave::Triangle: return odd ? (harmonic % 4 == 1 ? 8 : -8) / (engine::pi * engine::pi * n * n) : 0;
      case Wave::Square: return odd ? 4 / (engine::pi * n) : 0;
      case Wave::Saw: return -2 / (engine::pi * n);
      default: return harmonic == 1 ? 1.0f : 0.0f;
    }
  };
  Period period(periodSize + 1);
  for (int harmonic = 1; harmonic <= harmonics; ++harmonic)
    if (const float volume = volumeOf(harmonic); volume != 0)
      for (std::size_t i = 0; i <= periodSize; ++i)
        period[i] += volume * sine[i * static_cast<std::size_t>(harmonic) % periodSize];
  return period;
}

// The periods that the tones of one sound share, by wave and number of harmonics.
using Periods = std::map<std::pair<Wave, int>, Period>;

const Period& periodFor(const Tone& tone, float rate, Periods& periods) {
  constexpr float mostHarmonics = periodSize / 8;
  const float highest = std::max(tone.frequency, tone.toFrequency) * (1 + tone.vibrato);
  const int harmonics = static_cast<int>(std::clamp(rate / 2 / highest, 1.0f, mostHarmonics));
  Period& period = periods[{tone.wave, harmonics}];
  if (period.empty()) period = makePeriod(tone.wave, harmonics);
  return period;
}

float sampleAt(const Period& period, double phase) {
  const double place = (phase - std::floor(phase)) * periodSize;
  const auto i = static_cast<std::size_t>(place);
  return period[i] + (period[i + 1] - period[i]) * static_cast<float>(place - static_cast<double>(i));
}

float nextNoise(std::uint32_t& random) {
  random = random * 1664525u + 1013904223u;
  return static_cast<float>(random >> 8) / 8388608.0f - 1;
}

void play(const Tone& tone, float rate, Periods& periods, std::vector<float>& samples) {
  const auto count = static_cast<std::size_t>(tone.duration * rate);
  const auto first = static_cast<std::size_t>(tone.start * rate);
  const float to = tone.toFrequency > 0 ? tone.toFrequency : tone.frequency;
  // Both change by equal ratios, because that is heard as an even change.
  const double glide = std::pow(double{to / tone.frequency}, 1.0 / static_cast<double>(count));
  const float fading = tone.decay > 0 ? std::exp(-1 / (tone.decay * rate)) : 1;
  const bool isNoise = tone.wave == Wave::Noise;
  const Period* const period = isNoise ? nullptr : &periodFor(tone, rate, periods);
  auto random = static_cast<std::uint32_t>(first) + 1;
  double phase = 0, pitch = tone.frequency;
  float volume = tone.volume, dulled = 0;
  for (std::size_t i = 0; i < count; ++i) {
    const float time = static_cast<float>(i) / rate;
    const float envelope = std::min({1.0f,
        tone.attack > 0 ? time / tone.attack : 1.0f,
        tone.release > 0 ? (tone.duration - time) / tone.release : 1.0f});
    const float cutOff = isNoise ? static_cast<float>(pitch) : tone.cutOff;
    const float wave = isNoise ? nextNoise(random) : sampleAt(*period, phase);
    dulled += (wave - dulled) * (cutOff > 0 ? cutOff / (cutOff + rate / 2 / engine::pi) : 1);
    samples[(first + i) % samples.size()] += dulled * envelope * volume;
    phase += pitch * (tone.vibrato > 0 ? 1 + tone.vibrato * std::sin(time * 6 * 2 * engine::pi) : 1) / rate;
    pitch *= glide;
    volume *= fading;
  }
}

// Makes a wave file with two bytes per sample and one channel.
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
  // The lowest three bits stay 0, which makes the archive a seventh smaller. The noise that this adds is 60 dB softer
  // than the music.
  for (std::size_t i = 0; i < samples.size(); ++i) {
    const auto sample = static_cast<std::int16_t>(std::lround(samples[i] * 4095) * 8);
    std::memcpy(&bytes[sizeof header + i * 2], &sample, 2);
  }
  return bytes;
}

}  // namespace

std::vector<std::uint8_t> makeSound(const engine::JsonValue& json) {
  auto recipe = readRecipe<SoundRecipe>(json);
  for (const Tune& tune : recipe.tunes) {
    if (tune.step < 0.001f) json.fail("the steps of a tune need a length");
    addTones(tune, recipe.length, recipe.tones);
  }
  float length = recipe.length;
  for (Tone& tone : recipe.tones) {
    tone.frequency *= recipe.pitch;
    tone.toFrequency *= recipe.pitch;
    tone.volume *= recipe.volume;
    if (tone.frequency <= 0 || tone.duration <= 0 || tone.start < 0)
      json.fail("a tone needs a frequency or a note, and a duration");
    if (recipe.length <= 0) length = std::max(length, tone.start + tone.duration);
  }
  if (length <= 0 || length > 600 || recipe.sampleRate < 8000 || recipe.sampleRate > 48000)
    json.fail("a sound lasts up to 600 seconds at 8000 to 48000 samples a second");

  const float rate = static_cast<float>(recipe.sampleRate);
  std::vector<float> samples(static_cast<std::size_t>(std::ceil(length * rate)));
  Periods periods;
  for (const Tone& tone : recipe.tones) play(tone, rate, periods, samples);
  if (std::ranges::any_of(samples, [](float sample) { return std::abs(sample) > 1; }))
    json.fail("the tones together are too loud");
  return writeWave(samples, static_cast<std::uint32_t>(recipe.sampleRate));
}
