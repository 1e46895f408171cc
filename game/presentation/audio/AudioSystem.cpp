/*
 * Plays short effects, one music track and one looping effect, each on audio sources of its own.
 * Short effects take turns on the sources gathered in `onCreate`. Music and looping effects are
 * loaded and faded by routines, and a stored handle lets a new request end the routine before it.
 * `targetVolume` links the parts: fades of the music aim for it, and the music returns to it when
 * a looping effect that lowered it is cleared.
 */
#include "game/presentation/audio/AudioSystem.hpp"

#include "engine/audio/AudioClip.hpp"
#include "engine/audio/AudioMixer.hpp"
#include "engine/audio/AudioSource.hpp"
#include "engine/base/Random.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/time/Time.hpp"
#include "game/framework/config/GeneralConfigsAsset.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoad.hpp"

#include <utility>

COMPONENT(AudioSystem, engine::Behaviour);
OPERATION(AudioSystem, playCoinCollecting);
OPERATION(AudioSystem, StopAllEffectSources);
OPERATION(AudioSystem, stopBackgroundMusic);
OPERATION(AudioSystem, ChangeMusicVolume);
OPERATION(AudioSystem, ChangeEffectsVolume);
OPERATION(AudioSystem, SetLoopingSoundVolume);
OPERATION(AudioSystem, stopEffectClip);

static constexpr float repeatDelay = 0.1f;  // seconds
static constexpr std::string_view lowPassName = "LowPassFilterFreq";

void AudioSystem::onCreate() {
  if (instance) Log::WriteError("multiple instances of AudioSystem");
  instance = this;
  for (engine::Transform* child : effectSourcesParent->children())
    effectSources.push_back(child->getComponent<engine::AudioSource>());
  // The volume set on the source counts as full volume, so it must be read before a fade changes
  // it.
  targetVolume = musicSource->volume();
  engine::keepAcrossScenes(&object());
}

void AudioSystem::onFrame() {
  if (soundEffectDelay > 0) soundEffectDelay -= MainBase::deltaTime;
}

// --- effects

// Returns null if the clip must not be played.
engine::AudioSource* AudioSystem::takeEffectSource(AudioEffectClips clip, bool force) {
  if (!ResLoad::instance || MainBase::quitting) return nullptr;
  // A refused request does not restart the delay, so a clip requested without pause still plays
  // about every 0.1 seconds. Only the previous clip is held back: A, B, A in quick succession all
  // play.
  if (soundEffectDelay > 0 && clip == previousEffectClip && !force) return nullptr;
  soundEffectDelay = repeatDelay;
  if (!effectSoundsEnabled || effectSources.empty()) return nullptr;
  previousEffectClip = clip;
  engine::AudioSource* const source = effectSources[currentEffectSourceIndex].get();
  // The sources are used in turn: with three of them the index runs 0, 1, 2, 0. The check for an
  // empty list above also keeps this from dividing by zero.
  currentEffectSourceIndex = (currentEffectSourceIndex + 1) % effectSources.size();
  return source;
}

// Needs ResLoad::instance, which the callers check first. A clip that cannot be found is skipped
// silently.
static void playOnce(engine::AudioSource& source, AudioEffectClips clip, float volume = 1) {
  if (const auto sound = ResLoad::instance->getAudioEffectClip(clip)) source.playOneShot(sound, volume);
}

void AudioSystem::playEffectClip(AudioEffectClips clip, bool force) {
  if (engine::AudioSource* const source = takeEffectSource(clip, force)) playOnce(*source, clip);
}

