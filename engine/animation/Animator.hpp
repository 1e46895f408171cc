#pragma once

#include "engine/animation/AnimatorController.hpp"
#include "engine/scene/Behaviour.hpp"

#include <functional>
#include <memory>
#include <span>

namespace engine {

struct AnimatorStateInfo {
  std::int32_t nameHash = 0;  // hash("Run")
  std::int32_t pathHash = 0;  // hash("Base Layer.Run")
  float length = 0;           // seconds
  float normalizedTime = 0;   // counts on above 1 in a loop
  bool loop = false;

  bool isName(std::int32_t hash) const { return hash == nameHash || hash == pathHash; }
  bool isName(std::string_view name) const { return isName(hash(name)); }
};

ENUM(AnimatorTime, std::uint8_t, Scaled, Real)

// Plays the states of a controller on its object and the objects below it. It is stepped after the routines and before
// `onLateFrame`. Values that a state has changed return to their values at rest when the state is left. States and
// parameters are named by text or by its engine::hash. Names that the controller does not have are ignored.
class Animator : public Behaviour {
public:
  Animator();
  ~Animator() override;

  const Asset<AnimatorController>& controller() const { return controller_; }
  // Parameters that both controllers have keep their values, except triggers. States begin again, unless only clips
  // were replaced.
  void setController(Asset<AnimatorController> controller);

  // The trigger stays set until a transition uses it or it is reset. It takes effect at the next step.
  void setTrigger(std::int32_t id);
  void setTrigger(std::string_view name) { setTrigger(hash(name)); }
  void resetTrigger(std::int32_t id);
  void resetTrigger(std::string_view name) { resetTrigger(hash(name)); }
  void resetTriggers();
  void setBool(std::int32_t id, bool value);
  void setBool(std::string_view name, bool value) { setBool(hash(name), value); }
  void setInt(std::int32_t id, int value);
  void setInt(std::string_view name, int value) { setInt(hash(name), value); }
  void setFloat(std::int32_t id, float value);
  void setFloat(std::string_view name, float value) { setFloat(hash(name), value); }
  // Also tells whether a trigger is set.
  bool getBool(std::int32_t id) const;
  bool getBool(std::string_view name) const { return getBool(hash(name)); }
  int getInt(std::int32_t id) const;
  int getInt(std::string_view name) const { return getInt(hash(name)); }
  float getFloat(std::int32_t id) const;
  float getFloat(std::string_view name) const { return getFloat(hash(name)); }
  // The parameters in the order of the controller; empty without a controller.
  std::span<const AnimatorParameter> parameters() const;

  // Enters a state at the given time, also if it already plays. Layer -1 stands for the first layer that has the state.
  // If the animator is disabled or its object inactive, the state shows when it runs again.
  void play(std::int32_t state, int layer = -1, float normalizedTime = 0);
  void play(std::string_view state, int layer = -1, float normalizedTime = 0) {
    play(hash(state), layer, normalizedTime);
  }

  AnimatorStateInfo currentState(int layer = 0) const;
  bool inTransition(int layer = 0) const;

  std::span<const Asset<AnimationClip>> clips() const;
  float clipLength(std::string_view clipName) const;

  float speed() const { return speed_; }
  void setSpeed(float speed) { speed_ = speed; }
  AnimatorTime updateMode() const { return updateMode_; }
  void setUpdateMode(AnimatorTime mode) { updateMode_ = mode; }
  // If this is false, states begin again when the animator is switched back on. If its object was inactive, the
  // parameters also return to their defaults.
  void setKeepStateOnDisable(bool keep) { keepStateOnDisable_ = keep; }

  // Moves on by hand, also while disabled or inactive. step(0) shows the pose at once.
  void step(float seconds);

  // Sets the only listener, which is called after the state's own behaviours. An empty function removes it.
  void onStateEntered(std::function<void(const AnimatorStateInfo& state, int layer)> listener);

  // For controls and signals, which call operations by name.
  void trigger(const std::string& name) { setTrigger(name); }

  void onEnable() override;
  void onDisable() override;

  FIELDS(controller_, speed_, updateMode_, keepStateOnDisable_)

private:
  friend struct AnimationSteps;
  struct Player;
  // Null without a controller.
  Player* player() const;
  void advance(float seconds, bool byHand);

  Asset<AnimatorController> controller_;
  float speed_ = 1;
  AnimatorTime updateMode_ = AnimatorTime::Scaled;
  bool keepStateOnDisable_ = false;
  mutable std::unique_ptr<Player> player_;
  std::uint32_t stepIndex_ = 0;
};

}  // namespace engine
