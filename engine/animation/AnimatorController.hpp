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
  bool loop = false;  // also when the clip itself doesn't
  // A float parameter that sets the normalised time in place of the clock.
  std::string timeParameter;
  // Classes derived from StateBehaviour; each animator has its own.
  std::vector<std::string> behaviours;

  FIELDS(name, clip, speed, loop, timeParameter, behaviours)
};

// Set: a trigger that is set (and used up) or a bool that is on. Clear: a bool that is off.
ENUM(ConditionTest, std::uint8_t, Set, Clear, Greater, Less, Equal, NotEqual)

struct AnimatorCondition {
  std::string parameter;
  ConditionTest test = ConditionTest::Set;
  float value = 0;

  FIELDS(parameter, test, value)
};

// Taken at the first step where all conditions hold; the first of a layer's list wins, those from any state first.
struct AnimatorTransition {
  std::string from;  // empty: any state
  std::string to;
  std::vector<AnimatorCondition> conditions;
  float exitTime = -1;  // waits for this normalised time of the state; below 0: doesn't wait
  float duration = 0;   // seconds of blending
  bool toSelf = false;  // one from any state may restart the state it leads to

  FIELDS(from, to, conditions, exitTime, duration, toSelf)
};

struct AnimatorLayer {
  std::string name = "Base Layer";
  float weight = 1;
  std::vector<AnimatorState> states;  // the first is the one it begins with
  std::vector<AnimatorTransition> transitions;

  FIELDS(name, weight, states, transitions)
};

// The states that an animator can be in and what leads from one to the next. Changes after its first use don't count.
// In content:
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
  // For what must follow its triggers at once: a transition may cut into a blend, as if that were over, and a trigger
  // that no transition takes at the next step lapses.
  bool immediate = false;

  // Every clip once, in the order of the states; in an override with the replacements.
  virtual const std::vector<Asset<AnimationClip>>& clips() const;
  // Seconds, 0 when there is no clip of this name. A replacement also answers to the name of the clip it stands for.
  float clipLength(std::string_view clipName) const;

  // The one whose states are played: itself, or what an override wraps at the bottom.
  virtual const AnimatorController& base() const { return *this; }

  FIELDS(parameters, layers, immediate)

private:
  friend class Animator;
  const AnimatorProgram& program() const;
  mutable std::unique_ptr<AnimatorProgram> program_;
};

struct ClipOverride {
  std::string clip;  // name of the clip it stands for
  Asset<AnimationClip> replacement;

  FIELDS(clip, replacement)
};

// Another controller with some of its clips replaced by name. It may wrap an override in turn.
class AnimatorOverrideController : public AnimatorController {
public:
  static Asset<AnimatorOverrideController> wrap(Asset<AnimatorController> controller);

  const Asset<AnimatorController>& controller() const { return controller_; }
  // A pair for each clip of the controller at the bottom, in its order; the replacement is none where there isn't any.
  std::vector<ClipOverride> overrides() const;
  // Clips that the controller lacks are ignored. Animators that play it go on with the new clips.
  void apply(const std::vector<ClipOverride>& overrides);
  // None takes the replacement away. False when the controller has no clip of this name.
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

// Told when its state is entered. Derive, register with ASSET(Class, engine::StateBehaviour), name it in the state.
class StateBehaviour : public AssetObject {
public:
  virtual void onStateEntered(Animator& animator, const AnimatorStateInfo& state, int layer) = 0;
};

}  // namespace engine