void AudioSystem::playEffectClip(AudioEffectClips clip, bool force, float customVolume, bool randomPitch) {
  engine::AudioSource* const source = takeEffectSource(clip, force);
  if (!source) return;
  if (customVolume <= 0.001f) customVolume = source->volume();
  const float timeScale = engine::Time::timeScale();
  // Random pitch follows the time scale: at half speed it lies between 0.475 and 0.525. Without it
  // the pitch goes back to 1, which removes what an earlier call left on this source.
  source->setPitch(randomPitch ? engine::Random::range(0.95f, 1.05f) * timeScale : 1);
  if (randomPitch) customVolume += engine::Random::range(-0.05f, 0.05f) * timeScale;
  playOnce(*source, clip, customVolume);
}

void AudioSystem::playCoinCollecting() {
  using enum AudioEffectClips;
  constexpr AudioEffectClips CoinSoundBank[] = {
      SFX_PickUp_Candy01, SFX_PickUp_Candy02, SFX_PickUp_Candy03, SFX_PickUp_Candy04, SFX_PickUp_Candy05};
  constexpr float longestGap = 0.5f;
  if (!effectSoundsEnabled || !ResLoad::instance) return;
  const auto now = static_cast<float>(engine::Time::unscaledTime());
  // Pick-ups at 10.0, 10.3 and 10.6 seconds play notes 0, 1 and 2; one at 11.5 starts again at 0.
  // After the fifth note the index wraps to 0. Unscaled time keeps the gap the same in slow
  // motion.
  CoinSoundIndex = now - LastCoinPicked > longestGap ? 0 : (CoinSoundIndex + 1) % std::size(CoinSoundBank);
  playOnce(*CoinEffectSource, CoinSoundBank[CoinSoundIndex]);
  LastCoinPicked = now;
}

void AudioSystem::stopEffectClip(AudioEffectClips clip) {
  if (!effectSoundsEnabled || !ResLoad::instance) return;
  const auto sound = ResLoad::instance->getAudioEffectClip(clip);
  for (const auto& source : effectSources)
    if (sound && source->clip() == sound) source->stop();
}

// Covers only the sources gathered in `onCreate`, not the looping effect.
void AudioSystem::StopAllEffectSources() {
  for (const auto& source : effectSources) source->stop();
}

// --- music

void AudioSystem::playBackgroundMusic(BackgroundMusic music, float fadeOverrideTime, std::string extension) {
  ClearLoopingEffectSound();
  // The value is set before loading ends, so a repeated request does not restart a load in
  // progress.
  if (music == loadedOrLoadingMusicClip || !musicSource->enabled()) return;
  // Two routines must not change the volume of the music at once, or their fades would work
  // against each other.
  BGMusicHandle.kill();
  const float fadeStep = 1 / (fadeOverrideTime > 0 ? fadeOverrideTime : fadeTime);
  BGMusicHandle = engine::Scheduler::shared().start(changeMusic(music, fadeStep, std::move(extension)));
}

void AudioSystem::stopBackgroundMusic() { musicSource->stop(); }

engine::Routine AudioSystem::changeMusic(BackgroundMusic music, float fadeStep, std::string extension) {
  loadedOrLoadingMusicClip = music;
  const std::string path = "Audio/Music/" + engine::nameOf(music);
  engine::Asset<engine::AudioClip> clip;
  if (extension == ".wav") {
    const AsyncLoadPtr load = ResLoadBase::LoadBundleAssetAsync<engine::AudioClip>(path, extension);
    co_await loaded(load);
    clip = load->get<engine::AudioClip>();
  } else if (extension == ".mp3") {
    clip = ResLoadBase::LoadBundleAsset<engine::AudioClip>(path, extension);
  }
  if (!clip) {
    Log::WriteError("Could not load audio clip " + engine::nameOf(music));
    co_return;
  }

  // The old track is faded out only after the new clip has loaded, so loading leaves no silence
  // and a failed load leaves the old track alone.
  if (musicSource->isPlaying()) co_await fade(musicSource, 0, fadeStep);
  musicSource->setVolume(0);
  musicSource->setClip(clip);
  musicSource->play();
  co_await fade(musicSource, targetVolume, fadeStep);
}

