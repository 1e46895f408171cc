#pragma once

#include "engine/animation/AnimatorController.hpp"

#include <optional>
#include <vector>

namespace engine {

// A controller in which every name is replaced by an index.
struct AnimatorProgram {
  struct Condition {
    int parameter;
    ConditionTest test;
    double value;
  };
  struct Transition {
    int to;
    std::vector<Condition> conditions;
    float exitTime;  // below 0: does not wait
    float duration;
  };
  struct State {
    std::int32_t nameHash = 0;
    std::int32_t pathHash = 0;
    int clip = -1;
    float speed = 1;
    bool loop = false;
    int timeParameter = -1;
    std::vector<Transition> transitions;  // those from any state first
    bool waits = false;                   // a transition depends on the state's time
    std::vector<std::string> behaviours;
  };
  struct Layer {
    float weight = 1;
    std::vector<State> states;

    int find(std::int32_t hash) const;
  };

  std::vector<std::int32_t> parameterIds;
  std::vector<ParameterType> parameterTypes;
  std::vector<Layer> layers;
  bool immediate = false;
  std::vector<Asset<AnimationClip>> clips;

  explicit AnimatorProgram(const AnimatorController& controller);
  // Returns the index of a parameter, or -1.
  int parameter(std::int32_t id) const {
    for (std::size_t i = 0; i < parameterIds.size(); ++i)
      if (parameterIds[i] == id) return static_cast<int>(i);
    return -1;
  }

private:
  int clipIndex(const Asset<AnimationClip>& clip);
  std::optional<Transition> translate(const AnimatorTransition& authored, const Layer& layer) const;
};

// Incremented with each change to an override controller, so that an animator sees quickly whether its clips are still
// right.
extern std::uint32_t clipOverridesVersion;

}  // namespace engine
