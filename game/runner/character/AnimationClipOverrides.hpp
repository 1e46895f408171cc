#pragma once

#include "engine/animation/AnimatorController.hpp"

#include <algorithm>
#include <string_view>
#include <vector>

// The clip replacements of an override controller. Change them by clip name, then apply `pairs` to the controller.
struct AnimationClipOverrides {
  explicit AnimationClipOverrides(const engine::AnimatorOverrideController& controller)
      : pairs(controller.overrides()) {}

  // Returns null if there is no clip with this name, or if it is not replaced.
  engine::Asset<engine::AnimationClip> Get(std::string_view clipName) const {
    const auto found = std::ranges::find(pairs, clipName, &engine::ClipOverride::clip);
    return found == pairs.end() ? nullptr : found->replacement;
  }
  // Does nothing if there is no clip with this name.
  void Set(std::string_view clipName, const engine::Asset<engine::AnimationClip>& replacement) {
    const auto found = std::ranges::find(pairs, clipName, &engine::ClipOverride::clip);
    if (found != pairs.end()) found->replacement = replacement;
  }

  std::vector<engine::ClipOverride> pairs;
};
