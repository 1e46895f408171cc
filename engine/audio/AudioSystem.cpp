/*
 * Connects the one mixer to the sound device and keeps the list of sources with unfinished sounds.
 * The device's callback pulls samples from the mixer on the audio thread, while `step` moves the
 * sources' clocks on the caller's thread, whether or not a device is open.
 */
#include "engine/audio/AudioSystem.hpp"

#include "engine/audio/AudioSource.hpp"
#include "engine/base/Log.hpp"

#include <SDL.h>

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

namespace engine {

namespace {

SDL_AudioDeviceID device = 0;
bool suspended = false;
bool resumed = false;  // since the last step
std::uint32_t lastSound = 0;
std::vector<AudioSource*> sources;  // a removed source is null until the next step

// SDL gives the size in bytes: 1024 frames of two floats are 8192 bytes, so 2048 values.
void fill(void* mixer, Uint8* bytes, int size) {
  static_cast<SoundMixer*>(mixer)->mix(
      {reinterpret_cast<float*>(bytes), static_cast<std::size_t>(size) / sizeof(float)});
}

}  // namespace

void AudioSystem::open(bool audible) {
  if (!audible || device != 0) return;
  SDL_AudioSpec wanted{};
  wanted.freq = SoundMixer::sampleRate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = 2;
  wanted.samples = 1024;
  wanted.callback = fill;
  wanted.userdata = &mixer();
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return logWarning(std::string("No sound: ") + SDL_GetError());
  device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (device == 0) {
    logWarning(std::string("No sound: ") + SDL_GetError());
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return;
  }
  // SDL opens a device paused, so the mixer already listens when the first callback comes.
  mixer().setListening(true);
  SDL_PauseAudioDevice(device, 0);
}

void AudioSystem::close() {
  if (device == 0) return;
  mixer().setListening(false);
  SDL_CloseAudioDevice(std::exchange(device, 0));
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void AudioSystem::pause(bool paused) {
  if (device != 0) SDL_PauseAudioDevice(device, paused ? 1 : 0);
  // Only a change from suspended to running counts, so a repeated `pause(false)` skips no frame.
  if (std::exchange(suspended, paused) && !paused) resumed = true;
}

void AudioSystem::step(double realSeconds) {
  // The first frame after a pause is as long as the pause, so it is skipped.
  if (std::exchange(resumed, false) || suspended) return;
  for (std::size_t i = 0; i < sources.size(); ++i)
    if (sources[i] && !sources[i]->advance(realSeconds)) sources[i] = nullptr;
  std::erase(sources, nullptr);
}

SoundMixer& AudioSystem::mixer() {
  static SoundMixer mixer;
  return mixer;
}

// Counts before it returns, so the first number is 1 and 0 can mean no sound.
std::uint32_t AudioSystem::newSound() { return ++lastSound; }

void AudioSystem::add(AudioSource& source) {
  // A source listed twice would be advanced twice in each step, and its clocks would run at double
  // speed.
  if (std::find(sources.begin(), sources.end(), &source) == sources.end()) sources.push_back(&source);
}

void AudioSystem::remove(AudioSource& source) { std::replace(sources.begin(), sources.end(), &source, {}); }

}  // namespace engine
