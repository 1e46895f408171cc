#pragma once

#include "engine/animation/AnimationClip.hpp"
#include "engine/scene/Behaviour.hpp"

#include <memory>

namespace engine {

class ClipPose;

// Plays one clip on its object and the objects below it. At time scale 0 it stands still, unless it runs in real time;
// `setTime` works all the same.
class ClipPlayer : public Behaviour {
public:
  ClipPlayer();
  ~ClipPlayer() override;

  const Asset<AnimationClip>& clip() const { return clip_; }
  void setClip(Asset<AnimationClip> clip);

  // Plays from the start.
  void play();
  // Stops, and sets the time to 0. The pose stays as it is.
  void stop();
  // False once a clip that doesn't loop has ended.
  bool isPlaying() const { return playing_; }

  // In seconds. Setting the time shows the pose at once.
  float time() const { return static_cast<float>(time_); }
  void setTime(float seconds);
  float normalizedTime() const;
  void setNormalizedTime(float time);
  float speed() const { return speed_; }
  void setSpeed(float speed) { speed_ = speed; }

  // 0 without a clip.
  float clipLength() const { return clip_ ? clip_->length : 0.0f; }
  float frameRate() const { return clip_ ? clip_->frameRate : 0.0f; }

  void onEnable() override;
  void onDisable() override;

  FIELDS(clip_, playOnEnable_, realTime_, speed_)

private:
  friend struct AnimationSteps;
  void advance(float seconds);
  void show();

  Asset<AnimationClip> clip_;
  bool playOnEnable_ = true;
  bool realTime_ = false;
  float speed_ = 1;
  double time_ = 0;  // a double, because a loop may run for hours
  bool playing_ = false;
  bool fresh_ = false;  // not stepped since `play` or `setTime`
  std::unique_ptr<ClipPose> pose_;
  std::uint32_t stepIndex_ = 0;
};

}  // namespace engine
