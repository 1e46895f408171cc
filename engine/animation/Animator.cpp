/*
 * Runs an AnimatorProgram: it keeps the parameter values, advances the playing state of each
 * layer, takes transitions and blends the clips into one pose. The public methods reach the Player
 * through player(), which creates it and reloads it when the controller or the clip overrides have
 * changed. A frame goes through Animator::advance(): Player::step() moves time and picks
 * transitions, show() writes the pose if something changed, and tell() then reports entered states
 * and passed events. Reports wait in `notices` until the step is complete, because callbacks may
 * change, step or destroy animators.
 */
#include "engine/animation/Animator.hpp"

#include "engine/animation/AnimationSteps.hpp"
#include "engine/animation/AnimatorProgram.hpp"
#include "engine/animation/ClipPose.hpp"
#include "engine/base/Log.hpp"
#include "engine/base/Registration.hpp"

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT(Animator, Behaviour);
OPERATION(Animator, trigger);

namespace {

using State = AnimatorProgram::State;
using Transition = AnimatorProgram::Transition;

// A state that is playing. Its time is normalised: 1 is the length of the clip.
struct Playing {
  int state = -1;
  double time = 0;
  double before = 0;  // time before the latest step
  bool fresh = true;  // until its first step

  explicit operator bool() const { return state >= 0; }
};

// Normally only `current` is set. During a blend `next` gains weight while `current` loses it, and
// `latest()` is the state from which the next transition is searched.
struct PlayingLayer {
  Playing current;
  Playing next;    // the state that blends in
  Playing cutOff;  // the state that a blend was leaving when it was interrupted; fades out with `current`
  // Part of the outgoing weight that goes to `cutOff`; `current` gets the rest. It is 0 unless a
  // blend was interrupted.
  float cutOffShare = 0;
  float blendElapsed = 0;
  float blendDuration = 0;
  // 0 forces a check at the next opportunity, because `valuesVersion` starts at 1 and counts up.
  std::uint32_t checkedVersion = 0;  // version of the parameters when the transitions were last checked

  const Playing& latest() const { return next ? next : current; }
};

// A state that was entered or an event that was passed. It is reported when the step is complete.
struct Notice {
  // A Ref, because an earlier report may destroy the animator.
  Ref<Animator> animator;
  const AnimatorProgram* program = nullptr;
  int layer = 0;
  AnimatorStateInfo entered;
  int state = -1;
  Asset<AnimationClip> clip;  // set if an event of this clip was passed
  std::size_t event = 0;
};
std::vector<Notice> notices;  // a stack, because a report may step other animators

// Whether the latest step has passed `point`, in normalised time. A loop passes it once in every round.
bool passed(const Playing& playing, bool loops, double point) {
  if (loops) return std::floor(playing.time - point) > std::floor(playing.before - point);
  return playing.before < point && point <= playing.time;
}
// In a loop, an exit time up to 1 is met once in each round, while a larger one is a threshold:
// 2.5 is met from the middle of the third round on. Without a loop, time stops at 1, so an exit
// time of 1.2 is treated as 1; otherwise it could never be reached.
bool canExit(const Playing& playing, bool loops, double exitTime) {
  if (loops && exitTime <= 1) return passed(playing, true, exitTime);
  return playing.time >= (loops ? exitTime : std::min(exitTime, 1.0));
}

}  // namespace

struct Animator::Player {
  Asset<AnimatorController> source;
  const AnimatorProgram* program = nullptr;
  std::vector<Asset<AnimationClip>> clips;
  std::uint32_t clipsVersion = 0;

  std::vector<double> values;  // of the parameters; a double holds every int exactly
  std::uint32_t valuesVersion = 1;
  std::uint32_t triggersResetAt = 0;  // version of the parameters at the latest resetTriggers
  // Parallel to `program->layers`. indexOf() finds a layer's number from its address, so it must
  // be given an element of this vector and not a copy.
  std::vector<PlayingLayer> layers;
  ClipPose pose;
  bool changed = false;    // since the pose was last shown
  bool beginAnew = false;  // restart when the animator is switched on again
  std::vector<int> usedTriggers;
  // One instance for each class name, shared by the states that name it. A name that could not be
  // created is kept with null, so its warning appears once.
  std::vector<std::pair<std::string, Asset<StateBehaviour>>> behaviours;
  std::function<void(const AnimatorStateInfo&, int)> listener;