// Runs in real time. A fade over the full volume takes 1 / `fadeStep` seconds.
engine::Routine AudioSystem::fade(engine::Ref<engine::AudioSource> source, float to, float fadeStep) {
  while (source->volume() != to) {
    // The factor `targetVolume` makes the duration independent of the volume. With `fadeStep` 0.5
    // and `targetVolume` 0.8, the volume moves 0.4 per second and takes 2 seconds. The loop relies
    // on `moveTowards` to land exactly on `to`.
    source->setVolume(engine::moveTowards(source->volume(), to, fadeStep * MainBase::unscaledDeltaTime * targetVolume));
    co_await engine::nextFrame;
  }
}

// --- the looping effect

static AsyncLoadPtr loadLoop(AudioEffectLoopingClips sound) {
  return ResLoadBase::LoadBundleAssetAsync<engine::AudioClip>(
      "Audio/EffectLooping/" + engine::nameOf(sound), ResLoadBase::SoundExtension);
}

bool AudioSystem::CreateLoopingEffectSound(AudioEffectLoopingClips sound,
    float soundStartingVolumeMultipler,
    float musicVolumeMultiplier,
    bool muffleMusic,
    float startingMuffleFreq) {
  // The source exists only once the clip has loaded, so the handle must be checked too. A result
  // of true means that loading was started, not that the sound plays.
  if (loopingEffectSound || LoopingSoundLoadHandle.isRunning()) {
    Log::WriteError("Tried to create another looping effect sound when old was still alive");
    return false;
  }
  if (!effectSoundsEnabled) return false;
  LoopingSoundLoadHandle = engine::Scheduler::shared().start(
      startLoop(sound, soundStartingVolumeMultipler, musicVolumeMultiplier, muffleMusic, startingMuffleFreq));
  return true;
}

// The music is lowered only after the clip has loaded, so a failed load changes nothing. The
// factor applies to the present volume: 0.8 with a `musicVolume` of 0.5 becomes 0.4.
engine::Routine AudioSystem::startLoop(
    AudioEffectLoopingClips sound, float volume, float musicVolume, bool muffle, float cutOff) {
  const AsyncLoadPtr load = loadLoop(sound);
  co_await loaded(load);
  const auto clip = load->get<engine::AudioClip>();
  if (!clip) co_return;
  loopingEffectSound = object().addComponent<engine::AudioSource>();
  loopingEffectSound->setClip(clip);
  loopingEffectSound->setLoop(true);
  loopingEffectSound->setVolume(volume);
  if (musicSource->enabled()) {
    musicSource->setVolume(musicSource->volume() * musicVolume);
    if (muffle) setLowPass(cutOff);
  }
  loopingEffectSound->play();
}

void AudioSystem::SetLoopingSoundVolume(float targetVolumeMultipler, float muffleMultiplier, float muffleTargetFreq) {
  if (loopingEffectSound && loopingEffectSound->isPlaying())
    loopingEffectSound->setVolume(targetVolume * targetVolumeMultipler);
  const float cutOff = muffleMultiplier * muffleTargetFreq;
  // Raises the cut-off only. At 500, a multiplier of 0.5 with 22000 gives 11000 and is applied,
  // while 0.02 gives 440 and is ignored. The default multiplier of -1 leaves the filter alone.
  if (muffleMultiplier > 0 && currentLowPassFilterFreq < cutOff) setLowPass(cutOff);
}

void AudioSystem::setLowPass(float frequency) {
  currentLowPassFilterFreq = frequency;
  engine::AudioMixer::set(lowPassName, frequency);
}

void AudioSystem::endLoop() {
  // Without this, a load still in progress would add its source after the loop was ended.
  LoopingSoundLoadHandle.kill();
  if (!loopingEffectSound) return;
  loopingEffectSound->stop();
  // The member is emptied here so that `CreateLoopingEffectSound` accepts a new loop.
  engine::destroy(engine::Ref<engine::Component>(std::exchange(loopingEffectSound, {})));
  engine::AudioMixer::clear(lowPassName);
  // Must follow the `clear`, so that the stored value is the one the mixer has without our
  // setting.
  currentLowPassFilterFreq = *engine::AudioMixer::get(lowPassName);
}

