/*
 * Finds and sets tutorial states in a list that gains an entry when a type is first set.
 */
#include "game/meta/saves/TutorialPlayerProgress.hpp"

#include <algorithm>

namespace PlayerProgress {

TutorialState TutorialValue::GetState(TutorialType type) const {
  const auto found = std::ranges::find(phases, type, &TutorialPhase::type);
  return found == phases.end() ? TutorialState::Waiting : found->state;
}

void TutorialValue::SetState(TutorialType type, TutorialState state) {
  const auto found = std::ranges::find(phases, type, &TutorialPhase::type);
  // A second entry for the type would never be found by `GetState`.
  if (found == phases.end())
    phases.push_back({type, state});
  else
    found->state = state;
}

}  // namespace PlayerProgress