  void load(const Asset<AnimatorController>& controller, const AnimatorProgram* newProgram);
  void restart();
  void setDefaults();
  void resetTriggers();
  void set(std::int32_t id, ParameterType type, double value);
  double get(std::int32_t id) const;

  // `playing` must hold a state, since -1 would become a huge index.
  const State& state(const PlayingLayer& layer, const Playing& playing) const {
    return program->layers[static_cast<std::size_t>(indexOf(layer))].states[static_cast<std::size_t>(playing.state)];
  }
  const Asset<AnimationClip>& clip(const State& state) const {
    static const Asset<AnimationClip> none;
    return state.clip < 0 ? none : clips[static_cast<std::size_t>(state.clip)];
  }
  bool loops(const State& state) const { return state.loop || (state.clip >= 0 && clip(state)->loop); }
  AnimatorStateInfo info(const PlayingLayer& layer, const Playing& playing) const;

  int indexOf(const PlayingLayer& layer) const { return static_cast<int>(&layer - layers.data()); }

  void step(Animator& animator, double seconds, bool byHand);
  void advance(Animator& animator, PlayingLayer& layer, Playing& playing, double seconds, bool byHand);
  const Transition* findTransition(const PlayingLayer& layer) const;
  bool holds(const AnimatorProgram::Condition& condition) const;
  void begin(Animator& animator, PlayingLayer& layer, const Transition& transition);
  void enter(PlayingLayer& layer, int state, double time);
  void show();
  void tell(Animator& animator, const Notice& notice);
};

// Takes over a controller. If the program is the same, only the clips are exchanged, and states
// and parameters go on. With a new program the values are carried over and every layer starts
// again. Passing through no controller at all loses the values, because then there is no old
// program to match them with.
void Animator::Player::load(const Asset<AnimatorController>& controller, const AnimatorProgram* newProgram) {
  const auto oldSource = std::exchange(source, controller);  // keeps the old program alive
  const AnimatorProgram* const oldProgram = std::exchange(program, newProgram);
  clipsVersion = clipOverridesVersion;
  changed = true;
  if (!program) return;
  clips = controller->clips();
  if (program == oldProgram) return;

  const auto oldValues = std::exchange(values, {});
  setDefaults();
  // Values are matched by parameter id, not by position, since the same parameter may have another
  // index in the new program. One whose type has changed keeps its new default.
  for (std::size_t i = 0; oldProgram && i < oldValues.size(); ++i) {
    const int index = program->parameter(oldProgram->parameterIds[i]);
    if (index < 0 || oldProgram->parameterTypes[i] == ParameterType::Trigger) continue;
    const auto kept = static_cast<std::size_t>(index);
    if (program->parameterTypes[kept] == oldProgram->parameterTypes[i]) values[kept] = oldValues[i];
  }
  layers.assign(program->layers.size(), {});
  restart();
}

// The first state of a layer is its entry state. A layer without states keeps an empty `current`,
// which step() and show() skip.
void Animator::Player::restart() {
  beginAnew = false;
  for (std::size_t i = 0; i < layers.size(); ++i)
    if (!program->layers[i].states.empty()) enter(layers[i], 0, 0);
}

// Values are stored in the order of the base controller's parameters. Triggers start unset,
// whatever their default value says.
void Animator::Player::setDefaults() {
  values.clear();
  for (const AnimatorParameter& parameter : source->base().parameters)
    values.push_back(parameter.type == ParameterType::Trigger ? 0 : parameter.defaultValue);
  ++valuesVersion;
}

// An unknown id or a wrong type is ignored. The version grows only when a value really changes, so
// repeating the same value in every frame does not make the layers search their transitions again.
void Animator::Player::set(std::int32_t id, ParameterType type, double value) {
  const int index = program->parameter(id);
  if (index < 0) return;
  const auto at = static_cast<std::size_t>(index);
  if (values[at] == value || program->parameterTypes[at] != type) return;
  values[at] = value;
  ++valuesVersion;
}

