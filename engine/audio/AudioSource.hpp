#pragma once

#include "engine/audio/AudioClip.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>
#include <vector>

namespace engine {

struct SoundSettings;

// Plays sounds: one clip of its own and any number of one-shots over it. It follows real time, also at time scale 0,
// and runs the same way without a sound device. Disabled or on an inactive object it plays nothing, and becoming so
// stops it.
class AudioSource : public Behaviour {
public:
  ~AudioSource() override;

  const Asset<AudioClip>& clip() const { return clip_; }
  // Another clip than the present one ends that one.
  void setClip(Asset<AudioClip> clip);
  // From 0 to 1. Volume and pitch act on what already sounds, one-shots included.
  float volume() const { return volume_; }
  void setVolume(float volume);
  // 2 plays twice as fast; at 0 the sound stands still.
  float pitch() const { return pitch_; }
  void setPitch(float pitch);
  bool loop() const { return loop_; }
  void setLoop(bool loop);

  // The clip from its start.
  void play();
  // The one-shots too.
  void stop();
  // What sounds now; what is started later sounds all the same.
  void pause();
  void unpause();
  // Whether the clip plays; one-shots and a paused clip do not count.
  bool isPlaying() const;
  // Where the clip stands, in seconds.
  float time() const;
  void playOneShot(const Asset<AudioClip>& clip, float volumeScale = 1);

  FIELDS(clip_, volume_, pitch_, loop_, playOnStart_)

protected:
  void onEnable() override;
  void onDisable() override;
  void onFieldsWritten() override { tellMixer(); }

private:
  friend class AudioSystem;

  // One sound that is under way.
  struct Voice {
    std::uint32_t sound = 0;  // the mixer's number; 0: none
    double length = 0;        // in seconds, like its position
    double position = 0;
    float volumeScale = 1;
    bool oneShot = false;
    bool paused = false;
  };
  Voice begin(const AudioClip& clip, float volumeScale, bool oneShot);
  void end(Voice& voice);
  // False when nothing is left that sounds.
  bool advance(double seconds);
  template <class Change> void changeVoices(const Change& change);
  void tellMixer();
  SoundSettings settingsOf(const Voice& voice) const;

  Asset<AudioClip> clip_;
  float volume_ = 1;
  float pitch_ = 1;
  bool loop_ = false;
  bool playOnStart_ = false;  // as soon as it is enabled on an active object
  Voice clipVoice_;
  std::vector<Voice> oneShots_;
};

}  // namespace engine
