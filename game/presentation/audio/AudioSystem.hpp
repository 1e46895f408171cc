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

  // Once, over whatever else sounds. The clip that was played last is not repeated within a tenth of a second unless it
  // is forced.
  void playEffectClip(AudioEffectClips clip, bool force);
  // Fades over to another track; nothing happens when it is the present one or music is off. A fade of 0 or less takes
  // the usual time.
  void playBackgroundMusic(BackgroundMusic music, float fadeOverrideTime = -1, std::string extension = ".wav");
  // Music begins with the menu's.
  void enableMusic(bool enable, float fadeOverrideTime = -1, std::string extension = ".wav");
  void enabledSounds(bool enable);
  // Around an advert.
  void pauseSounds();
  void unpauseSounds();

  // Of the routines that load music and looping effects; whoever ends all routines empties them.
  engine::RoutineHandle BGMusicHandle;
  engine::RoutineHandle LoopingSoundLoadHandle;

  void onCreate() override;
  void onFrame() override;

private:
  engine::Routine changeMusic(BackgroundMusic music, float fadeStep, std::string extension);

  engine::Ref<engine::AudioSource> musicSource;        // enabled while music is on
  engine::Ref<engine::Transform> effectSourcesParent;  // with a source on each child
  engine::Ref<engine::AudioSource> fadingSource;
  float fadeTime = 1;  // seconds

  std::vector<engine::Ref<engine::AudioSource>> effectSources;
  std::size_t currentEffectSourceIndex = 0;  // takes the next effect
  bool effectSoundsEnabled = true;
  float soundEffectDelay = 0;
  AudioEffectClips previousEffectClip{};
  BackgroundMusic loadedOrLoadingMusicClip{};
  float targetVolume = 1;  // of the music

public:
  FIELDS(musicSource, effectSourcesParent, fadingSource, fadeTime)
};