double Animator::Player::get(std::int32_t id) const {
  const int index = program->parameter(id);
  return index < 0 ? 0 : values[static_cast<std::size_t>(index)];
}

// The length is the playing time at the state's own speed: a clip of 2 s at speed 2 or -2 gives 1
// s. Speed 0 leaves the clip's length as it is, to avoid a division by zero.
AnimatorStateInfo Animator::Player::info(const PlayingLayer& layer, const Playing& playing) const {
  if (!playing) return {};
  const State& playingState = state(layer, playing);
  const auto& playingClip = clip(playingState);
  const float speed = std::abs(playingState.speed);
  return {.nameHash = playingState.nameHash,
      .pathHash = playingState.pathHash,
      .length = playingClip ? playingClip->length / (speed > 0 ? speed : 1) : 0,
      .normalizedTime = static_cast<float>(playing.time),
      .loop = loops(playingState)};
}

// Moves all layers on. Each layer takes at most one transition in a step.
void Animator::Player::step(Animator& animator, double seconds, bool byHand) {
  // A step by hand while the animator is disabled thus cancels the pending restart, and the states
  // go on from here when it is enabled.
  beginAnew = false;
  for (PlayingLayer& layer : layers) {
    if (!layer.current) continue;
    advance(animator, layer, layer.current, seconds, byHand);
    if (layer.next) {
      advance(animator, layer, layer.next, seconds, byHand);
      layer.blendElapsed += static_cast<float>(seconds);
      changed = true;
      // When the blend is over, the incoming state becomes the only one. This also clears
      // `checkedVersion`, so its transitions are searched right away. While a blend still runs,
      // only an `immediate` program goes on to search, which is how blends get interrupted.
      if (layer.blendElapsed >= layer.blendDuration)
        layer = {.current = layer.next};
      else if (!program->immediate)
        continue;
    }
    // With unchanged parameters the conditions give the same result as before, so the search is
    // skipped. A state with `waits` is searched in every step, because an exit time can be reached
    // without any parameter changing.
    if (layer.checkedVersion == valuesVersion && !state(layer, layer.latest()).waits) continue;
    // Must come before begin(), which sets the version back to 0 for the state that it starts.
    layer.checkedVersion = valuesVersion;
    if (const Transition* const transition = findTransition(layer)) begin(animator, layer, *transition);
  }
  // Reset only now, because several layers may use the same trigger.
  for (const int trigger : usedTriggers) values[static_cast<std::size_t>(trigger)] = 0;
  usedTriggers.clear();
  if (program->immediate) resetTriggers();
}

// Setting a trigger raises the version, so if the version is the same as at the latest reset, no
// trigger has been set since and the loop can be skipped.
void Animator::Player::resetTriggers() {
  if (std::exchange(triggersResetAt, valuesVersion) == valuesVersion) return;
  for (std::size_t i = 0; i < values.size(); ++i)
    if (program->parameterTypes[i] == ParameterType::Trigger) values[i] = 0;
}

// Moves one state on by `seconds` and queues what it entered or passed. The first call for a state
// queues its entry before time moves, so the report carries the time at which it was entered.
void Animator::Player::advance(Animator& animator, PlayingLayer& layer, Playing& playing, double seconds, bool byHand) {
  const State& playingState = state(layer, playing);
  const AnimationClip* const playingClip = clip(playingState).get();
  const bool first = std::exchange(playing.fresh, false);
  if (first && (listener || !playingState.behaviours.empty()))
    notices.push_back({.animator = animator,
        .program = program,
        .layer = indexOf(layer),
        .entered = info(layer, playing),
        .state = playing.state});

  playing.before = playing.time;
  // The parameter is the time itself, so speed and elapsed seconds play no part. It is not limited
  // here; show() wraps or clamps it.
  if (playingState.timeParameter >= 0) {
    playing.time = values[static_cast<std::size_t>(playingState.timeParameter)];
  } else if (!playingClip || playingClip->length <= 0) {
    // Nothing to play counts as finished, so a state that does not loop meets its exit time at
    // once.
    playing.time = 1;
  } else if (!first || byHand) {  // a state shows its first moment in the frame in which it begins
    // Seconds become a share of the clip: 0.1 s at speed 2 in a clip of 0.5 s adds 0.4.
    playing.time += seconds * playingState.speed / playingClip->length;
    if (!loops(playingState)) playing.time = std::clamp(playing.time, 0.0, 1.0);
  }
  if (!playingClip) return;
  // A clip without tracks, or a time that stands still, leaves the pose as it is and saves writing
  // it again.
  if (!playingClip->tracks.empty() && (first || playing.time != playing.before)) changed = true;
  for (std::size_t i = 0; i < playingClip->events.size(); ++i) {
    const double at = playingClip->length > 0 ? playingClip->events[i].time / playingClip->length : 0;
    // passed() leaves out the starting point, so an event exactly where the state begins, such as
    // at time 0, needs the second test.
    if (passed(playing, loops(playingState), at) || (first && at == playing.before))
      notices.push_back({.animator = animator, .clip = clip(playingState), .event = i});
  }
}

