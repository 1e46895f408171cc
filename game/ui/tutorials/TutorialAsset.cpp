/*
 * Counts the events of tutorial steps and reports which steps are done. A step is picked by its
 * tutorial and trigger type, and several steps may share both.
 */
#include "game/ui/tutorials/TutorialAsset.hpp"

#include "engine/base/Registration.hpp"
#include "game/framework/core/Log.hpp"

#include <algorithm>

ASSET(TutorialAsset, engine::ConfigAsset);

namespace {

// A step that needs 3 events is done at a count of 3 or more.
auto doneStepOf(std::int32_t tutorialId, GLOBALTYPE trigger) {
  return [=](const TutorialAsset::TutorialState& state) {
    return state.tutorialId == tutorialId && state.triggerType == trigger && state.triggerCount >= state.requiredCount;
  };
}

}  // namespace

void TutorialAsset::IncreaseTutorialCount(std::int32_t tutorialId, GLOBALTYPE trigger) {
  // Raises all matching steps at once, including those already done.
  for (TutorialState& state : tutorialStates)
    if (state.tutorialId == tutorialId && state.triggerType == trigger) ++state.triggerCount;
}

std::int32_t TutorialAsset::TutorialDoneCount(std::int32_t tutorialId, GLOBALTYPE trigger) const {
  return static_cast<std::int32_t>(std::ranges::count_if(tutorialStates, doneStepOf(tutorialId, trigger)));
}

TutorialAsset::TutorialState TutorialAsset::FindTutorial(std::int32_t tutorialId, GLOBALTYPE trigger) const {
  // Finds only done steps, and returns a copy of the first. Calling TutorialDoneCount first avoids
  // the error and the empty state.
  const auto found = std::ranges::find_if(tutorialStates, doneStepOf(tutorialId, trigger));
  if (found != tutorialStates.end()) return *found;
  Log::WriteError("Tutorial not found " + engine::nameOf(trigger));
  return {};
}
