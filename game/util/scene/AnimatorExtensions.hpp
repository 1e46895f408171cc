#pragma once

#include "engine/scene/Ref.hpp"

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {
class Animator;
}

// Questions about the parameters of animators, answered from a cached table for each controller. Main thread only.
namespace AnimatorExtensions {

template <class T> struct ParamInfo {
  std::int32_t id = 0;  // engine::hash of its name
  T defaultValue{};
};

// The parameters of one controller, in its order.
struct AnimatorData {
  std::vector<ParamInfo<int>> intParams;
  std::vector<ParamInfo<float>> floatParams;
  std::vector<ParamInfo<std::uint8_t>> boolParams;
  std::vector<std::int32_t> triggers;  // ids

  explicit AnimatorData(const engine::Animator& animator);
  std::size_t TotalParams() const {
    return intParams.size() + floatParams.size() + boolParams.size() + triggers.size();
  }
};

// The result is valid until the next call. Animators without a controller are logged, and share one table.
const AnimatorData& GetAnimatorData(engine::Ref<engine::Animator> animator);
// Clears the cache, because the parameters of a controller may have changed.
void ClearLists();

void ResetAllTriggers(engine::Ref<engine::Animator> animator);
// Sets all parameters to the defaults of the controller, and resets the triggers.
void ResetAllParameters(engine::Ref<engine::Animator> animator);

bool ContainsParameter(engine::Ref<engine::Animator> animator, std::int32_t hash);
bool ContainsParameter(engine::Ref<engine::Animator> animator, std::string_view name);
bool ContainsTrigger(engine::Ref<engine::Animator> animator, std::string_view name);

// In seconds; 0 for an unknown clip.
float GetAnimationClipLength(engine::Ref<engine::Animator> animator, std::string_view clipName);
// The length of the state that the layer is in, in seconds.
float GetCurrentAnimatorStateLength(engine::Ref<engine::Animator> animator, std::int32_t layer = 0);

}  // namespace AnimatorExtensions
