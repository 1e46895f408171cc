/*
 * Keeps a table of parameters per animator controller, and resets or looks up parameters with it.
 * `GetAnimatorData` is the way in: it finds the controller's id in the key list, or reads the
 * parameters from the animator and appends a new table. The lists are shared by all callers
 * without a lock, so calls must not overlap between threads. The two functions for lengths ask the
 * animator directly.
 */
#include "game/util/scene/AnimatorExtensions.hpp"

#include "engine/animation/Animator.hpp"
#include "game/framework/core/Log.hpp"
#include "game/util/scene/SceneTools.hpp"

#include <algorithm>

using engine::Animator;
using engine::Ref;

namespace AnimatorExtensions {

namespace {

// The next new controller after this many empties the whole cache instead of replacing a single
// table.
constexpr std::size_t maxTables = 41;

// Two parallel lists: the instance ids of the controllers (0 for no controller), and their tables.
std::vector<std::int32_t> ListAnimatorKeys;
// Both lists must grow and shrink together, as a table is found by the index of its key.
std::vector<AnimatorData> ListAnimatorDatas;

// Animators without a controller share the key 0 and so the same table. The error is logged at
// every lookup, even when the table exists.
std::int32_t keyOf(const Animator& animator) {
  if (animator.controller()) return animator.controller()->instanceId();
  Log::WriteError("No RuntimeAnimatorController " + Tools::getFullPath(animator.transform()));
  return 0;
}

template <class T> bool contains(const std::vector<ParamInfo<T>>& parameters, std::int32_t id) {
  return std::ranges::find(parameters, id, &ParamInfo<T>::id) != parameters.end();
}

}  // namespace

// Sorts the parameters by type, since each type has its own setter. Defaults arrive as a float and
// are converted; triggers need none, because they are just reset.
AnimatorData::AnimatorData(const Animator& animator) {
  for (const engine::AnimatorParameter& parameter : animator.parameters()) {
    const std::int32_t id = parameter.id();
    switch (parameter.type) {
      case engine::ParameterType::Int: intParams.push_back({id, static_cast<int>(parameter.defaultValue)}); break;
      case engine::ParameterType::Float: floatParams.push_back({id, parameter.defaultValue}); break;
      case engine::ParameterType::Bool: boolParams.push_back({id, parameter.defaultValue != 0}); break;
      case engine::ParameterType::Trigger: triggers.push_back(id); break;
    }
  }
}

// The reference holds only until a lookup adds another table or the lists are cleared, because
// either can move or destroy the tables. Don't store it.
const AnimatorData& GetAnimatorData(Ref<Animator> animator) {
  const std::int32_t key = keyOf(*animator);
  const auto found = std::ranges::find(ListAnimatorKeys, key);
  if (found != ListAnimatorKeys.end()) return ListAnimatorDatas[found - ListAnimatorKeys.begin()];

  // Must come before the key is appended, or the new key would be cleared as well and the lists
  // would no longer match.
  if (ListAnimatorKeys.size() == maxTables) ClearLists();
  ListAnimatorKeys.push_back(key);
  // Read from this animator, but then used for any other with the same controller.
  return ListAnimatorDatas.emplace_back(*animator);
}

void ClearLists() {
  ListAnimatorKeys.clear();
  ListAnimatorDatas.clear();
}

void ResetAllTriggers(Ref<Animator> animator) {
  for (const std::int32_t trigger : GetAnimatorData(animator).triggers) animator->resetTrigger(trigger);
}

// Restores the defaults recorded in the table, not values that were set on this animator later.
// `data` is used up to the last loop, so no lookup of another controller may be added in between.
void ResetAllParameters(Ref<Animator> animator) {
  const AnimatorData& data = GetAnimatorData(animator);
  for (const auto& parameter : data.intParams) animator->setInt(parameter.id, parameter.defaultValue);
  for (const auto& parameter : data.floatParams) animator->setFloat(parameter.id, parameter.defaultValue);
  for (const auto& parameter : data.boolParams) animator->setBool(parameter.id, parameter.defaultValue);
  for (const std::int32_t trigger : data.triggers) animator->resetTrigger(trigger);
}

// The id does not tell the type, so all four lists are searched.
bool ContainsParameter(Ref<Animator> animator, std::int32_t hash) {
  const AnimatorData& data = GetAnimatorData(animator);
  return contains(data.intParams, hash) || contains(data.floatParams, hash) || contains(data.boolParams, hash) ||
         std::ranges::find(data.triggers, hash) != data.triggers.end();
}

// Compares hashes, not names, so it relies on `engine::hash` giving the same number as the
// parameter's `id()`.
bool ContainsParameter(Ref<Animator> animator, std::string_view name) {
  return ContainsParameter(animator, engine::hash(name));
}

// Looks at triggers alone: a bool parameter with this name gives false.
bool ContainsTrigger(Ref<Animator> animator, std::string_view name) {
  const std::vector<std::int32_t>& triggers = GetAnimatorData(animator).triggers;
  return std::ranges::find(triggers, engine::hash(name)) != triggers.end();
}

float GetAnimationClipLength(Ref<Animator> animator, std::string_view clipName) {
  return animator->clipLength(clipName);
}

// Asked anew at each call, since the current state changes while the animator runs.
float GetCurrentAnimatorStateLength(Ref<Animator> animator, std::int32_t layer) {
  return animator->currentState(layer).length;
}

}  // namespace AnimatorExtensions
