#pragma once

#include "engine/content/Asset.hpp"
#include "engine/scene/Behaviour.hpp"
#include "engine/time/RoutineHandle.hpp"
#include "game/presentation/audio/AudioClips.hpp"

#include <string>
#include <vector>

namespace engine {
class AudioClip;
class AudioSource;
}  // namespace engine

// Plays all sounds of the game. It exists until the program ends.
class AudioSystem : public engine::Behaviour {
public:
  static inline engine::Ref<AudioSystem> instance;
  static void overrideInstance(engine::Ref<AudioSystem> other) { instance = other; }

  // --- effects

  // Plays the clip once, together with all other sounds. Without `force`, the clip that was played last is not repeated
  // within 0.1 seconds.
  void playEffectClip(AudioEffectClips clip, bool force);
  // A `customVolume` of 0 stands for the source's own volume. A changed pitch also applies to the next clips on the
  // same source.
  void playEffectClip(AudioEffectClips clip, bool force, float customVolume, bool randomPitch);
  // Plays one of five notes. Each pick-up within half a second of the last one plays the next note.
  void playCoinCollecting();
  void stopEffectClip(AudioEffectClips clip);
  void StopAllEffectSources();
  AudioEffectClips LastEffectClip() const { return previousEffectClip; }

  // --- music

  // Ends the looping effect, then fades from the present track to `music`, unless that plays already or music is off. A
  // `fadeOverrideTime` of 0 or less stands for `fadeTime`. A ".wav" file is loaded in the background, an ".mp3" file at
  // once; but the engine has no decoder for ".mp3". This is logged, like a missing file, and the old track plays on.
  void playBackgroundMusic(BackgroundMusic music, float fadeOverrideTime = -1, std::string extension = ".wav");
  void stopBackgroundMusic();
  engine::Ref<engine::AudioSource> MusicSource() const { return musicSource; }

  // --- the looping effect: only one at a time

  // Returns false if effects are off, or if there is a looping effect already, which is logged.
  bool CreateLoopingEffectSound(AudioEffectLoopingClips sound,
      float soundStartingVolumeMultipler,
      float musicVolumeMultiplier = 1,
      bool muffleMusic = false,
      float startingMuffleFreq = 0);
  // Can only reduce the muffling of the music, not increase it.
  void SetLoopingSoundVolume(float targetVolumeMultipler, float muffleMultiplier = -1, float muffleTargetFreq = 22000);
  // Ends the looping effect and restores the volume of the music.
  void ClearLoopingEffectSound();
  // Ends the looping effect and fades out `clip` in its place. Does not restore the volume of the music.
  void ClearLoopingEffectSoundWithFade(AudioEffectLoopingClips clip);
  void PauseLoopingEffect();
  void unpauseLoopingEffect();

  // --- switches

  // When music is switched on, it starts with the track of the menu.
  void enableMusic(bool enable, float fadeOverrideTime = -1, std::string extension = ".wav");
  void enabledSounds(bool enable);
  // Both return the new state.
  bool setMusicOnOff();
  bool setSoundsOnOff();
  void ChangeMusicVolume(float volume);
  void ChangeEffectsVolume(float volume);
  // Used before and after an advert. `pauseSounds` does not pause a looping effect.
  void pauseSounds();
  void unpauseSounds();

  // The routines that load music and looping effects. Code that ends all routines must reset these handles.
  engine::RoutineHandle BGMusicHandle;
  engine::RoutineHandle LoopingSoundLoadHandle;

  void onCreate() override;
  void onFrame() override;

  FIELDS(musicSource, effectSourcesParent, fadingSource, CoinEffectSource, fadeTime)

private:
  engine::AudioSource* takeEffectSource(AudioEffectClips clip, bool force);
  engine::Routine changeMusic(BackgroundMusic music, float fadeStep, std::string extension);
  engine::Routine fade(engine::Ref<engine::AudioSource> source, float to, float fadeStep);
  engine::Routine startLoop(AudioEffectLoopingClips sound, float volume, float musicVolume, bool muffle, float cutOff);
  engine::Routine playTail(AudioEffectLoopingClips sound, float fadeStep);
  void endLoop();
  void setLowPass(float frequency);

  engine::Ref<engine::AudioSource> musicSource;        // enabled while music is on
  engine::Ref<engine::Transform> effectSourcesParent;  // each child has an audio source
  engine::Ref<engine::AudioSource> fadingSource;
  engine::Ref<engine::AudioSource> CoinEffectSource;
  float fadeTime = 1;  // seconds

  std::vector<engine::Ref<engine::AudioSource>> effectSources;
  std::size_t currentEffectSourceIndex = 0;  // index of the source for the next effect
  bool effectSoundsEnabled = true;
  float soundEffectDelay = 0;
  AudioEffectClips previousEffectClip{};
  BackgroundMusic loadedOrLoadingMusicClip{};
  float targetVolume = 1;  // volume of the music
  float currentLowPassFilterFreq = 0;
  engine::Ref<engine::AudioSource> loopingEffectSound;
  engine::RoutineHandle FadingSoundHandle;
  float LastCoinPicked = -1;  // time of the last pick-up, in unscaled seconds
  std::size_t CoinSoundIndex = 0;
};
