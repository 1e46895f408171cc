/*
 * Keeps a clock for every sound it plays and sends the mixer the matching commands. `begin`
 * numbers a sound, starts it in the mixer and registers the source with `AudioSystem`, which then
 * calls `advance` until no voice is left. The end of a sound is worked out from these clocks and
 * never asked of the mixer, so it comes without a device too.
 */
#include "engine/audio/AudioSource.hpp"

#include "engine/audio/AudioSystem.hpp"
#include "engine/base/Math.hpp"
#include "engine/base/Registration.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

COMPONENT(AudioSource, Behaviour);
OPERATION(AudioSource, play);
OPERATION(AudioSource, stop);
OPERATION(AudioSource, pause);
OPERATION(AudioSource, unpause);
OPERATION(AudioSource, setVolume);

// `AudioSystem` holds a plain pointer to this source, which must be gone before the object is.
AudioSource::~AudioSource() { stop(); }

void AudioSource::onEnable() {
  if (playOnStart_) play();
}

void AudioSource::onDisable() { stop(); }

void AudioSource::setClip(Asset<AudioClip> clip) {
  if (clip == clip_) return;
  end(clipVoice_);
  clip_ = std::move(clip);
}

void AudioSource::setVolume(float volume) {
  volume_ = clamp01(volume);
  tellMixer();
}

void AudioSource::setPitch(float pitch) {
  pitch_ = std::max(pitch, 0.0f);
  tellMixer();
}

void AudioSource::setLoop(bool loop) {
  loop_ = loop;
  tellMixer();
}

void AudioSource::play() {
  end(clipVoice_);
  // If `begin` refuses, the voice stays empty, with sound 0, and later changes pass it over.
  if (clip_) clipVoice_ = begin(*clip_, 1, false);
}

void AudioSource::stop() {
  end(clipVoice_);
  for (Voice& voice : oneShots_) end(voice);
  oneShots_.clear();
  AudioSystem::remove(*this);
}

void AudioSource::pause() {
  changeVoices([](Voice& voice) { voice.paused = true; });
}

void AudioSource::unpause() {
  changeVoices([](Voice& voice) { voice.paused = false; });
}

bool AudioSource::isPlaying() const { return clipVoice_.sound != 0 && !clipVoice_.paused; }

float AudioSource::time() const { return static_cast<float>(clipVoice_.position); }

void AudioSource::playOneShot(const Asset<AudioClip>& clip, float volumeScale) {
  if (!clip) return;
  const Voice voice = begin(*clip, std::max(volumeScale, 0.0f), true);
  if (voice.sound != 0) oneShots_.push_back(voice);
}

AudioSource::Voice AudioSource::begin(const AudioClip& clip, float volumeScale, bool oneShot) {
  // A clip without samples has length 0, and looping it would make the position NaN in `advance`.
  if (!activeAndEnabled() || clip.samples().empty()) return {};
  const Voice voice{AudioSystem::newSound(), clip.length(), 0, volumeScale, oneShot, false};
  AudioSystem::mixer().start(voice.sound, clip.data(), settingsOf(voice));
  AudioSystem::add(*this);
  return voice;
}

void AudioSource::end(Voice& voice) {
  if (voice.sound != 0) AudioSystem::mixer().stop(voice.sound);
  voice = {};
}

SoundSettings AudioSource::settingsOf(const Voice& voice) const {
  // A pause reaches the mixer as pitch 0: it fades the sound out and holds its position. A volume
  // of 0.5 and a scale of 0.5 give 0.25.
  return {volume_ * voice.volumeScale, voice.paused ? 0 : pitch_, loop_ && !voice.oneShot};
}

template <class Change> void AudioSource::changeVoices(const Change& change) {
  const auto apply = [&](Voice& voice) {
    if (voice.sound == 0) return;
    change(voice);
    AudioSystem::mixer().change(voice.sound, settingsOf(voice));
  };
  apply(clipVoice_);
  for (Voice& voice : oneShots_) apply(voice);
}

void AudioSource::tellMixer() {
  // Changes nothing in the voices, but sends their settings again with the present volume, pitch
  // and loop.
  changeVoices([](Voice&) {});
}

bool AudioSource::advance(double seconds) {
  // A sound that ends here ends in the mixer by itself.
  const auto isOver = [&](Voice& voice) {
    if (!voice.paused) voice.position += seconds * pitch_;
    if (voice.position < voice.length) return false;
    if (!loop_ || voice.oneShot) return true;
    // Keeps what goes beyond the end, even over several rounds: 10.3 in a clip of 4 seconds
    // becomes 2.3.
    voice.position = std::fmod(voice.position, voice.length);
    return false;
  };
  // The test for 0 is needed because an empty voice, with position and length 0, would count as
  // over.
  if (clipVoice_.sound != 0 && isOver(clipVoice_)) clipVoice_ = {};
  std::erase_if(oneShots_, isOver);
  return clipVoice_.sound != 0 || !oneShots_.empty();
}

}  // namespace engine