// The first match in the program's order wins. A negative exit time means that there is none, and
// a transition without conditions holds as soon as its exit time allows.
const Transition* Animator::Player::findTransition(const PlayingLayer& layer) const {
  const State& from = state(layer, layer.latest());
  for (const Transition& transition : from.transitions) {
    if (transition.exitTime >= 0 && !canExit(layer.latest(), loops(from), transition.exitTime)) continue;
    if (std::all_of(
            transition.conditions.begin(), transition.conditions.end(), [this](const auto& c) { return holds(c); }))
      return &transition;
  }
  return nullptr;
}

bool Animator::Player::holds(const AnimatorProgram::Condition& condition) const {
  const double value = values[static_cast<std::size_t>(condition.parameter)];
  switch (condition.test) {
    case ConditionTest::Set: return value != 0;
    case ConditionTest::Clear: return value == 0;
    case ConditionTest::Greater: return value > condition.value;
    case ConditionTest::Less: return value < condition.value;
    case ConditionTest::Equal: return value == condition.value;
    case ConditionTest::NotEqual: return value != condition.value;
  }
  return false;
}

void Animator::Player::begin(Animator& animator, PlayingLayer& layer, const Transition& transition) {
  for (const auto& condition : transition.conditions)
    if (program->parameterTypes[static_cast<std::size_t>(condition.parameter)] == ParameterType::Trigger)
      usedTriggers.push_back(condition.parameter);
  // Without a duration the new state replaces the whole layer, including a running blend.
  // Advancing by 0 uses up its first step, so its entry is reported now and its time moves from
  // the next step on.
  if (transition.duration <= 0) {
    enter(layer, transition.to, 0);
    return advance(animator, layer, layer.current, 0, false);
  }
  // Interrupting a blend keeps the picture steady: at a quarter of the way, `cutOff` gets a share
  // of 0.75 and the new `current` 0.25, just as they were weighted. A state cut off by an earlier
  // interruption is dropped. The division is sound because a finished blend, or one of no
  // duration, never remains in `next`.
  if (layer.next) {
    layer.cutOff = std::exchange(layer.current, layer.next);
    layer.cutOffShare = 1 - layer.blendElapsed / layer.blendDuration;
  }
  layer.checkedVersion = 0;
  layer.next = {.state = transition.to};
  layer.blendElapsed = 0;
  layer.blendDuration = transition.duration;
  changed = true;
  advance(animator, layer, layer.next, 0, false);
}

// Starts the layer afresh, without blend or cut-off state. `before` equals `time`, so events that
// lie before the entry time are not reported: entering at 0.5 skips one at 0.2.
void Animator::Player::enter(PlayingLayer& layer, int state, double time) {
  layer = {.current = {.state = state, .time = time, .before = time}};
  changed = true;
}

