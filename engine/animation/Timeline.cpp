/*
 * Plays a timeline by turning its current time into the state of several outputs. `play` resolves
 * targets and cameras into a Stage, `advance` moves the time and lets `Stage::show` set clips,
 * activity and camera overrides, and then sends the signals whose moment has come. The stage is
 * held by a shared pointer, since what a step causes may stop or restart the player in the middle
 * of it. A timeline that reaches its end stops playing but keeps its stage until the next step,
 * which then releases the cameras.
 */
#include "engine/animation/Timeline.hpp"

#include "engine/animation/AnimationSteps.hpp"
#include "engine/animation/ClipPose.hpp"
#include "engine/animation/SignalReceiver.hpp"
#include "engine/base/Log.hpp"
#include "engine/content/AssetLoaders.hpp"
#include "engine/graphics/CameraBrain.hpp"
#include "engine/scene/Transform.hpp"

#include <algorithm>
#include <cmath>

namespace engine {

ASSET(TimelineAsset, AssetObject);
ASSET_LOADER(".timeline", TimelineAsset);
COMPONENT(TimelinePlayer, Behaviour);
OPERATION(TimelinePlayer, play);
OPERATION(TimelinePlayer, stop);

struct TimelinePlayer::Stage {
  struct Output {
    Ref<SceneObject> target;
    ClipPose pose;
    std::vector<Ref<VirtualCamera>> cameras;  // one for each entry
    Ref<VirtualCamera> shown;
  };
  std::vector<Output> outputs;

