#pragma once

#include "engine/animation/AnimationClip.hpp"
#include "engine/scene/Behaviour.hpp"

#include <memory>

namespace engine {

// The kinds of an output, which decide what its target is. Clips: the object that the clips animate. Active: an object
// that is active only during the entries. CameraBrain: the object with the brain; each entry names a virtual camera.
// Signals: the object with the SignalReceiver.
ENUM(TimelineOutputType, std::uint8_t, Clips, Active, CameraBrain, Signals)

struct TimelineEntry {
  float start = 0;
  float duration = 0;  // 0: the clip's length; without a clip, or with a loop, until the timeline ends
  Asset<AnimationClip> clip;
  std::string camera;  // name of a virtual camera below the timeline's object
  std::string signal;

  FIELDS(start, duration, clip, camera, signal)
};

struct TimelineOutput {
  std::string name;
  TimelineOutputType type = TimelineOutputType::Clips;
  // The target, as names joined with "/" below the timeline's object. It is used unless another target is bound.
  std::string path;
  std::vector<TimelineEntry> entries;

  FIELDS(name, type, path, entries)
};

class TimelineAsset : public AssetObject {
public:
  float duration = 1;
  std::vector<TimelineOutput> outputs;

  FIELDS(duration, outputs)
};

struct TimelineBinding {
  std::string output;
  Ref<SceneObject> target;

  FIELDS(output, target)
};

// Plays a timeline, such as a cutscene.
class TimelinePlayer : public Behaviour {
public:
  TimelinePlayer();
  ~TimelinePlayer() override;

  const Asset<TimelineAsset>& timeline() const { return timeline_; }
  void setTimeline(Asset<TimelineAsset> timeline);

  // Plays from the start.
  void play();
  void stop();
  // False once the timeline has ended. Its camera stays live until the next frame has run its routines, so that whoever
  // waits for the end can show something else first.
  bool isPlaying() const { return playing_; }
  float time() const { return time_; }
  // In seconds; 0 without a timeline.
  float duration() const { return timeline_ ? timeline_->duration : 0.0f; }

  int outputCount() const { return timeline_ ? static_cast<int>(timeline_->outputs.size()) : 0; }
  const TimelineOutput& output(int index) const { return timeline_->outputs.at(static_cast<std::size_t>(index)); }
  Ref<SceneObject> target(int output) const;
  void bind(int output, Ref<SceneObject> target);

  void onEnable() override;
  void onDisable() override;

  FIELDS(timeline_, bindings_, playOnEnable_, realTime_)

private:
  friend struct AnimationSteps;
  struct Stage;
  void advance(float seconds);
  void leaveStage();

  Asset<TimelineAsset> timeline_;
  std::vector<TimelineBinding> bindings_;
  bool playOnEnable_ = false;
  bool realTime_ = false;
  float time_ = 0;
  bool playing_ = false;
  bool fresh_ = false;            // not stepped since `play`
  std::shared_ptr<Stage> stage_;  // `advance` also holds it, because a clip may disable the player
  std::uint32_t stepIndex_ = 0;
};

}  // namespace engine