// Mixes the states of each layer with weights that add up to 1. Halfway through a blend with a
// `cutOffShare` of 0.75, they are 0.375 for `cutOff`, 0.125 for `current` and 0.5 for `next`.
void Animator::Player::show() {
  const auto add = [this](const PlayingLayer& layer, const Playing& playing, float weight) {
    const State& playingState = state(layer, playing);
    const auto& playingClip = clip(playingState);
    if (!playingClip) return;
    // A loop at 2.25 shows 0.25 of its clip. Without a loop the time is clamped instead, because
    // wrapping would turn the end, 1, into the beginning.
    const double time =
        loops(playingState) ? playing.time - std::floor(playing.time) : clamp01(static_cast<float>(playing.time));
    pose.add(playingClip, static_cast<float>(time) * playingClip->length, weight);
  };
  changed = false;
  pose.begin();
  for (PlayingLayer& layer : layers) {
    if (!layer.current) continue;
    pose.beginLayer();
    const float blend = layer.next ? layer.blendElapsed / layer.blendDuration : 0;
    if (layer.cutOff) add(layer, layer.cutOff, (1 - blend) * layer.cutOffShare);
    add(layer, layer.current, (1 - blend) * (1 - layer.cutOffShare));
    if (layer.next) add(layer, layer.next, blend);
    pose.endLayer(program->layers[static_cast<std::size_t>(indexOf(layer))].weight);
  }
  pose.write();
}

// Delivers one notice: an event goes to the object's components, an entry to the state's
// behaviours and then to the listener. An exception ends this notice, so later behaviours and the
// listener do not hear of it.
void Animator::Player::tell(Animator& animator, const Notice& notice) {
  if (notice.clip) {
    // Copied, so that the operation may change the clip's events. `at` throws if an earlier report
    // has shortened the list, and advance() logs that.
    const AnimationEvent event = notice.clip->events.at(notice.event);
    if (!callOperation(animator.object(), event.operation, event.argument))
      logWarning("Nothing on " + animator.name() + " answers the event " + event.operation);
    return;
  }
  const auto playing = source;  // keeps `names` alive if a behaviour replaces the controller
  const auto& names =
      program->layers[static_cast<std::size_t>(notice.layer)].states[static_cast<std::size_t>(notice.state)].behaviours;
  for (const std::string& name : names) {
    const auto known =
        std::find_if(behaviours.begin(), behaviours.end(), [&](const auto& b) { return b.first == name; });
    Asset<StateBehaviour> behaviour = known == behaviours.end() ? nullptr : known->second;
    if (known == behaviours.end()) {
      const ClassInfo* const type = ClassInfo::find(name);
      if (type && type->derivesFrom(engine::classInfo<StateBehaviour>()))
        behaviour = assetCast<StateBehaviour>(createAsset(*type));
      if (!behaviour) logWarning("There is no state behaviour " + name);
      behaviours.emplace_back(name, behaviour);
    }
    if (behaviour) behaviour->onStateEntered(animator, notice.entered, notice.layer);
  }
  const auto call = listener;  // a copy, because the listener may replace itself
  if (call) call(notice.entered, notice.layer);
}

Animator::Animator() = default;
Animator::~Animator() = default;

// Loading is delayed until the player is needed, so any call may load a changed controller and
// begin its states again. Null also comes back for a player that exists only to hold a listener.
Animator::Player* Animator::player() const {
  if (!player_) {
    if (!controller_) return nullptr;
    player_ = std::make_unique<Player>();
    player_->pose.rebind(object());
  }
  if (player_->source != controller_ || player_->clipsVersion != clipOverridesVersion)
    player_->load(controller_, controller_ ? &controller_->base().program() : nullptr);
  return player_->program ? player_.get() : nullptr;
}

void Animator::setController(Asset<AnimatorController> controller) {
  player();  // the present values must be known before the controller changes
  controller_ = std::move(controller);
}

void Animator::setTrigger(std::int32_t id) {
  if (Player* const p = player()) p->set(id, ParameterType::Trigger, 1);
}
void Animator::resetTrigger(std::int32_t id) {
  if (Player* const p = player()) p->set(id, ParameterType::Trigger, 0);
}
void Animator::resetTriggers() {
  if (Player* const p = player()) p->resetTriggers();
}
void Animator::setBool(std::int32_t id, bool value) {
  if (Player* const p = player()) p->set(id, ParameterType::Bool, value);
}
void Animator::setInt(std::int32_t id, int value) {
  if (Player* const p = player()) p->set(id, ParameterType::Int, value);
}
void Animator::setFloat(std::int32_t id, float value) {
  if (Player* const p = player()) p->set(id, ParameterType::Float, value);
}
bool Animator::getBool(std::int32_t id) const {
  const Player* const p = player();
  return p && p->get(id) != 0;
}
int Animator::getInt(std::int32_t id) const {
  const Player* const p = player();
  return p ? toInt32(p->get(id)) : 0;
}
float Animator::getFloat(std::int32_t id) const {
  const Player* const p = player();
  return p ? static_cast<float>(p->get(id)) : 0;
}

