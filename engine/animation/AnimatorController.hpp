#pragma once

#include "engine/animation/AnimationClip.hpp"
#include "engine/base/Hash.hpp"

#include <memory>
#include <string_view>

namespace engine {

class Animator;
struct AnimatorProgram;
struct AnimatorStateInfo;

ENUM(ParameterType, std::uint8_t, Trigger, Bool, Int, Float)

struct AnimatorParameter {
  std::string name;
  ParameterType type = ParameterType::Trigger;
  float defaultValue = 0;

  std::int32_t id() const { return hash(name); }

  FIELDS(name, type, defaultValue)
};

struct AnimatorState {
  std::string name;
  Asset<AnimationClip> clip;
  float speed = 1;
  bool loop = false;  // also if the clip itself does not loop
  // A float parameter that sets the normalised time. If empty, the time follows the clock.
  std::string timeParameter;
  // Names of classes that derive from StateBehaviour. Each animator makes its own objects of them.
  std::vector<std::string> behaviours;

  FIELDS(name, clip, speed, loop, timeParameter, behaviours)
};

// Set: a trigger that is set (the transition resets it) or a bool that is true. Clear: a bool that is false.
ENUM(ConditionTest, std::uint8_t, Set, Clear, Greater, Less, Equal, NotEqual)

struct AnimatorCondition {
  std::string parameter;
  ConditionTest test = ConditionTest::Set;
  float value = 0;

  FIELDS(parameter, test, value)
};

// A transition happens at the first step at which all its conditions hold. If several are possible, those from any
// state come first, and otherwise the order of the layer's list decides.
struct AnimatorTransition {
  std::string from;  // empty: any state
  std::string to;
  std::vector<AnimatorCondition> conditions;
  float exitTime = -1;  // waits for this normalised time of the state; below 0: does not wait
  float duration = 0;   // seconds of blending
  bool toSelf = false;  // whether a transition from any state may restart the state it leads to

  FIELDS(from, to, conditions, exitTime, duration, toSelf)
};

struct AnimatorLayer {
  std::string name = "Base Layer";
  float weight = 1;
  std::vector<AnimatorState> states;  // the layer begins with the first one
  std::vector<AnimatorTransition> transitions;

  FIELDS(name, weight, states, transitions)
};

// The states of an animator and the transitions between them. Changes after its first use have no effect. In content:
//   {"parameters": [["Jump"], ["Speed", "Float"]],
//    "layers": [{"states": [["Idle", "hero/idle.clip"], ["Run", "hero/run.clip"], ["Jump", "hero/jump.clip"]],
//                "transitions": [["Idle", "Run", [["Speed", "Greater", 0.1]]],
//                                ["", "Jump", [["Jump"]]],
//                                ["Jump", "Idle", [], 1, 0.2]]}]}
class AnimatorController : public AssetObject {
public:
  AnimatorController();
  ~AnimatorController() override;

  std::vector<AnimatorParameter> parameters;
  std::vector<AnimatorLayer> layers;
  // For animations that must follow triggers at once. A transition may interrupt a blend, which then counts as
  // complete, and a trigger that no transition uses at the next step is reset.
  bool immediate = false;

  // All clips, each once, in the order of the states. An override returns its replacements.
  virtual const std::vector<Asset<AnimationClip>>& clips() const;
  // Returns the length of a clip in seconds, or 0 if there is none with this name. A replacement is also found by the
  // name of the clip that it replaces.
  float clipLength(std::string_view clipName) const;

  // The controller whose states are played: this one, or for an override the innermost one that it wraps.
  virtual const AnimatorController& base() const { return *this; }

  FIELDS(parameters, layers, immediate)

private:
  friend class Animator;
  const AnimatorProgram& program() const;
  mutable std::unique_ptr<AnimatorProgram> program_;
};

struct ClipOverride {
  std::string clip;  // name of the clip that is replaced
  Asset<AnimationClip> replacement;

  FIELDS(clip, replacement)
};

// Another controller with some of its clips replaced by name. It may wrap another override.
class AnimatorOverrideController : public AnimatorController {
public:
  static Asset<AnimatorOverrideController> wrap(Asset<AnimatorController> controller);

  const Asset<AnimatorController>& controller() const { return controller_; }
  // Returns one entry for each clip of the innermost controller, in its order. `replacement` is null if the clip is not
  // replaced.
  std::vector<ClipOverride> overrides() const;
  // Names of clips that the controller does not have are ignored. Animators that play it continue with the new clips.
  void apply(const std::vector<ClipOverride>& overrides);
  // Null removes the replacement. Returns false if the controller has no clip with this name.
  bool replace(std::string_view clipName, Asset<AnimationClip> replacement);

  const std::vector<Asset<AnimationClip>>& clips() const override;
  const AnimatorController& base() const override;

  FIELDS(controller_, replacements_)

private:
  Asset<AnimatorController> controller_;
  std::vector<ClipOverride> replacements_;
  mutable std::vector<Asset<AnimationClip>> clips_;
  mutable std::uint32_t clipsVersion_ = 0;
};

// Called when its state is entered. Derive from it, register the class with ASSET(Class, engine::StateBehaviour), and
// list its name in the state.
class StateBehaviour : public AssetObject {
public:
  virtual void onStateEntered(Animator& animator, const AnimatorStateInfo& state, int layer) = 0;
};

}  // namespace engine
