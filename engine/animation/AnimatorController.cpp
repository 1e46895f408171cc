/*
 * Answers which clips a controller plays and lets an override swap them by name. A plain
 * controller compiles its program on first use and takes its clip list from there. An override
 * copies the list of the controller that it wraps and puts its own replacements in, so a clip
 * keeps its index through all wrappers. Each accepted replacement raises a global version, by
 * which overrides notice that their cached list is out of date.
 */
#include "engine/animation/AnimatorController.hpp"

#include "engine/animation/AnimatorProgram.hpp"
#include "engine/base/LowerCase.hpp"
#include "engine/content/AssetLoaders.hpp"

#include <algorithm>

namespace engine {

ASSET(AnimationClip, AssetObject);
ASSET(AnimatorController, AssetObject);
ASSET(AnimatorOverrideController, AnimatorController);
ASSET(StateBehaviour, AssetObject);
ASSET_LOADER(".clip", AnimationClip);
ASSET_LOADER(".controller", AnimatorController);

// Defined here, where AnimatorProgram is complete, because unique_ptr needs the full type to
// destroy it.
AnimatorController::AnimatorController() = default;
AnimatorController::~AnimatorController() = default;

const AnimatorProgram& AnimatorController::program() const {
  if (!program_) program_ = std::make_unique<AnimatorProgram>(*this);
  return *program_;
}

const std::vector<Asset<AnimationClip>>& AnimatorController::clips() const { return program().clips; }

// Archives keep their names in lower case, so names of clips are compared without regard to case, here and below.
float AnimatorController::clipLength(std::string_view clipName) const {
  const auto lengthIn = [clipName](const auto& names, const auto& lengths) {
    for (std::size_t i = 0; i < names.size(); ++i)
      if (equalIgnoringCase(names[i]->name(), clipName)) return lengths[i]->length;
    return 0.0f;
  };
  // If an override puts "sprint" in place of "run", this search finds "sprint" in the override's
  // own list. "run" is found by the second one, which takes the name from the base list and the
  // length from the same index of the own list.
  const float length = lengthIn(clips(), clips());
  return length > 0 ? length : lengthIn(base().clips(), clips());
}

Asset<AnimatorOverrideController> AnimatorOverrideController::wrap(Asset<AnimatorController> controller) {
  auto wrapper = createAsset<AnimatorOverrideController>();
  if (controller) wrapper->setName(controller->name());
  wrapper->controller_ = std::move(controller);
  return wrapper;
}

// Without a controller, an override is its own base and lists the clips of its own layers.
const AnimatorController& AnimatorOverrideController::base() const { return controller_ ? controller_->base() : *this; }

std::vector<ClipOverride> AnimatorOverrideController::overrides() const {
  std::vector<ClipOverride> pairs;
  for (const Asset<AnimationClip>& clip : base().clips()) {
    const auto found = std::find_if(replacements_.begin(), replacements_.end(), [&clip](const ClipOverride& pair) {
      return equalIgnoringCase(pair.clip, clip->name());
    });
    pairs.push_back({clip->name(), found == replacements_.end() ? nullptr : found->replacement});
  }
  return pairs;
}

void AnimatorOverrideController::apply(const std::vector<ClipOverride>& overrides) {
  for (const ClipOverride& pair : overrides) replace(pair.clip, pair.replacement);
}

bool AnimatorOverrideController::replace(std::string_view clipName, Asset<AnimationClip> replacement) {
  const auto& known = base().clips();
  if (std::none_of(
          known.begin(), known.end(), [&](const auto& clip) { return equalIgnoringCase(clip->name(), clipName); }))
    return false;
  // Erasing first keeps at most one entry per name, and is all that a null replacement needs.
  std::erase_if(replacements_, [&](const ClipOverride& pair) { return equalIgnoringCase(pair.clip, clipName); });
  if (replacement) replacements_.push_back({std::string(clipName), std::move(replacement)});
  // The counter is global because an override that wraps this one must rebuild its list too.
  ++clipOverridesVersion;
  return true;
}

const std::vector<Asset<AnimationClip>>& AnimatorOverrideController::clips() const {
  if (!controller_) return AnimatorController::clips();
  if (clipsVersion_ == clipOverridesVersion) return clips_;
  // If the wrapped override replaces "run" by "jog" and this one by "sprint", the copy holds "jog"
  // and the loop puts "sprint" over it, since it compares with the innermost names.
  clips_ = controller_->clips();
  const auto& known = base().clips();
  for (std::size_t i = 0; i < known.size(); ++i)
    for (const ClipOverride& pair : replacements_)
      if (equalIgnoringCase(pair.clip, known[i]->name()) && pair.replacement) clips_[i] = pair.replacement;
  clipsVersion_ = clipOverridesVersion;
  return clips_;
}

}  // namespace engine