std::span<const AnimatorParameter> Animator::parameters() const {
  if (!controller_) return {};
  return controller_->base().parameters;
}

// Only records the state; the pose follows with the next step. An unknown state or layer changes
// nothing.
void Animator::play(std::int32_t state, int layer, float normalizedTime) {
  Player* const p = player();
  if (!p) return;
  for (std::size_t i = 0; i < p->layers.size(); ++i) {
    if (layer >= 0 && i != static_cast<std::size_t>(layer)) continue;
    const int index = p->program->layers[i].find(state);
    if (index < 0) continue;
    p->enter(p->layers[i], index, normalizedTime);
    // Otherwise onEnable() would replace the chosen state with the first one.
    p->beginAnew = false;
    return;
  }
}

// During a blend this is the state being left, not the one blending in.
AnimatorStateInfo Animator::currentState(int layer) const {
  const Player* const p = player();
  if (!p || layer < 0 || layer >= static_cast<int>(p->layers.size())) return {};
  const PlayingLayer& playing = p->layers[static_cast<std::size_t>(layer)];
  return p->info(playing, playing.current);
}

bool Animator::inTransition(int layer) const {
  const Player* const p = player();
  return p && layer >= 0 && layer < static_cast<int>(p->layers.size()) &&
         p->layers[static_cast<std::size_t>(layer)].next;
}

std::span<const Asset<AnimationClip>> Animator::clips() const {
  if (!controller_) return {};
  return controller_->clips();
}

float Animator::clipLength(std::string_view clipName) const {
  return controller_ ? controller_->clipLength(clipName) : 0;
}

void Animator::step(float seconds) { advance(seconds, true); }

// Calls may nest, since a callback can step this or another animator. Each call handles the
// notices from `firstNotice` on and cuts the stack back to that size, leaving those of the outer
// call in place.
void Animator::advance(float seconds, bool byHand) {
  Player* const p = player();
  if (!p) return;
  const std::size_t firstNotice = notices.size();
  p->step(*this, static_cast<double>(seconds) * speed_, byHand);
  if (p->changed) p->show();
  if (notices.size() == firstNotice) return;
  for (std::size_t i = firstNotice; i < notices.size(); ++i) {
    // A copy, because a nested step may grow the vector and move its elements.
    const Notice notice = notices[i];
    Animator* const animator = notice.animator.get();
    // The null test must come first, because `p` dies with its animator. An entry is dropped if
    // its program has been replaced, since its state index belongs to the old one. An event is
    // still delivered, because the notice holds its clip.
    if (!animator || animator->player() != p || (!notice.clip && p->program != notice.program)) continue;
    try {
      p->tell(*animator, notice);
    } catch (...) {
      logCurrentException("an animator's callback");
    }
  }
  notices.resize(firstNotice);
}

// Creates the player even without a controller, so that the listener is kept until one is set.
void Animator::onStateEntered(std::function<void(const AnimatorStateInfo&, int)> listener) {
  if (!player_) {
    player_ = std::make_unique<Player>();
    player_->pose.rebind(object());
  }
  player_->listener = std::move(listener);
}

void Animator::onEnable() {
  // Done even without a controller, so that one set later is played.
  AnimationSteps::add(*this);
  Player* const p = player();
  if (!p) return;
  p->pose.rebind(object());
  if (p->beginAnew) p->restart();
}

void Animator::onDisable() {
  AnimationSteps::remove(*this);
  Player* const p = player();
  if (!p || keepStateOnDisable_) return;
  // The restart waits for onEnable(). Until then currentState() still gives the old state.
  p->beginAnew = true;
  if (enabled()) p->setDefaults();  // the object was deactivated, rather than this component disabled
}

}  // namespace engine