void AudioSystem::ClearLoopingEffectSound() {
  endLoop();
  musicSource->setVolume(targetVolume);
}

void AudioSystem::ClearLoopingEffectSoundWithFade(AudioEffectLoopingClips clip) {
  endLoop();
  FadingSoundHandle.kill();
  const float tuned = ResLoad::instance->GeneralConfigs->vfxFadeDuration;
  // A tuned duration of 2 seconds gives a step of 0.5; a duration of 0 or less falls back to
  // `fadeTime`.
  FadingSoundHandle = engine::Scheduler::shared().start(playTail(clip, 1 / (tuned > 0 ? tuned : fadeTime)));
  fadingSource->setVolume(targetVolume);
}

engine::Routine AudioSystem::playTail(AudioEffectLoopingClips sound, float fadeStep) {
  const AsyncLoadPtr load = loadLoop(sound);
  co_await loaded(load);
  const auto clip = load->get<engine::AudioClip>();
  if (!clip) co_return;
  fadingSource->setClip(clip);
  // The tail plays through once at most, even if the fade takes longer than the clip.
  fadingSource->setLoop(false);
  fadingSource->setVolume(targetVolume);
  fadingSource->play();
  co_await fade(fadingSource, 0, fadeStep);
  fadingSource->stop();
}

void AudioSystem::PauseLoopingEffect() {
  if (loopingEffectSound) loopingEffectSound->pause();
}

void AudioSystem::unpauseLoopingEffect() {
  if (loopingEffectSound) loopingEffectSound->unpause();
}

// --- switches

void AudioSystem::enableMusic(bool enable, float fadeOverrideTime, std::string extension) {
  // Must come first, because `playBackgroundMusic` does nothing while the source is disabled.
  musicSource->setEnabled(enable);
  // Switching off stores None; otherwise switching on again after the menu track would be skipped
  // as already playing.
  if (enable)
    playBackgroundMusic(BackgroundMusic::Menu, fadeOverrideTime, std::move(extension));
  else
    loadedOrLoadingMusicClip = BackgroundMusic::None;
}

// Also switches `fadingSource`, which `setSoundsOnOff` leaves alone. A looping effect that already
// plays is not ended.
void AudioSystem::enabledSounds(bool enable) {
  effectSoundsEnabled = enable;
  for (const auto& source : effectSources) source->setEnabled(enable);
  if (fadingSource) fadingSource->setEnabled(enable);
}

// Unlike `enableMusic`, this neither starts a track nor forgets the present one.
bool AudioSystem::setMusicOnOff() {
  musicSource->setEnabled(!musicSource->enabled());
  return musicSource->enabled();
}

bool AudioSystem::setSoundsOnOff() {
  effectSoundsEnabled = !effectSoundsEnabled;
  for (const auto& source : effectSources) source->setEnabled(effectSoundsEnabled);
  return effectSoundsEnabled;
}

// Leaves `targetVolume` as it is, so the next fade-in or `ClearLoopingEffectSound` replaces this
// volume.
void AudioSystem::ChangeMusicVolume(float volume) { musicSource->setVolume(volume); }

void AudioSystem::ChangeEffectsVolume(float volume) {
  for (const auto& source : effectSources) source->setVolume(volume);
}

void AudioSystem::pauseSounds() {
  if (musicSource) musicSource->pause();
  for (const auto& source : effectSources) source->pause();
}

void AudioSystem::unpauseSounds() {
  if (musicSource) musicSource->unpause();
  for (const auto& source : effectSources) source->unpause();
  // Also resumes a loop that was paused separately by `PauseLoopingEffect`.
  unpauseLoopingEffect();
}
