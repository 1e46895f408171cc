#pragma once

#include "engine/animation/AnimationClip.hpp"
#include "engine/scene/Behaviour.hpp"

#include <memory>

namespace engine {

// What an output's target is. Clips: the object that they animate. Active: an object that is on only during the
// entries. CameraBrain: the brain's object; the entries' targets are virtual cameras. Signals: the object with the
// receiver.
ENUM(TimelineOutputType, std::uint8_t, Clips, Active, CameraBrain, Signals)

struct TimelineEntry {
  float start = 0;
  float duration = 0;  // 0: the clip's length; without a clip to the timeline's end
  Asset<AnimationClip> clip;
  std::string camera;  // name of a virtual camera below the timeline's object
  std::string signal;

  FIELDS(start, duration, clip, camera, signal)
};

struct TimelineOutput {
  std::string name;
  TimelineOutputType type = TimelineOutputType::Clips;
  // Below the timeline's object, names joined with "/"; used unless something else is bound.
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

// Plays a cutscene.
class TimelinePlayer : public Behaviour {
public:
  TimelinePlayer();
  ~TimelinePlayer() override;

  const Asset<TimelineAsset>& timeline() const { return timeline_; }
  void setTimeline(Asset<TimelineAsset> timeline);

  // From the start.
  void play();
  void stop();
  // False once it has ended.
  bool isPlaying() const { return playing_; }
  float time() const { return time_; }
  // Seconds, 0 without a timeline.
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

  Asset<TimelineAsset> timeline_;
  std::vector<TimelineBinding> bindings_;
  bool playOnEnable_ = false;
  bool realTime_ = false;
  float time_ = 0;
  bool playing_ = false;
  bool fresh_ = false;            // not stepped since it began
  std::shared_ptr<Stage> stage_;  // also held by the step, in which a clip may switch the player off
  std::uint32_t stepIndex_ = 0;
};

}  // namespace engine