  void show(Output& output, const TimelineOutput& authored, float time, float end);
  void release(const TimelineAsset& timeline);
};

namespace {

// Without a duration, an entry at 2 with a clip of 3 seconds ends at 5, or at the timeline's end
// if the clip loops.
float endOf(const TimelineEntry& entry, float timelineEnd) {
  if (entry.duration > 0) return entry.start + entry.duration;
  return entry.clip && !entry.clip->loop ? entry.start + entry.clip->length : timelineEnd;
}

// The end is exclusive: of an entry from 2 to 5 and one from 5 to 7, time 5 finds the second,
// whatever their order.
const TimelineEntry* entryAt(const TimelineOutput& output, float time, float timelineEnd) {
  const TimelineEntry* found = nullptr;
  for (const TimelineEntry& entry : output.entries)
    if (entry.start <= time && time < endOf(entry, timelineEnd)) found = &entry;  // a later one covers an earlier one
  return found;
}

// Returns the latest entry with a clip that has begun. Its last moment stays until the next clip begins.
const TimelineEntry* latestClip(const TimelineOutput& output, float time) {
  // The entries need not be sorted: the greatest start wins, and of equal starts the one further
  // down the list.
  const TimelineEntry* found = nullptr;
  for (const TimelineEntry& entry : output.entries)
    if (entry.clip && entry.start <= time && (!found || entry.start >= found->start)) found = &entry;
  return found;
}

}  // namespace

TimelinePlayer::TimelinePlayer() = default;
TimelinePlayer::~TimelinePlayer() = default;

void TimelinePlayer::setTimeline(Asset<TimelineAsset> timeline) {
  // Stops first, because releasing the stage reads the timeline that it was built from.
  stop();
  timeline_ = std::move(timeline);
}

void TimelinePlayer::play() {
  stop();
  if (!timeline_) return;
  stage_ = std::make_shared<Stage>();
  stage_->outputs.resize(timeline_->outputs.size());
  for (int i = 0; i < outputCount(); ++i) {
    Stage::Output& staged = stage_->outputs[static_cast<std::size_t>(i)];
    staged.target = target(i);
    if (staged.target) staged.pose.rebind(*staged.target);
    // Entries without a camera get a null too, because `show` looks cameras up by the index of the
    // entry.
    for (const TimelineEntry& entry : output(i).entries) {
      const auto place = entry.camera.empty() ? Ref<Transform>() : transform().find(entry.camera);
      staged.cameras.push_back(place ? place->getComponent<VirtualCamera>() : nullptr);
    }
  }
  playing_ = true;
  fresh_ = true;
}

void TimelinePlayer::stop() {
  leaveStage();
  playing_ = false;
  time_ = 0;
}

void TimelinePlayer::leaveStage() {
  if (stage_) stage_->release(*timeline_);
  stage_.reset();
}

Ref<SceneObject> TimelinePlayer::target(int index) const {
  const TimelineOutput& authored = output(index);
  // A binding wins over the authored path, even if its target is null. An empty path means the
  // player's own object.
  for (const TimelineBinding& binding : bindings_)
    if (binding.output == authored.name) return binding.target;
  const auto place = authored.path.empty() ? Ref<Transform>(transform()) : transform().find(authored.path);
  return place ? Ref<SceneObject>(place->object()) : nullptr;
}

void TimelinePlayer::bind(int index, Ref<SceneObject> target) {
  const std::string& name = output(index).name;
  std::erase_if(bindings_, [&name](const TimelineBinding& binding) { return binding.output == name; });
  bindings_.push_back({name, target});
  if (!stage_) return;
  Stage::Output& staged = stage_->outputs[static_cast<std::size_t>(index)];
  staged.target = target;
  if (target) staged.pose.rebind(*target);
}

void TimelinePlayer::onEnable() {
  AnimationSteps::add(*this);
  if (playOnEnable_ && !playing_) play();
}

void TimelinePlayer::onDisable() {
  AnimationSteps::remove(*this);
  stop();
}

void TimelinePlayer::advance(float seconds) {
  if (!playing_) return leaveStage();
  // The first step shows time 0 without adding `seconds`, so that the beginning is not skipped.
  const bool first = std::exchange(fresh_, false);
  const float before = time_;
  if (!first) time_ = std::min(time_ + seconds, duration());

  // Signals may stop, rebind or destroy the timeline, so everything else comes before them.
  const auto timeline = timeline_;
  // These copies keep the timeline and the stage alive through the loop and show whether `stage_`
  // has been replaced meanwhile.
  const auto stage = stage_;
  for (std::size_t i = 0; i < timeline->outputs.size(); ++i) {
    stage->show(stage->outputs[i], timeline->outputs[i], time_, timeline->duration);
    if (stage_ != stage) return;
  }
  const float now = time_;
  const bool over = now >= timeline->duration;
  const Ref<TimelinePlayer> self = this;
  for (int i = 0; i < static_cast<int>(timeline->outputs.size()); ++i) {
    const TimelineOutput& authored = timeline->outputs[static_cast<std::size_t>(i)];
    if (authored.type != TimelineOutputType::Signals) continue;
    for (const TimelineEntry& entry : authored.entries) {
      // The span is open at its beginning: from 1.0 to 1.1, an entry at 1.0 was due in the step
      // before and one at 1.1 is due now. The first step has no step before it, so an entry at 0
      // needs the extra test.
      const bool passed = (before < entry.start || (first && before == entry.start)) && entry.start <= now;
      if (!passed || !self || timeline_ != timeline) continue;
      const Ref<SceneObject> receiver = target(i);
      const auto component = receiver ? receiver->getComponent<SignalReceiver>() : nullptr;
      if (component) component->receive(entry.signal);
    }
  }
  // A signal that starts the timeline again sets the time back to 0, and then the new run must go
  // on.
  if (over && self && time_ == now) playing_ = false;
}

void TimelinePlayer::Stage::show(Output& output, const TimelineOutput& authored, float time, float end) {
  SceneObject* const target = output.target.get();
  if (!target) return;
  switch (authored.type) {
    case TimelineOutputType::Clips: {
      const TimelineEntry* const entry = latestClip(authored, time);
      if (!entry) return;
      const AnimationClip& clip = *entry->clip;
      // With a clip of 3 seconds that starts at 2 and has no duration of its own, time 9 gives
      // min(9, 5) - 2 = 3, its last moment. If it loops and the timeline ends at 10, the result is
      // 7, and fmod makes that 1.
      const float at = std::min(time, endOf(*entry, end)) - entry->start;
      return output.pose.show(entry->clip, clip.loop && clip.length > 0 ? std::fmod(at, clip.length) : at);
    }
    case TimelineOutputType::Active: return target->setActive(entryAt(authored, time, end) != nullptr);
    case TimelineOutputType::CameraBrain: {
      if (time >= end) return;  // the last view stays until the player leaves the stage
      const TimelineEntry* const entry = entryAt(authored, time, end);
      const auto camera = entry ? output.cameras[static_cast<std::size_t>(entry - authored.entries.data())] : nullptr;
      if (camera == output.shown) return;
      output.shown = camera;
      if (const auto brain = target->getComponent<engine::CameraBrain>()) brain->setOverride(camera);
      return;
    }
    case TimelineOutputType::Signals: return;
  }
}

// Ends the overrides, so that the priorities of the cameras decide again. Another timeline may have the camera already.
void TimelinePlayer::Stage::release(const TimelineAsset& timeline) {
  for (std::size_t i = 0; i < outputs.size() && i < timeline.outputs.size(); ++i) {
    SceneObject* const target = outputs[i].shown ? outputs[i].target.get() : nullptr;
    const auto brain = target ? target->getComponent<engine::CameraBrain>() : nullptr;
    if (brain && brain->overridingCamera() == outputs[i].shown) brain->setOverride(nullptr);
  }
}

}  // namespace engine
