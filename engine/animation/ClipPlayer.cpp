/*
 * Runs a clock over one clip, shows the pose at that time and calls the operations of the events
 * that it passes. While enabled, the player is registered with AnimationSteps, and `advance` moves
 * the clock. The time of a loop is not wrapped, so 5 s into a 2 s clip is a normalised time of 2.5
 * and shows the pose at 1 s.
 */
#include "engine/animation/ClipPlayer.hpp"

#include "engine/animation/AnimationSteps.hpp"
#include "engine/animation/ClipPose.hpp"
#include "engine/base/Registration.hpp"

#include <cmath>

namespace engine {

COMPONENT(ClipPlayer, Behaviour);
OPERATION(ClipPlayer, play);
OPERATION(ClipPlayer, stop);

ClipPlayer::ClipPlayer() = default;
ClipPlayer::~ClipPlayer() = default;

void ClipPlayer::setClip(Asset<AnimationClip> clip) {
  clip_ = std::move(clip);
  stop();
}

void ClipPlayer::play() {
  time_ = 0;
  playing_ = clip_ != nullptr;
  fresh_ = true;
}

void ClipPlayer::stop() {
  time_ = 0;
  playing_ = false;
}

void ClipPlayer::setTime(float seconds) {
  time_ = seconds;
  fresh_ = true;
  show();
}

float ClipPlayer::normalizedTime() const { return clipLength() > 0 ? time() / clipLength() : 0; }
void ClipPlayer::setNormalizedTime(float time) { setTime(time * clipLength()); }

void ClipPlayer::onEnable() {
  AnimationSteps::add(*this);
  // The objects below may have changed while the player was off, so the tracks must be looked up
  // again.
  if (pose_) pose_->rebind(object());
  if (playOnEnable_ && !playing_) play();
}

void ClipPlayer::onDisable() {
  AnimationSteps::remove(*this);
  playing_ = false;
}

void ClipPlayer::advance(float seconds) {
  if (!playing_ || !clip_) return;
  const bool first = std::exchange(fresh_, false);  // the first moment shows in the frame in which the clip begins
  if (!first && seconds == 0) return;
  const double before = time_;
  if (!first) time_ += static_cast<double>(seconds) * speed_;
  const bool over = !clip_->loop && (speed_ < 0 ? time_ <= 0 : time_ >= clip_->length);
  if (over) {
    time_ = speed_ < 0 ? 0 : clip_->length;
    playing_ = false;
  }
  show();
  // Holds the clip, because an operation may set another one while these events are still being
  // read.
  const auto clip = clip_;
  for (const AnimationEvent& event : clip->events) {
    const double length = clip->length;
    // With length 2 and an event at 0.5, a step from 1.9 to 2.6 passes it in the loop: floor(2.1 /
    // 2) is 1, floor(1.4 / 2) is 0. The second test leaves out `before`, so that an event on the
    // border of two steps is not called twice.
    const bool passed = (first && event.time == before) || (before < event.time && event.time <= time_) ||
                        (clip->loop && length > 0 &&
                            std::floor((time_ - event.time) / length) > std::floor((before - event.time) / length));
    if (passed) callOperation(object(), event.operation, event.argument);
  }
}

void ClipPlayer::show() {
  if (!clip_ || clip_->tracks.empty()) return;
  if (!pose_) {
    pose_ = std::make_unique<ClipPose>();
    pose_->rebind(object());
  }
  const double length = clip_->length;
  const double at = clip_->loop && length > 0 ? time_ - length * std::floor(time_ / length) : time_;
  pose_->show(clip_, static_cast<float>(at));
}

}  // namespace engine
