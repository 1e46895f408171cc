#pragma once

#include "engine/animation/AnimationClip.hpp"
#include "engine/scene/Behaviour.hpp"

#include <memory>

namespace engine {

class ClipPose;

// Plays one clip on its object and the children. It stands still at time scale 0 unless told to run in real time, but
// its time can be set by hand then.
class ClipPlayer : public Behaviour {
public:
  ClipPlayer();
  ~ClipPlayer() override;

  const Asset<AnimationClip>& clip() const { return clip_; }
  void setClip(Asset<AnimationClip> clip);

  // From the start.
  void play();
  // Back to the start; the pose stays as it is.
  void stop();
  // False once a clip that doesn't loop has ended.
  bool isPlaying() const { return playing_; }

  // Seconds; writing shows the pose at once.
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
  double time_ = 0;  // a loop may run for hours
  bool playing_ = false;
  bool fresh_ = false;  // not stepped since it began
  std::unique_ptr<ClipPose> pose_;
  std::uint32_t stepIndex_ = 0;
};

}  // namespace engine
