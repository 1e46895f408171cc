/*
 * Turns the bytes of a wave file into 16-bit samples. The loader hands a file to `fromWave`, which
 * checks the header, finds the format and the samples by chunk name, converts every sample, and
 * leaves the last checks to the constructor. Input that doesn't fit ends in an exception before a
 * clip exists, so nobody gets a half-filled one.
 */
#include "engine/audio/AudioClip.hpp"

#include "engine/content/AssetLoaders.hpp"

#include <algorithm>
#include <bit>
#include <cmath>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

namespace engine {

ASSET(AudioClip, AssetObject);
ASSET_LOADER(
    ".wav", AudioClip, [](const AssetFile& file, Asset<AssetObject>& made) { made = AudioClip::fromWave(file.bytes); });

namespace {

using Bytes = std::span<const std::uint8_t>;

// Reads a little-endian number of up to 4 bytes, the lowest byte first: 0x44 0xAC gives 0xAC44,
// which is 44100.
std::uint32_t number(Bytes bytes, std::size_t offset, std::size_t size) {
  if (offset + size > bytes.size()) throw std::runtime_error("the wave file is cut off");
  std::uint32_t value = 0;
  for (std::size_t i = 0; i < size; ++i) value |= static_cast<std::uint32_t>(bytes[offset + i]) << (8 * i);
  return value;
}

bool named(Bytes bytes, std::size_t offset, std::string_view name) {
  return offset + name.size() <= bytes.size() &&
         std::equal(name.begin(), name.end(), bytes.begin() + static_cast<std::ptrdiff_t>(offset));
}

// Returns the data of the first chunk with this name.
Bytes findChunk(Bytes file, std::string_view name) {
  for (std::size_t offset = 12; offset + 8 <= file.size();) {
    const std::size_t size = number(file, offset + 4, 4);
    if (named(file, offset, name)) {
      // The loop's condition keeps this subtraction from going below zero.
      if (size > file.size() - offset - 8) throw std::runtime_error("the wave file is cut off");
      return file.subspan(offset + 8, size);
    }
    // Chunks start at even offsets, so an odd one is followed by a filler byte: a size of 5 moves
    // on by 14.
    offset += 8 + size + size % 2;
  }
  throw std::runtime_error("the wave file has no part \"" + std::string(name) + "\"");
}

std::int16_t floatSample(std::uint32_t bits) {
  const float value = std::bit_cast<float>(bits);
  // `clamp` lets NaN through, and `lround` has no defined result for it.
  if (std::isnan(value)) return 0;
  return static_cast<std::int16_t>(std::lround(std::clamp(value, -1.0f, 1.0f) * 32767));
}

}  // namespace

AudioClip::AudioClip(SoundData data) {
  // This comes first because `frameCount` divides by the number of channels.
  if (data.sampleRate <= 0 || data.channels < 1 || data.channels > 2)
    throw std::runtime_error("a sound needs a sample rate and one or two channels");
  // Drops an incomplete last frame: 5 stereo samples make 2 frames, so 4 remain.
  data.samples.resize(data.frameCount() * static_cast<std::size_t>(data.channels));
  data_ = std::make_shared<const SoundData>(std::move(data));
}

Asset<AudioClip> AudioClip::fromWave(Bytes file) {
  if (!named(file, 0, "RIFF") || !named(file, 8, "WAVE")) throw std::runtime_error("this is no wave file");
  const Bytes format = findChunk(file, "fmt ");
  std::uint32_t encoding = number(format, 0, 2);
  // The extensible format keeps its real encoding further back, at the start of its sub-format.
  if (encoding == 0xFFFE) encoding = number(format, 24, 2);
  const std::uint32_t bits = number(format, 14, 2);
  const bool isFloat = encoding == 3 && bits == 32;
  const bool isWhole = encoding == 1 && (bits == 8 || bits == 16 || bits == 24 || bits == 32);
  if (!isFloat && !isWhole) throw std::runtime_error("the wave file's samples are of an unknown kind");

  SoundData data;
  data.channels = static_cast<int>(number(format, 2, 2));
  // The limit keeps the cast from turning negative. A rate of 0 stays 0 and is refused by the
  // constructor.
  data.sampleRate = static_cast<int>(std::min(number(format, 4, 4), 1u << 20));
  const Bytes samples = findChunk(file, "data");
  const std::size_t size = bits / 8;
  data.samples.resize(samples.size() / size);
  for (std::size_t i = 0; i < data.samples.size(); ++i) {
    if (isFloat)
      data.samples[i] = floatSample(number(samples, i * size, size));
    else if (bits == 8)  // 8-bit samples have no sign
      data.samples[i] = static_cast<std::int16_t>((samples[i] - 128) * 256);
    else
      data.samples[i] = static_cast<std::int16_t>(number(samples, (i + 1) * size - 2, 2));
  }
  return new AudioClip(std::move(data));
}

float AudioClip::length() const {
  return static_cast<float>(static_cast<double>(data_->frameCount()) / data_->sampleRate);
}

}  // namespace engine
