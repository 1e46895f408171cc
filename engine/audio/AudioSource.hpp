#pragma once

#include "engine/audio/AudioClip.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>
#include <vector>

namespace engine {

struct SoundSettings;

// Plays its own clip, and any number of one-shots at the same time. Follows real time, also at time scale 0, and
// behaves the same without a sound device. Disabling it or deactivating its object stops all its sounds, and it plays
// nothing until it is active again.
class AudioSource : public Behaviour {
public:
  ~AudioSource() override;

  const Asset<AudioClip>& clip() const { return clip_; }
  // Stops the present clip if `clip` is another one.
  void setClip(Asset<AudioClip> clip);
  // From 0 to 1. A change of volume or pitch also affects the sounds that are playing, one-shots included.
  float volume() const { return volume_; }
  void setVolume(float volume);
  // 2 plays twice as fast; 0 halts the sound.
  float pitch() const { return pitch_; }
  void setPitch(float pitch);
  bool loop() const { return loop_; }
  void setLoop(bool loop);

  // Plays the clip from its start.
  void play();
  // Stops the clip and all one-shots.
  void stop();
  // Pauses the sounds that are playing now. Sounds that are started later play all the same.
  void pause();
  void unpause();
  // Whether the clip plays; one-shots and a paused clip do not count.
  bool isPlaying() const;
  // The position in the clip, in seconds.
  float time() const;
  void playOneShot(const Asset<AudioClip>& clip, float volumeScale = 1);

  FIELDS(clip_, volume_, pitch_, loop_, playOnStart_)

protected:
  void onEnable() override;
  void onDisable() override;
  void onFieldsWritten() override { tellMixer(); }

private:
  friend class AudioSystem;

  // One sound that is playing or paused.
  struct Voice {
    std::uint32_t sound = 0;  // its number in the mixer; 0: no sound
    double length = 0;        // in seconds, like its position
    double position = 0;
    float volumeScale = 1;
    bool oneShot = false;
    bool paused = false;
  };
  Voice begin(const AudioClip& clip, float volumeScale, bool oneShot);
  void end(Voice& voice);
  // Moves all sounds on. Returns false when none is left.
  bool advance(double seconds);
  template <class Change> void changeVoices(const Change& change);
  void tellMixer();
  SoundSettings settingsOf(const Voice& voice) const;

  Asset<AudioClip> clip_;
  float volume_ = 1;
  float pitch_ = 1;
  bool loop_ = false;
  bool playOnStart_ = false;  // plays as soon as the source is enabled on an active object
  Voice clipVoice_;
  std::vector<Voice> oneShots_;
};

}  // namespace engine
