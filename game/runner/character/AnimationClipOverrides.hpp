#pragma once

#include "engine/animation/AnimatorController.hpp"

#include <algorithm>
#include <string_view>
#include <vector>

// The replacements of an override controller, to be changed by the names of the clips and then applied at once.
struct AnimationClipOverrides {
  explicit AnimationClipOverrides(const engine::AnimatorOverrideController& controller)
      : pairs(controller.overrides()) {}

  // None when there is no such clip, or nothing replaces it.
  engine::Asset<engine::AnimationClip> Get(std::string_view clipName) const {
    const auto found = std::ranges::find(pairs, clipName, &engine::ClipOverride::clip);
    return found == pairs.end() ? nullptr : found->replacement;
  }
  // Nothing changes when there is no such clip.
  void Set(std::string_view clipName, const engine::Asset<engine::AnimationClip>& replacement) {
    const auto found = std::ranges::find(pairs, clipName, &engine::ClipOverride::clip);
    if (found != pairs.end()) found->replacement = replacement;
  }

  std::vector<engine::ClipOverride> pairs;
};
