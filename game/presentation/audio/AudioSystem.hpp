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

// Plays every sound of the game, for the whole run of the application.
class AudioSystem : public engine::Behaviour {
public:
  static inline engine::Ref<AudioSystem> instance;
  static void overrideInstance(engine::Ref<AudioSystem> other) { instance = other; }

  // --- effects

  // Once, over whatever else sounds. The clip that was played last is not repeated within a tenth of a second unless it
  // is forced.
  void playEffectClip(AudioEffectClips clip, bool force);
  // A volume of 0 is the usual one. The pitch stays with the source that played it.
  void playEffectClip(AudioEffectClips clip, bool force, float customVolume, bool randomPitch);
  // Quick pick-ups climb through five notes.
  void playCoinCollecting();
  void stopEffectClip(AudioEffectClips clip);
  void StopAllEffectSources();
  AudioEffectClips LastEffectClip() const { return previousEffectClip; }

  // --- music

  // Ends the looping effect and fades over to another track, unless it is the present one or music is off. A fade of 0
  // or less takes the usual time. A ".wav" is loaded in the background and an ".mp3" at once, but the engine has no
  // decoder for that: like a missing track it is logged, and the old one plays on.
  void playBackgroundMusic(BackgroundMusic music, float fadeOverrideTime = -1, std::string extension = ".wav");
  void stopBackgroundMusic();
  engine::Ref<engine::AudioSource> MusicSource() const { return musicSource; }

  // --- the one looping effect

  // False while effects are off, or while there is one already, which is logged.
  bool CreateLoopingEffectSound(AudioEffectLoopingClips sound,
      float soundStartingVolumeMultipler,
      float musicVolumeMultiplier = 1,
      bool muffleMusic = false,
      float startingMuffleFreq = 0);
  // The muffling only ever lifts.
  void SetLoopingSoundVolume(float targetVolumeMultipler, float muffleMultiplier = -1, float muffleTargetFreq = 22000);
  // Gives the music its volume back.
  void ClearLoopingEffectSound();
  // Lets this clip die away in its place; the music keeps the volume it has.
  void ClearLoopingEffectSoundWithFade(AudioEffectLoopingClips clip);
  void PauseLoopingEffect();
  void unpauseLoopingEffect();

  // --- switches

  // Music begins with the menu's.
  void enableMusic(bool enable, float fadeOverrideTime = -1, std::string extension = ".wav");
  void enabledSounds(bool enable);
  // Both give the new state.
  bool setMusicOnOff();
  bool setSoundsOnOff();
  void ChangeMusicVolume(float volume);
  void ChangeEffectsVolume(float volume);
  // Around an advert. A looping effect plays on.
  void pauseSounds();
  void unpauseSounds();

  // Of the routines that load music and looping effects; whoever ends all routines empties them.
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
  engine::Ref<engine::Transform> effectSourcesParent;  // with a source on each child
  engine::Ref<engine::AudioSource> fadingSource;
  engine::Ref<engine::AudioSource> CoinEffectSource;
  float fadeTime = 1;  // seconds

  std::vector<engine::Ref<engine::AudioSource>> effectSources;
  std::size_t currentEffectSourceIndex = 0;  // takes the next effect
  bool effectSoundsEnabled = true;
  float soundEffectDelay = 0;
  AudioEffectClips previousEffectClip{};
  BackgroundMusic loadedOrLoadingMusicClip{};
  float targetVolume = 1;  // of the music
  float currentLowPassFilterFreq = 0;
  engine::Ref<engine::AudioSource> loopingEffectSound;
  engine::RoutineHandle FadingSoundHandle;
  float LastCoinPicked = -1;  // real seconds
  std::size_t CoinSoundIndex = 0;
};
