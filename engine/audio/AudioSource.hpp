#pragma once

#include "engine/audio/AudioClip.hpp"
#include "engine/scene/Behaviour.hpp"

#include <cstdint>
#include <vector>

namespace engine {

// Plays sounds: one clip of its own and any number of one-shots over it. It follows real time, also at time scale 0,
// and runs the same way without a sound device. Disabled or on an inactive object it plays nothing, and becoming so
// stops it.
class AudioSource : public Behaviour {
public:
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

private:
  friend class AudioSystem;

  // One sound that is under way.
  struct Voice {
    std::uint32_t id = 0;  // the mixer's
    std::shared_ptr<const SoundData> data;
    double position = 0;  // in seconds of the clip
    float volumeScale = 1;
  };
  void advance(double seconds);

  Asset<AudioClip> clip_;
  float volume_ = 1;
  float pitch_ = 1;
  bool loop_ = false;
  bool playOnStart_ = false;  // as soon as it is enabled on an active object
  bool paused_ = false;
  Voice main_;
  std::vector<Voice> oneShots_;
};

}  // namespace engine
