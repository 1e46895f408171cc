#include "game/presentation/audio/AudioSystem.hpp"

#include "engine/audio/AudioSource.hpp"
#include "engine/base/Registration.hpp"
#include "engine/scene/Transform.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Scheduler.hpp"
#include "game/framework/core/Log.hpp"
#include "game/framework/flow/MainBase.hpp"
#include "game/framework/resources/ResLoad.hpp"

#include <algorithm>

COMPONENT(AudioSystem, engine::Behaviour);

static constexpr float repeatDelay = 0.1f;  // seconds

void AudioSystem::onCreate() {
  if (instance) Log::WriteError("multiple instances of AudioSystem");
  instance = this;
  for (engine::Transform* child : effectSourcesParent->children())
    effectSources.push_back(child->getComponent<engine::AudioSource>());
  targetVolume = musicSource->volume();
  engine::keepAcrossScenes(&object());
}

void AudioSystem::onFrame() {
  if (soundEffectDelay > 0) soundEffectDelay -= MainBase::deltaTime;
}

void AudioSystem::playEffectClip(AudioEffectClips clip, bool force) {
  if (!ResLoad::instance || MainBase::quitting) return;
  if (soundEffectDelay > 0 && clip == previousEffectClip && !force) return;
  if (effectSoundsEnabled && !effectSources.empty()) {
    if (const auto sound = ResLoad::instance->getAudioEffectClip(clip))
      effectSources[currentEffectSourceIndex]->playOneShot(sound);
    previousEffectClip = clip;
    currentEffectSourceIndex = (currentEffectSourceIndex + 1) % effectSources.size();
  }
  soundEffectDelay = repeatDelay;
}

void AudioSystem::playBackgroundMusic(BackgroundMusic music, float fadeOverrideTime, std::string extension) {
  if (music == loadedOrLoadingMusicClip || !musicSource->enabled()) return;
  BGMusicHandle.kill();
  const float fadeStep = 1 / (fadeOverrideTime > 0 ? fadeOverrideTime : fadeTime);
  BGMusicHandle = engine::Scheduler::shared().start(changeMusic(music, fadeStep, std::move(extension)));
}

engine::Routine AudioSystem::changeMusic(BackgroundMusic music, float fadeStep, std::string extension) {
  loadedOrLoadingMusicClip = music;
  const AsyncLoadPtr load =
      ResLoadBase::LoadBundleAssetAsync<engine::AudioClip>("Audio/Music/" + engine::nameOf(music), extension);
  co_await loaded(load);
  const auto clip = load->get<engine::AudioClip>();
  if (!clip) {
    Log::WriteError("Could not load audio clip " + engine::nameOf(music));
    co_return;
  }

  engine::AudioSource& source = *musicSource;
  const auto fadeBy = [&] { return fadeStep * MainBase::unscaledDeltaTime * targetVolume; };
  if (source.clip() && source.isPlaying()) {
    while (source.volume() > 0) {
      source.setVolume(std::max(source.volume() - fadeBy(), 0.0f));
      co_await engine::nextFrame;
    }
    source.stop();
  }
  source.setVolume(0);
  source.setClip(clip);
  source.play();
  while (source.volume() < targetVolume) {
    source.setVolume(std::min(source.volume() + fadeBy(), targetVolume));
    co_await engine::nextFrame;
  }
}

void AudioSystem::enableMusic(bool enable, float fadeOverrideTime, std::string extension) {
  musicSource->setEnabled(enable);
  if (enable)
    playBackgroundMusic(BackgroundMusic::Menu, fadeOverrideTime, std::move(extension));
  else
    loadedOrLoadingMusicClip = BackgroundMusic::None;
}

void AudioSystem::enabledSounds(bool enable) {
  effectSoundsEnabled = enable;
  for (const auto& source : effectSources) source->setEnabled(enable);
  if (fadingSource) fadingSource->setEnabled(enable);
}

void AudioSystem::pauseSounds() {
  if (musicSource) musicSource->pause();
  for (const auto& source : effectSources) source->pause();
}

void AudioSystem::unpauseSounds() {
  if (musicSource) musicSource->unpause();
  for (const auto& source : effectSources) source->unpause();
}
