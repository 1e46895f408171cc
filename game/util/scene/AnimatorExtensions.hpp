#pragma once

#include "engine/scene/Ref.hpp"

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {
class Animator;
}

// Quick answers about the parameters of animators, from tables that are made once for each controller. Main thread.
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

// Good until the next call. Animators without a controller are logged and share one table.
const AnimatorData& GetAnimatorData(engine::Ref<engine::Animator> animator);
// Forgets all tables: a controller's parameters may have changed.
void ClearLists();

void ResetAllTriggers(engine::Ref<engine::Animator> animator);
// To the controller's defaults.
void ResetAllParameters(engine::Ref<engine::Animator> animator);

bool ContainsParameter(engine::Ref<engine::Animator> animator, std::int32_t hash);
bool ContainsParameter(engine::Ref<engine::Animator> animator, std::string_view name);
bool ContainsTrigger(engine::Ref<engine::Animator> animator, std::string_view name);

// In seconds, 0 for an unknown clip.
float GetAnimationClipLength(engine::Ref<engine::Animator> animator, std::string_view clipName);
// Of the state that the layer is in.
float GetCurrentAnimatorStateLength(engine::Ref<engine::Animator> animator, std::int32_t layer = 0);

}  // namespace AnimatorExtensions
