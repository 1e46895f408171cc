/*
 * Compiles an authored controller into tables in which states, parameters and clips are indices.
 * Parameters come first, then for each layer all its states and after them its transitions,
 * because the later ones look up indices of the earlier ones. A transition is copied into each
 * state that it may leave, and one that names an unknown state or parameter is dropped with a
 * warning.
 */
#include "engine/animation/AnimatorProgram.hpp"

#include "engine/base/Log.hpp"

#include <algorithm>

namespace engine {

// Starts above the 0 of an override's clipsVersion_, so that the first call builds its list.
std::uint32_t clipOverridesVersion = 1;

// Accepts the hash of "Run" as well as that of "Base Layer.Run". The first match wins, so a
// repeated name leads to the earlier state.
int AnimatorProgram::Layer::find(std::int32_t hash) const {
  const auto found = std::find_if(states.begin(), states.end(), [hash](const State& state) {
    return state.nameHash == hash || state.pathHash == hash;
  });
  return found == states.end() ? -1 : static_cast<int>(found - states.begin());
}

AnimatorProgram::AnimatorProgram(const AnimatorController& controller) : immediate(controller.immediate) {
  for (const AnimatorParameter& parameter : controller.parameters) {
    parameterIds.push_back(parameter.id());
    parameterTypes.push_back(parameter.type);
  }
  for (const AnimatorLayer& authored : controller.layers) {
    Layer& layer = layers.emplace_back();
    // The first layer counts in full, whatever weight is authored.
    layer.weight = layers.size() == 1 ? 1.0f : authored.weight;
    for (const AnimatorState& state : authored.states) {
      // A time parameter that the controller does not have gets -1, the same as an empty name.
      layer.states.push_back({.nameHash = hash(state.name),
          .pathHash = hash(authored.name + "." + state.name),
          .clip = clipIndex(state.clip),
          .speed = state.speed,
          .loop = state.loop,
          .timeParameter = state.timeParameter.empty() ? -1 : parameter(hash(state.timeParameter)),
          .behaviours = state.behaviours});
    }
    // Two passes put the transitions from any state first and keep the authored order within both
    // groups.
    for (const bool fromAny : {true, false}) {
      for (const AnimatorTransition& transition : authored.transitions) {
        if (transition.from.empty() != fromAny) continue;
        const auto translated = translate(transition, layer);
        if (!translated) {
          logWarning("Controller " + controller.name() + " has a transition from \"" + transition.from + "\" to \"" +
                     transition.to + "\" that names what isn't there");
          continue;
        }
        const int from = fromAny ? -1 : layer.find(hash(transition.from));
        // With the states Idle, Run and Jump, a transition from any state to Jump is copied to
        // Idle and Run, and to Jump itself only with `toSelf`.
        for (std::size_t i = 0; i < layer.states.size(); ++i) {
          const bool leaves =
              fromAny ? transition.toSelf || translated->to != static_cast<int>(i) : from == static_cast<int>(i);
          if (!leaves) continue;
          layer.states[i].transitions.push_back(*translated);
          layer.states[i].waits |= translated->exitTime >= 0;
        }
      }
    }
  }
}

std::optional<AnimatorProgram::Transition> AnimatorProgram::translate(
    const AnimatorTransition& authored, const Layer& layer) const {
  Transition transition{layer.find(hash(authored.to)), {}, authored.exitTime, authored.duration};
  if (transition.to < 0 || (!authored.from.empty() && layer.find(hash(authored.from)) < 0)) return std::nullopt;
  for (const AnimatorCondition& condition : authored.conditions) {
    transition.conditions.push_back({parameter(hash(condition.parameter)), condition.test, condition.value});
    if (transition.conditions.back().parameter < 0) return std::nullopt;
  }
  // Without conditions, the transition happens at the end of the state.
  if (transition.conditions.empty() && transition.exitTime < 0) transition.exitTime = 1;
  return transition;
}

// States with the same clip share an index. It is a position in `clips`, so that list may only
// grow at its end. No clip gives -1.
int AnimatorProgram::clipIndex(const Asset<AnimationClip>& clip) {
  if (!clip) return -1;
  const auto found = std::find(clips.begin(), clips.end(), clip);
  if (found != clips.end()) return static_cast<int>(found - clips.begin());
  clips.push_back(clip);
  return static_cast<int>(clips.size()) - 1;
}

}  // namespace engine
